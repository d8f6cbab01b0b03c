#pragma once

#include <QObject>

class QCoreApplication;

// The wheel scrolls. It changes a choice or a number only in the field that had the focus before.
class WheelFilter final : public QObject {
public:
    explicit WheelFilter(QCoreApplication &application);

protected:
    bool eventFilter(QObject *receiver, QEvent *event) override;
};
