#include "tests/model/StatementVariant.h"

#include "model/names/StatementRows.h"
#include "model/statements/FormChanges.h"

#include <random>

namespace {

constexpr Fixed f(int value) { return Fixed::whole(value); }

// Statements with a figure in every line that is open, in quarters that saw all editions of the forms.
class AllEditions : public testing::Test {
protected:
    Owned<TProject> variant = factVariant(PeriodKind::Quarter, QDate(1996, 4, 1), QDate(2013, 1, 1));
    TFinBalanceInputFamily &balance = familyOf<TFinBalanceInputFamily>(*variant, Family::Balance);
    TFinReportInputFamily &report = familyOf<TFinReportInputFamily>(*variant, Family::Report);
    std::mt19937 random{1};

    void addUserRows()
    {
        const std::pair<TFinLocalInFamily *, int> parents[] = {{&balance, 1500}, {&balance, 2110}, {&balance, 2130},
            {&balance, 4400}, {&balance, 4600}, {&report, 900}, {&report, 1200}, {&report, 1420}, {&report, 1700}};
        for (const auto &[family, ident] : parents) {
            TFinLocalInpItem &parent = *family->inputRow(ident);
            auto &templates = familyOf<TFinGlobalInpFamily>(*variant, TFinGlobalInpFamily::Number);
            for (const char16_t *name : {u"Первая", u"Вторая"})
                variant->command([&] {
                    family->AddUserRow(
                        parent, templates.GetNewGlobalUserInpItem(parent.master(), QString::fromUtf16(name)));
                });
        }
    }

    int quarterBefore(QDate day) const { return variant->periods().IndexOf(day).value(); }
    int firstQuarterOf(int edition) const
    {
        int period = 1;
        while (variant->editionAt(period) != edition)
            ++period;
        return period;
    }

    static bool isOpen(const TFinLocalInpItem &row, int period)
    {
        const bool hasParent = !row.parentRow() || !row.parentRow()->GetFinItemName(period).isEmpty();
        return hasParent && row.CanStoreValue(period, 0) && !row.isComputed(period);
    }

    void fill(int period)
    {
        variant->command([&] {
            for (TFinLocalInFamily *family :
                {static_cast<TFinLocalInFamily *>(&balance), static_cast<TFinLocalInFamily *>(&report)}) {
                for (TVyrItem *item : family->rows()) {
                    if (isOpen(static_cast<TFinLocalInpItem &>(*item), period))
                        item->SetData(period, 0, f(1000 * int(random() % 100 + 1)));
                }
            }
        });
        TFinLocalInpItem &others = *balance.inputRow(6600);
        variant->command([&] { others.SetData(period, 0, others.GetData(period, 0) + gap(period, 0)); });
    }

    Fixed gap(int period, int column) const
    {
        return balance.total(FinFlag::Assets, period)->GetData(period, column)
            - balance.total(FinFlag::Liabilities, period)->GetData(period, column);
    }

    // Before 2000 the last line of the report also left out what the profit was used for.
    Fixed netProfit(int period) const
    {
        const auto value = [&](int ident) { return report.inputRow(ident)->GetData(period, 0); };
        return variant->editionAt(period) < FormEdition::Form2000 ? value(1400) - value(1500) : value(1900);
    }

    QStringList problems(int period) const
    {
        QStringList texts;
        for (const auto *list : {&balance.errors, &balance.warnings, &report.errors, &report.warnings}) {
            for (int i = 0; i < list->GetCount(); ++i) {
                if ((*list)[i].DateIndex == period)
                    texts << (*list)[i].Text;
            }
        }
        return texts;
    }
};

} // namespace

TEST_F(AllEditions, ACopyBalancesAndKeepsTheNetProfit)
{
    addUserRows();
    for (int from = 0; from < FormEdition::Count; ++from) {
        const int source = firstQuarterOf(from);
        for (int to = 0; to < FormEdition::Count; ++to) {
            const int target = firstQuarterOf(to);
            if (target == source)
                continue;
            fill(source);
            fill(target); // what stood there must not matter
            variant->command([&] {
                balance.CopyAnyColToAnyCol(0, 0, source, target);
                report.CopyAnyColToAnyCol(0, 0, source, target);
            });
            const char *const before = FormEdition::starts()[std::size_t(from)].name,
                              *const after = FormEdition::starts()[std::size_t(to)].name;
            const Fixed now = f(variant->GetDenominationFactor(target)),
                        then = f(variant->GetDenominationFactor(source));
            EXPECT_EQ(gap(target, 0), Fixed()) << before << " to " << after;
            EXPECT_EQ(netProfit(target), Fixed::muldiv(netProfit(source), now, then)) << before << " to " << after;
        }
    }
}

TEST_F(AllEditions, ComparisonFiguresThatWereCopiedGiveNoProblem)
{
    addUserRows();
    const int last = variant->periods().lastIndex();
    for (int period = 1; period <= last; ++period)
        fill(period);
    for (int period = 5; period <= last; ++period) {
        const QDate date = variant->periods().GetDate(period);
        const int yearEnd = quarterBefore(QDate(date.addDays(-1).year(), 1, 1));
        variant->command([&] {
            balance.CopyAnyColToAnyCol(0, 1, yearEnd, period);
            report.CopyAnyColToAnyCol(0, 1, period - 4, period);
        });
        EXPECT_EQ(problems(period).join(u'\n').toStdString(), "") << date.toString(Qt::ISODate).toStdString();
        EXPECT_EQ(gap(period, 1), Fixed());
    }
}

