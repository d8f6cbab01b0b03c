#pragma once

#include "model/session/VariantFolder.h"
#include "widgets/Dialog.h"
#include "widgets/ListView.h"

class TMainPlanForm;
class TProjectManager;

// The variants that are kept: one is opened, others can be deleted.
class VariantList final : public Dialog {
public:
    explicit VariantList(TMainPlanForm &form);

    int chosen() const { return current()->varNum; } // once it is confirmed

protected:
    void updateControls() override;

private:
    const VariantFolder::Entry *current() const;
    void list(); // those of an enterprise together; the current row stays
    void remove();

    TMainPlanForm &m_form;
    TProjectManager &m_manager;
    std::vector<VariantFolder::Entry> m_variants;
    ListView *m_list;
    QPushButton *m_delete;
};
