#pragma once

#include "InsertRow.h"

#include "widgets/Dialog.h"

class QComboBox;

// Asks where a new row goes and what it is called, or which deleted one comes back.
class TInsertItemForm : public Dialog {
public:
    TInsertItemForm(TVyrItem &parent, QWidget *window, const InsertRules &rules = {});

    TVyrItem &parentRow() const { return *m_places[std::size_t(m_place)]; }
    QString name() const;
    TVyrItem *restored() const; // nothing: a new row

protected:
    void updateControls() override;
    bool mayClose(bool confirmed) override;

private:
    void fillNames();

    const InsertRules m_rules;
    const std::vector<TVyrItem *> m_places;
    std::vector<TVyrItem *> m_restorable;
    int m_place = 0, m_listed = -1;
    QComboBox *m_name;
};