TEST_F(AllEditions, AFigureThatDiffersIsReportedOnce)
{
    addUserRows();
    for (int edition = FormEdition::Form1997; edition < FormEdition::Count; ++edition) {
        const int period = std::max(firstQuarterOf(edition), 5), yearAgo = period - 4;
        const QDate date = variant->periods().GetDate(period);
        const int yearEnd = quarterBefore(QDate(date.addDays(-1).year(), 1, 1));
        fill(yearAgo);
        fill(yearEnd);
        fill(period);
        variant->command([&] {
            balance.CopyAnyColToAnyCol(0, 1, yearEnd, period);
            report.CopyAnyColToAnyCol(0, 1, yearAgo, period);
        });
        std::vector<TFinLocalInpItem *> lines;
        for (const TFinLocalInFamily *family : std::initializer_list<const TFinLocalInFamily *>{&balance, &report}) {
            for (TVyrItem *item : family->rows()) {
                auto &row = static_cast<TFinLocalInpItem &>(*item);
                const int before = variant->editionAt(yearAgo);
                const bool isNew = row.master().GetItemName(before).isEmpty() && !row.isUserRow()
                    && lineInNeighbour(row.master(), before + 1, before) == 0;
                if (isOpen(row, period) && !isNew && row.isPrintedEntry(period))
                    lines.push_back(&row);
            }
        }
        std::ranges::shuffle(lines, random);
        for (TFinLocalInpItem *row : std::span(lines).first(12)) {
            const Fixed right = row->GetData(period, 1);
            variant->command([&] { row->SetData(period, 1, right + f(1)); });
            const QStringList found = problems(period).filter(QStringLiteral("Форма"));
            EXPECT_EQ(found.size(), 1) << row->GetIdentNo() << ' ' << found.join(u'\n').toStdString();
            EXPECT_FALSE(found.join(u' ').contains(QStringLiteral("\"\""))) << row->GetIdentNo();
            variant->command([&] { row->SetData(period, 1, right); });
        }
        EXPECT_EQ(problems(period).join(u'\n').toStdString(), "");
    }
}

// What enterprises printed as the comparison figures of their first statement in a new form.
TEST_F(AllEditions, OfficialComparisonFiguresAreAccepted)
{
    struct Figure {
        int ident, value;
    };
    const struct {
        int edition;
        TFinLocalInFamily &family;
        std::vector<Figure> before, comparison;
    } cases[] = {
        {FormEdition::Form2000, balance, {{2130, 5}, {2140, 30}, {2150, 40}, {2170, 9}, {3100, 6}, {4100, 78}},
            {{2110, 5}, {2130, 30}, {2140, 40}, {2160, 7}, {2170, 2}, {4650, 6}, {4100, 78}}},
        {FormEdition::Form2004, balance,
            {{4200, 50}, {4400, 20}, {4600, 70}, {4650, 15}, {4700, 8}, {6270, 3}, {6280, 4}},
            {{4200, 70}, {4700, 63}, {6280, 7}}},
        {FormEdition::Form2004, report, {{100, 80}, {1200, 4}, {1700, 6}, {1800, 2}, {1500, 20}},
            {{100, 80}, {1200, 10}, {1300, 2}, {1500, 18}, {1420, 2}}},
        {FormEdition::Form2007, report, {{900, 30}, {1200, 12}, {1000, 5}, {1300, 9}}, {{900, 42}, {1000, 14}}},
        {FormEdition::Form2011, balance, {{1300, 70}, {1500, 30}, {4200, 90}, {6210, 5}, {6300, 5}},
            {{1520, 88}, {1110, 12}, {4150, 55}, {4200, 35}, {6280, 10}}},
        {FormEdition::Form2011, report, {{100, 600}, {1410, 30}, {1420, 50}, {1500, 210}},
            {{100, 600}, {1410, 30}, {1420, -50}, {1500, 200}, {2095, -10}}},
    };
    for (const auto &c : cases) {
        const int period = firstQuarterOf(c.edition);
        const QDate date = variant->periods().GetDate(period);
        const int before = &c.family == &report ? period - 4 : quarterBefore(QDate(date.addDays(-1).year(), 1, 1));
        variant->command([&] {
            c.family.ClearSubCol(0, 0, variant->periods().lastIndex());
            c.family.ClearSubCol(1, 0, variant->periods().lastIndex());
            for (const Figure &figure : c.before)
                c.family.inputRow(figure.ident)->SetData(before, 0, f(figure.value));
            for (const Figure &figure : c.comparison)
                c.family.inputRow(figure.ident)->SetData(period, 1, f(figure.value));
        });
        EXPECT_EQ(problems(period).filter(QStringLiteral("Форма")).join(u'\n').toStdString(), "") << c.edition;
    }
}

TEST_F(AllEditions, ALineThatIsCopiedAloneGetsTheSameFigure)
{
    const struct {
        int edition;
        TFinLocalInFamily &family;
        int ident;
    } cases[] = {{FormEdition::Form2000, balance, 2130}, {FormEdition::Form2000, balance, 2100},
        {FormEdition::Form2004, balance, 4200}, {FormEdition::Form2007, report, 900},
        {FormEdition::Form2011, balance, 1500}, {FormEdition::Form2011, report, 1420}};
    for (const auto &c : cases) {
        const int period = firstQuarterOf(c.edition);
        TFinLocalInpItem &line = *c.family.inputRow(c.ident);
        fill(period - 1);
        variant->command([&] { c.family.CopyAnyColToAnyCol(0, 0, period - 1, period); });
        const Fixed copied = line.GetData(period, 0);
        EXPECT_NE(copied, Fixed());
        variant->command([&] { c.family.ClearSubCol(0, period, period); });
        variant->command([&] { line.CopyPeriodData(0, period - 1, period); });
        EXPECT_EQ(line.GetData(period, 0), copied) << c.ident;
    }
}
