#pragma once

#include <QToolBar>

class QComboBox;
class TProjectManager;

// With how many decimals each kind of number is shown, and with which separators.
class PrecisionBar final : public QToolBar {
public:
    explicit PrecisionBar(TProjectManager &manager);

private:
    void broadcastChange();

    TProjectManager &m_manager;
    QComboBox *m_decimal, *m_thousands;
};
