#pragma once

#include "Enterprises.h"

#include "tests/model/forecast/Seeds.h"

#include "model/statements/ReportYears.h"

#include <random>

// Fills and edits the economic data of a fact variant at random, as a user would.
class RandomUser {
public:
    static constexpr int Periods = 3;

    RandomUser(int activity, std::uint32_t seed) :
        RandomUser(activity, seed, PeriodKind::Quarter, QDate(2012, 1, 1), Periods)
    {
    }
    RandomUser(int activity, std::uint32_t seed, PeriodKind kind, QDate start, int periods) :
        books(activity, kind, start, periods), m_random(seed)
    {
    }
    RandomUser(const ProjectCreateStruct &wishes, std::uint32_t seed) : books(wishes), m_random(seed) { }

    void step()
    {
        static constexpr void (RandomUser::*rare[])() = {&RandomUser::insert, &RandomUser::insert, &RandomUser::insert,
            &RandomUser::remove, &RandomUser::changeEntry, &RandomUser::changeUnit, &RandomUser::changeSetting,
            &RandomUser::enterStatement, &RandomUser::enterNorm, &RandomUser::enterNorm, &RandomUser::rename,
            &RandomUser::emptyTypedLast, &RandomUser::emptyTypedLast};
        books.project->command(
            [this] { (this->*(below(2) ? &RandomUser::enterValues : rare[below(int(std::size(rare)))]))(); });
    }

    // Only what the windows show can be entered. This is the rest.
    void changeHiddenReport()
    {
        books.project->command([this] {
            for (int code : {2110, 2120})
                line(*books.project, StatementGroup::Report, code, 0).SetData(0, 0, number() * Fixed::whole(50));
            requireRow(*books.project, {Family::ReportAddition, 2, TFinReportAddInputFamily::Depreciation})
                .SetData(0, 0, number());
        });
    }

    Books books;

private:
    int last() const { return books.project->periods().lastIndex(); }
    int below(int end) { return int(m_random() % std::uint32_t(end)); }
    Fixed number() { return below(8) ? Fixed::fromRaw(below(2000000)) : Fixed(); }
    int revenueFamily() const { return books.revenue().GetFamily()->GetFamilyNo(); }

    template<class Test> TVyrItem *anyRow(Test test)
    {
        const int families[] = {revenueFamily(), Family::FactCosts, Family::FactCosts, Family::FactProfitUse};
        std::vector<TVyrItem *> rows = books.project->family(families[below(4)])->rows();
        std::erase_if(rows, [&](TVyrItem *row) { return row->IsDeleted() || !test(*row); });
        return rows.empty() ? nullptr : rows[std::size_t(below(int(rows.size())))];
    }

