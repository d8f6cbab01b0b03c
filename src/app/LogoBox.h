#pragma once

#include <QElapsedTimer>
#include <QWidget>

// Tells that the program is starting, when that takes longer than a moment.
class TLogoBox final : public QWidget {
public:
    TLogoBox();
    ~TLogoBox() override;

private:
    QElapsedTimer m_started;
};
