#pragma once

#include "model/session/VariantFolder.h"
#include "widgets/Dialog.h"
#include "widgets/ListView.h"

class TMainPlanForm;
class TProjectManager;

// Lists the saved variants, to open or delete one.
class VariantList final : public Dialog {
public:
    explicit VariantList(TMainPlanForm &form);

    int chosen() const { return current()->varNum; } // valid after OK

protected:
    void updateControls() override;

private:
    const VariantFolder::Entry *current() const;
    void list(); // grouped by enterprise; keeps the current row
    void remove();

    TMainPlanForm &m_form;
    TProjectManager &m_manager;
    std::vector<VariantFolder::Entry> m_variants;
    ListView *m_list;
    QPushButton *m_delete;
};
