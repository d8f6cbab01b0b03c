#pragma once

#include <QToolBar>

class QComboBox;
class TProjectManager;

// Tool bar for the number of decimals of each kind of value and for the separators.
class PrecisionBar final : public QToolBar {
public:
    explicit PrecisionBar(TProjectManager &manager);

    void setVisible(bool visible) override;

private:
    void BroadcastChange();

    TProjectManager &m_manager;
    QComboBox *m_decimal, *m_thousands;
};
