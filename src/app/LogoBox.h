#pragma once

#include <QElapsedTimer>
#include <QWidget>

// The splash window, shown when starting takes longer than a moment.
class TLogoBox final : public QWidget {
public:
    TLogoBox();
    ~TLogoBox() override;

private:
    QElapsedTimer m_started;
};