    void enterValues()
    {
        const bool wantsUserRow = below(3) > 0;
        TVyrItem *row = anyRow([&](const TVyrItem &r) { return !r.HasChildren() && r.IsStandard() != wantsUserRow; });
        m_typedLast.clear();
        for (int count = 0; row && count < 4; ++count) {
            const auto columns = row->rowClass().columns;
            const ValueColumn &column = columns[std::size_t(below(int(columns.size())))];
            const int period = below(last() + 1);
            const bool isAsked = period > 0 || column.role != Role::Price; // no window has a price of the start
            if (isAsked && row->CanStoreValue(period, column.code)) {
                row->SetData(period, column.code, number());
                m_typedLast.push_back({row->id().in(row->GetFamily()->GetFamilyNo()), period, column.code});
            }
        }
    }
    void emptyTypedLast()
    {
        for (const auto &[key, period, code] : std::exchange(m_typedLast, {})) {
            if (TVyrItem *row = books.project->findRow(key); row && row->CanStoreValue(period, code))
                row->SetData(period, code, {});
        }
    }
    void enterStatement()
    {
        const int first = firstReport(*books.project), period = first + below(last() - first + 1);
        line(*books.project, StatementGroup::Report, below(2) ? 2110 : 2120, period)
            .SetData(period, 0, number() * Fixed::whole(50 * (period + 1)));
        books.row(below(2) ? StockLine::Materials : StockLine::FinishedGoods).SetData(period, 0, number());
    }
    void enterNorm()
    {
        const auto normsOf = [](TVyrItem &row) {
            return dynamic_cast<TExpensesItem *>(&row) ? static_cast<TExpensesItem &>(row).MasterList() : nullptr;
        };
        TVyrItem *resource =
            anyRow([&](TVyrItem &row) { return normsOf(row) && row.goesByNorms() && row.branches().empty(); });
        TVyrItem *product = &books.revenue();
        while (!product->branches().empty())
            product = product->branches()[std::size_t(below(int(product->branches().size())))];
        for (int period = 1; resource && !product->IsStandard() && period <= last(); ++period)
            normsOf(*resource)->ensure(*product).SetValue(period, NormValue::Entered, below(30) / 10.0);
    }
    void insert()
    {
        TVyrItem *parent = anyRow([](const TVyrItem &row) {
            return row.GetLevel() < 4 && row.GetGroupNo() != RowGroup::Costs && !row.importKey()
                && !row.HasEcoFlag(EcoFlag::Section);
        });
        if (!parent)
            return;
        const int unit = below(2) ? parent->GetUnitCode() : UnitCode::Kilogram;
        if (parent->GetGroupNo() == RowGroup::Revenue)
            books.addProduct(*parent, u"Продукт", unit);
        else if (parent->GetFamily()->GetFamilyNo() == Family::FactProfitUse)
            books.add(*parent, "TOneDataEcoItem", {EcoFlag::Leaf});
        else if (parent->HasEcoFlag(EcoFlag::Material) && books.project->makesProducts())
            books.addMaterial(*parent, u"Материал", unit);
        else if (parent->HasEcoFlag(EcoFlag::Staff))
            books.addStaff(*parent, u"Работники");
        else
            books.addCost(*parent, u"Затраты");
    }
    void remove()
    {
        if (TVyrItem *row = anyRow([](const TVyrItem &r) { return !r.IsStandard(); }))
            deleteRow(*row, below(2) ? DeletedData::Stay : DeletedData::Go);
    }
    void rename()
    {
        if (TVyrItem *row = anyRow([](const TVyrItem &r) { return r.CanRename(); }))
            row->SetName(QString::number(below(100)));
    }
    void changeEntry()
    {
        TVyrItem *group = anyRow([](const TVyrItem &row) { return row.HasEcoFlag(EcoFlag::Group); });
        if (auto *materials = dynamic_cast<TExpensesItem *>(group); materials && below(3) == 0)
            materials->SetNormsInMoney(below(2));
        else if (group)
            group->SetInTotal(Entry(below(3)));
    }
    void changeUnit()
    {
        if (TVyrItem *row = anyRow([](const TVyrItem &r) { return r.GetUnitCode() > 0; }))
            row->GetUnitCode() == UnitCode::Tonne ? row->SetNewUnitValue(UnitCode::Kilogram, 1000)
                                                  : row->SetNewUnitValue(UnitCode::Tonne, 0.001);
    }
    void changeSetting()
    {
        switch (below(6)) {
        case 0: return books.calculateStocks(below(3) > 0);
        case 1: return books.project->SetCostSharing(1 + below(6));
        case 2: return books.project->SetOption200(below(2));
        case 3:
            return books.revenue().SetEcoFlags({EcoFlag::CommonUnit}, books.revenue().HasCommonUnit() && below(3) > 0);
        case 4: return books.project->SetBalanceViewType(below(3));
        default: return books.project->SetActiveFactor(below(2) ? revenueFamily() : Family::FactCosts, below(3));
        }
    }

    std::mt19937 m_random;
    struct Typed {
        RowKey row;
        int period, code;
    };
    std::vector<Typed> m_typedLast;
};
