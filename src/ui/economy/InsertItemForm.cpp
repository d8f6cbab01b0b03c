#include "InsertItemForm.h"

#include "DialogSections.h"
#include "widgets/MsgUtils.h"

TInsertItemForm::TInsertItemForm(TVyrItem &parent, QWidget *window, const InsertRules &rules) :
    TCustomChangedDialog(plainDialog({}), {.parent = &parent, .rules = rules, .shell = &shell()}, window)
{
}
