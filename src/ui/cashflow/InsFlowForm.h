#pragma once

#include "model/cashflow/InputFlowItems.h"
#include "widgets/Dialog.h"

// Asks for a new line of the cash-flow report or a deleted one that comes back. Given a row, it changes that one's
// name and code and its link to the analysis form.
class TInsertFlowItemForm final : public Dialog {
public:
    // The other group is offered too, behind the parent.
    TInsertFlowItemForm(TCustomFactFlowItem &parent, const TCustomFactFlowItem *edited, QWidget *window,
        TCustomFactFlowItem *otherGroup = nullptr);

    TCustomFactFlowItem &parentRow() const { return *m_parents[std::size_t(m_parent)]; }
    QString name() const { return m_name->text().trimmed(); }
    std::optional<int> code() const; // nothing: none was given
    TCustomFactFlowItem *restored() const; // null: the row is new
    int linkNumber() const { return m_link; }

protected:
    void updateControls() override;
    bool mayClose(bool confirmed) override;

private:
    void addNewRowFields(Fields &fields);
    void addAnalysisChoice(Fields &fields);
    std::vector<TCustomFactFlowItem *> deletedRows() const;
    void FillItemsList();
    QString CheckCode() const; // why it is refused; empty if it is not

    const TCustomFactFlowItem *const m_edited;
    std::vector<TCustomFactFlowItem *> m_parents; // on offer
    int m_parent = 0, m_shownParent = -1, m_link = -1, m_isOutflow = 0;
    Fields *m_fields;
    TextEdit *m_name, *m_code = nullptr; // only the form of 2011 has codes for such lines
    QComboBox *m_names = nullptr;
};
