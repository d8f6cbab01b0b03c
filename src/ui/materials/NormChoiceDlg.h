#pragma once

#include "model/economy/resources/NormChoice.h"
#include "model/economy/resources/NormList.h"
#include "ui/dialogs/InsertRow.h"
#include "widgets/Dialog.h"

class QTreeWidget;
class QTreeWidgetItem;

// Asks which products use a resource: the tree of products, with a tick for each that has a norm.
class TfmNormChoiceDlg final : public Dialog {
public:
    TfmNormChoiceDlg(const NormList &norms, const RowTest &canUse, QWidget *window);

    std::vector<NormChoice> choices() const; // one for each product offered

protected:
    void updateControls() override;
    bool mayClose(bool confirmed) override; // asks before norms with values go

private:
    void addProducts(const TVyrItem &group, QTreeWidgetItem &line, const NormList &norms, const RowTest &canUse);
    void tickAll(Qt::CheckState state);

    const NormList &m_norms;
    QTreeWidget *m_tree;
    std::vector<std::pair<TVyrItem *, QTreeWidgetItem *>> m_products;
    QPushButton *m_all, *m_none;
};
