#pragma once

#include "StatementVariant.h"

#include "tests/base/ScriptedShell.h"

#include "model/economy/RowEdits.h"
#include "model/economy/Stock.h"
#include "model/economy/expenses/ExpensesItem.h"
#include "model/economy/resources/NormList.h"
#include "model/names/CostRows.h"
#include "model/names/Groups.h"

#include <QTemporaryDir>

// A host whose user is played by the test.
class ScriptedHost final : public VariantHost {
public:
    IShell &shell() const override { return user; }
    TFamily *globalFamily(int number) const override { return statementHost().globalFamily(number); }
    int GetDateId(QDate date) const override { return statementHost().GetDateId(date); }
    bool GetFinYear_360() const override { return true; }
    bool GetEnterpriseInfo(TOrgInfoRec &) const override { return false; }
    QString ChooseDocumentFileName(const QString &) const override { return {}; }

    mutable ScriptedShell user;
};

// A variant that a test fills as a user would, with one command for each entry. Values are listed from period 1 on.
class Books {
public:
    using Values = std::vector<double>;

    Books(int activity, PeriodKind kind, QDate start, int periods, bool isFact = true) :
        Books(wishesFor(isFact, activity, kind, start.addMonths(monthsPerPeriod(kind)),
            start.addMonths(periods * monthsPerPeriod(kind))))
    {
    }
    explicit Books(const ProjectCreateStruct &wanted) : wishes(wanted)
    {
        statementHost();
        qputenv("TARVIK_DATA", TEMPLATES "/.."); // the units of measure
        project = createVariant({QStringLiteral(TEMPLATES "/") + templateFor(wishes)}, wishes, &host);
    }

    TVyrItem &row(RowKey key) const { return requireRow(*project, key); }
    TVyrItem &revenue() const { return row(TotalRow::Revenue); }

    TVyrItem &add(
        TVyrItem &parent, const char *className, EcoSet flags, const char16_t *name = u"Статья", int unit = -1)
    {
        TVyrItem *added = nullptr;
        project->command([&] {
            added = &insertRow(parent, QString::fromLatin1(className),
                {.name = QString::fromUtf16(name), .flags = flags, .unit = unit});
        });
        return *added;
    }
    TVyrItem &addProduct(TVyrItem &parent, const char16_t *name, int unit = -1)
    {
        return add(parent, revenueClass(), {EcoFlag::CommonUnit}, name, unit);
    }
    TVyrItem &addMaterial(TVyrItem &parent, const char16_t *name, int unit = -1)
    {
        return add(
            parent, "TFactMaterialExpensesItem", {EcoFlag::Leaf, EcoFlag::Material, EcoFlag::CommonUnit}, name, unit);
    }
    TVyrItem &addStaff(TVyrItem &parent, const char16_t *name)
    {
        const bool hasNorms = project->knowsNorms() && parent.GetGroupNo() == CostRow::Direct.group;
        return add(parent, hasNorms ? "TFactVarExpenseItem" : "TEcoItem",
            {EcoFlag::Leaf, EcoFlag::Staff, EcoFlag::OutsideVatBase, EcoFlag::AtEndOfInterval, EcoFlag::CommonUnit},
            name);
    }
    TVyrItem &addCost(TVyrItem &parent, const char16_t *name)
    {
        const bool hasNorms = project->knowsNorms() && parent.GetGroupNo() == CostRow::Direct.group;
        const char *plain = project->makesProducts() ? "TEcoItem" : "TFactOneDataCostItem";
        return add(parent, hasNorms ? "TFactVarExpenseItem" : plain, {EcoFlag::SumOnly}, name);
    }
    void remove(TVyrItem &item)
    {
        project->command([&] { deleteRow(item); });
    }
    void removeSamples()
    {
        for (int family : {revenue().GetFamily()->GetFamilyNo(), int(Family::FactCosts)}) {
            for (TVyrItem *item : project->family(family)->rows()) {
                if (!item->IsStandard())
                    remove(*item);
            }
        }
    }

    void enter(TVyrItem &item, int code, const Values &values, int first = 1)
    {
        for (double value : values) {
            EXPECT_TRUE(item.CanStoreValue(first, code)) << qPrintable(item.GetName()) << ", code " << code;
            project->command([&] { item.SetData(first++, code, *Fixed::fromReal(value)); });
        }
    }
    void enter(RowKey key, const Values &sums, int first = 1) { enter(row(key), EcoCode::Sum, sums, first); }
    void enterBoth(TVyrItem &item, const Values &sums, const Values &quantities)
    {
        enter(item, EcoCode::Quantity, quantities);
        enter(item, EcoCode::Sum, sums);
    }
    // By the code that the form prints; the report counts from the start of the year.
    void enterReport(int code, const Values &values)
    {
        enter(line(*project, StatementGroup::Report, code, 1), 0, values);
    }
    void enterNorms(TVyrItem &resource, TVyrItem &product, const Values &values)
    {
        project->command([&] {
            Norm &norm = dynamic_cast<TExpensesItem &>(resource).MasterList()->ensure(product);
            for (int period = 1; period <= int(values.size()); ++period)
                norm.SetValue(period, NormValue::Entered, values[std::size_t(period - 1)]);
        });
    }
    void setEntry(RowKey group, Entry entry)
    {
        project->command([&] { row(group).SetInTotal(entry); });
    }
    void calculateStocks(bool on = true)
    {
        for (char option : {Option::CalculatedMaterialStocks, Option::CalculatedProductStocks})
            ::calculateStocks(*project, option, on);
    }

    static Values of(const TVyrItem &item, int code = EcoCode::Sum)
    {
        Values values;
        for (int period = 1; period <= item.lastPeriod(); ++period)
            values.push_back(double(item.GetData(period, code).raw()) / Fixed::Scale);
        return values;
    }
    Values of(RowKey key, int code = EcoCode::Sum) const { return of(row(key), code); }

    // The errors and warnings of the economic families, as "period: text".
    std::vector<std::string> problems() const { return problemsOf(*project); }
    static std::vector<std::string> problemsOf(const TProject &variant)
    {
        std::vector<std::string> texts;
        for (int number : {Family::FactRevenue, Family::Goods, Family::FactCosts}) {
            const TFamily *family = variant.family(number);
            for (const TErrorList *list : {family ? &family->errors : nullptr, family ? &family->warnings : nullptr}) {
                for (int i = 0; list && i < list->GetCount(); ++i)
                    texts.push_back(std::to_string((*list)[i].DateIndex) + ": " + (*list)[i].Text.toStdString());
            }
        }
        std::ranges::sort(texts);
        return texts;
    }

    QString fileName() const { return m_folder.filePath(QStringLiteral("books.var")); }
    Owned<TProject> reopened()
    {
        project->SaveToFile(fileName());
        return openVariant(fileName(), &host);
    }

    ScriptedHost host;
    ProjectCreateStruct wishes;
    Owned<TProject> project;

private:
    const char *revenueClass() const
    {
        switch (project->GetEntType()) {
        case Activity::Trade: return "TFactGoodsItem";
        case Activity::Services: return "TFactServiceItem";
        case Activity::Other: return "TFactSimpleGainItem";
        default: return "TFactProductItem";
        }
    }

    QTemporaryDir m_folder;
};
