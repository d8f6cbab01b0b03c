#pragma once

#include "tests/ui/EcoWindows.h"

#include "model/economy/RowEdits.h"
#include "model/economy/resources/MatResourceItem.h"
#include "model/economy/revenue/ProductCode.h"
#include "model/names/CostRows.h"
#include "model/names/Views.h"
#include "model/session/ViewManager.h"

#include <QAbstractButton>

using namespace Qt::StringLiterals;

class MaterialWindows : public EcoWindows {
protected:
    const QString Raw = u"Сырье и материалы"_s, Steel = u"Сталь"_s, Wood = u"Доска"_s;

    // With the same output in every period.
    static TVyrItem &product(TProject &project, const QString &name, int output, TVyrItem *group = nullptr)
    {
        TVyrItem *row = nullptr;
        project.command([&] {
            row = &insertRow(group ? *group : *project.GainTotalItem(),
                project.isFact ? u"TFactProductItem"_s : u"TPlanProductItem"_s,
                {.name = name, .flags = EcoSet{EcoFlag::CommonUnit}});
            for (int period : PeriodRange{1, row->lastPeriod()})
                row->SetData(period, ProductCode::Produced, Fixed::whole(output));
        });
        return *row;
    }

    static QAbstractButton &buttonOf(QDialog &dialog, const QString &text)
    {
        for (QAbstractButton *button : dialog.findChildren<QAbstractButton *>()) {
            if (button->text().remove(u'&').startsWith(text))
                return *button;
        }
        throw std::runtime_error("no such button: " + text.toStdString());
    }
    static std::function<void(QDialog &)> clicking(
        const QStringList &buttons, std::function<void(QDialog &)> then = confirm)
    {
        return [buttons, then](QDialog &dialog) {
            for (const QString &text : buttons)
                buttonOf(dialog, text).click();
            then(dialog);
        };
    }

    // To the raw materials, with these choices in its dialog.
    TCustomMatResItem &addMaterial(TPrimaryGridForm &form, const QString &name, const QStringList &choices = {})
    {
        select(form, Raw);
        choose(form, u"Добавление"_s, clicking(choices, naming(name)));
        return dynamic_cast<TCustomMatResItem &>(*form.currentRow());
    }
    const QStringList AsWhole = {u"Использование родительских"_s, u"По номенклатуре"_s};

    // On the page of costs each material has its lines below its name.
    enum Line { Bought = 1, Used, Sold };
    static GridCell costCell(const TPrimaryGridForm &form, const QString &name, Line line, int column)
    {
        const GridCell named = cellOf(form, name, column);
        return {named.column, named.row + line};
    }
    static void enterAt(TPrimaryGridForm &form, GridCell cell, double value)
    {
        const CellText typed{cell, NumberText::editedReal(value)};
        EXPECT_TRUE(form.table().canEdit(cell));
        EXPECT_EQ(form.grid().store({&typed, 1}).value_or(Refusal()).why, QString());
    }
    static double shownAt(const TPrimaryGridForm &form, GridCell cell)
    {
        return double(form.table().shownValue(cell).toReal());
    }

    TPrimaryGridForm &windowOf(int kind, TVyrItem &row)
    {
        return dynamic_cast<TPrimaryGridForm &>(*manager->CurrentViewManager()->ShowItemView(kind, row));
    }
};
