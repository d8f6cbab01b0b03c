#pragma once

#include <QApplication>

// No exception may cross Qt's event loop: what no handler has caught is told here.
class Application final : public QApplication {
public:
    using QApplication::QApplication;

    bool notify(QObject *receiver, QEvent *event) override;
};
