#include "GoodsDialog.h"

#include "model/plan/trade/PlanGoodsItems.h"
#include "ui/economy/DialogSections.h"
#include "ui/economy/OptionSection.h"
#include "ui/economy/ProductTable.h"

using namespace Qt::StringLiterals;

RowCommands goodsCommands()
{
    RowCommands commands = gainCommands(TGoodsItem::ClassName, u"Изменение характеристик товара ..."_s,
        u"Добавление товара ..."_s, u"Удаление товара ..."_s);
    commands.changeHint = u"Изменение названия товара, единиц измерения"_s;
    commands.dialog = [](const ItemEdit &edit) {
        constexpr int HelpTopic = 92496;
        DialogSpec dialog = gainDialog(edit);
        if (vatSection(edit.variant())) // before the place of a new row
            dialog.sections.insert(dialog.sections.end() - 1, exciseSection(GoodsOption::Excise));
        dialog.helpTopic = HelpTopic;
        dialog.needsChange = false;
        return dialog;
    };
    return commands;
}
