#include "tests/model/StatementVariant.h"
#include "tests/model/forecast/Seeds.h"

#include <QTemporaryDir>

#include <random>

// Hours of work at random: whatever the order of the steps, the statements add up and survive.

namespace {

using Row = TFinLocalInpItem;

// Worked out from the entered rows alone, without any formula.
Fixed entered(const Row &row, int period, int column)
{
    const auto parts = row.subRows(period);
    if (parts.empty())
        return row.value(period, column);
    Fixed sum;
    for (const Row *part : parts)
        sum += entered(*part, period, column);
    return sum;
}

template<class Counts> Fixed sumOf(const TProject &variant, int family, int period, int column, Counts counts)
{
    Fixed sum;
    for (const TVyrItem *item : variant.family(family)->rows()) {
        const auto &row = static_cast<const Row &>(*item);
        const bool isFormula = !row.master().GetFormula(row.edition(period)).isEmpty() && row.subRows(period).empty();
        if (row.parent() || isFormula || row.GetFinItemName(period).isEmpty() || !counts(row.GetIdentNo()))
            continue;
        const Fixed value = entered(row, period, column);
        sum = row.isDeduction(period) ? sum - value : sum + value;
    }
    return sum;
}

void expectTotals(const TProject &variant)
{
    const auto value = [&](int family, int ident, int period, int column) {
        return requireRow(variant, {family, family - 104, ident}).GetData(period, column);
    };
    for (int period = 0; period <= (variant.isFact ? variant.periods().lastIndex() : 0); ++period) {
        const int edition = balanceRow(variant, 1100).edition(period);
        const bool since2004 = edition >= FormEdition::Form2004;
        const auto isAsset = [&](int ident) {
            // A part of 2300 or 2400.
            const bool onlyTold = since2004 && ((ident > 2300 && ident < 2400) || (ident > 2400 && ident < 2480));
            return ident < 4000 && !onlyTold && !(since2004 && ident == 2520);
        };
        const auto isLiability = [&](int ident) {
            return (ident > 4000 && ident < 9000) || (since2004 && ident == 2520);
        };
        const auto isProfit = [](int ident) { return (ident >= 100 && ident < 1900) || ident == 2095; };
        for (int column = 0; column < 3; ++column) {
            ASSERT_EQ(value(104, 3990, period, column), sumOf(variant, 104, period, column, isAsset))
                << period << ' ' << column;
            ASSERT_EQ(value(104, 6990, period, column), sumOf(variant, 104, period, column, isLiability))
                << period << ' ' << column;
            if (edition >= FormEdition::Form2000) {
                ASSERT_EQ(value(105, 1900, period, column), sumOf(variant, 105, period, column, isProfit))
                    << period << ' ' << column;
            }
        }
        // Stood among the assets.
        const Fixed losses = edition < FormEdition::Form2000 ? value(104, 3900, period, 0) : Fixed();
        ASSERT_EQ(requireRow(variant, {108, 10, 2960}).GetData(period, 0), value(104, 3990, period, 0) - losses);
        ASSERT_EQ(requireRow(variant, {108, 10, 7000}).GetData(period, 0), value(104, 6990, period, 0) - losses);
    }
}

QByteArray streamOf(TProject &variant)
{
    TagWriter writer;
    variant.SaveToStream(writer);
    return writer.bytes();
}

class Work {
public:
    explicit Work(std::uint32_t seed) : m_random(seed)
    {
        m_open.push_back(factVariant(PeriodKind::Quarter, QDate(1999, 7, 1), QDate(2001, 1, 1)));
        m_open.push_back(factVariant(PeriodKind::Quarter, QDate(2010, 7, 1), QDate(2012, 7, 1)));
        m_open.push_back(
            newVariant(false, ProjectCreateStruct::Trade, PeriodKind::Year, QDate(2006, 1, 1), QDate(2008, 1, 1)));
    }

    void step()
    {
        static constexpr struct {
            const char *name;
            int share;
            void (Work::*run)();
        } steps[] = {
            {"enter", 30, &Work::enter},
            {"add a row", 2, &Work::addRow},
            {"remove a row", 1, &Work::removeRow},
            {"rename a row", 1, &Work::renameRow},
            {"copy a column", 1, &Work::copyColumn},
            {"copy a row", 1, &Work::copyRow},
            {"clear a row", 1, &Work::clearRow},
            {"change the view", 1, &Work::changeView},
            {"move in time", 1, &Work::moveInTime},
            {"change the characteristics", 1, &Work::changeCharacteristics},
            {"save and open", 1, &Work::saveAndOpen},
        };
        m_at = below(int(m_open.size()));
        int left = below(41);
        const auto *chosen = std::begin(steps);
        while ((left -= chosen->share) >= 0)
            ++chosen;
        last = chosen->name;
        (this->*chosen->run)();
    }

    void expectUpToDate()
    {
        expectTotals(variant());
        const QByteArray before = streamOf(variant());
        variant().EvaluateAll(); // finds what the calculator has forgotten
        ASSERT_TRUE(before == streamOf(variant()));
    }

    const char *last = "";

private:
    int below(int end) { return int(m_random() % std::uint32_t(end)); }
    TProject &variant() const { return *m_open[std::size_t(m_at)]; }
    int anyPeriod() { return below(variant().isFact ? variant().periods().lastIndex() + 1 : 1); }
    TFinLocalInFamily &anyFamily()
    {
        std::vector<TFinLocalInFamily *> statements;
        for (TFamily *family : variant().families()) {
            if (auto *statement = dynamic_cast<TFinLocalInFamily *>(family))
                statements.push_back(statement);
        }
        return *statements[std::size_t(below(int(statements.size())))];
    }
    Row &anyRow(const TFamily &family)
    {
        const auto rows = family.rows();
        return static_cast<Row &>(*rows[std::size_t(below(int(rows.size())))]);
    }
    Row *anyUserRow(const TFamily &family)
    {
        std::vector<Row *> own;
        for (TVyrItem *row : family.rows()) {
            if (static_cast<Row *>(row)->isUserRow())
                own.push_back(static_cast<Row *>(row));
        }
        return own.empty() ? nullptr : own[std::size_t(below(int(own.size())))];
    }

    void enter()
    {
        TFinLocalInFamily &family = anyFamily();
        for (int attempt = 0; attempt < 10; ++attempt) {
            Row &row = anyRow(family);
            const int period = anyPeriod(), column = below(3);
            const Fixed value = Fixed::fromRaw(below(2'000'000'000) - 200'000'000);
            if (!row.CanStoreValue(period, column) || !row.refusal(period, column, value).isEmpty())
                continue;
            variant().command([&] { row.SetData(period, column, value); });
            EXPECT_EQ(row.GetData(period, column), value) << row.GetIdentNo() << ' ' << period;
            return;
        }
    }
    void addRow()
    {
        TFinLocalInFamily &family = anyFamily();
        Row &parent = anyRow(family);
        const int period = anyPeriod();
        if (!parent.hasFlag(period, FinFlag::UserRows) || parent.isUserRow())
            return;
        auto &templates = familyOf<TFinGlobalInpFamily>(variant(), TFinGlobalInpFamily::Number);
        const Fixed before = parent.GetData(period, 0);
        variant().command([&] {
            family.AddUserRow(
                parent, templates.GetNewGlobalUserInpItem(parent.master(), QStringLiteral("Строка %1").arg(below(4))));
        });
        ASSERT_EQ(parent.GetData(period, 0), before) << parent.GetIdentNo();
    }
    void removeRow()
    {
        TFinLocalInFamily &family = anyFamily();
        if (Row *row = anyUserRow(family))
            variant().command([&] { family.RemoveUserRow(*row, below(2) ? DeletedData::Stay : DeletedData::Go); });
    }
    void renameRow()
    {
        TFinLocalInFamily &family = anyFamily();
        if (Row *row = anyUserRow(family))
            variant().command([&] { family.RenameUserRow(*row, QStringLiteral("Строка %1").arg(below(4))); });
    }
    void copyColumn()
    {
        const int from = anyPeriod(), to = anyPeriod(), source = below(3), target = below(3);
        TFinLocalInFamily &family = anyFamily();
        variant().command([&] { family.CopyAnyColToAnyCol(source, target, from, to); });
    }
    void copyRow()
    {
        Row &row = anyRow(anyFamily());
        const int from = anyPeriod(), to = anyPeriod(), column = below(3);
        variant().command([&] { row.CopyPeriodData(column, from, to); });
    }
    void clearRow()
    {
        Row &row = anyRow(anyFamily());
        const int from = anyPeriod(), to = anyPeriod(), column = below(3);
        variant().command([&] { row.ClearPeriodData(column, from, to); });
    }
    void changeView() { variant().SetBalanceViewType(below(3)); }
    void moveInTime()
    {
        const int months = (below(31) - 15) * 12;
        const QDate first = variant().periods().GetDate(0).addMonths(months),
                    end = variant().periods().GetMaxDate().addMonths(months);
        if (first > QDate(1995, 1, 1) && end < QDate(2016, 1, 1))
            variant().ShiftByMonths(months);
    }
    void changeCharacteristics()
    {
        ProjectCreateStruct wishes;
        variant().AskParam(wishes);
        wishes.ScaleValue = below(2) ? 1000 : 1; // of what is shown
        wishes.ToTime = wishes.ToTime.addMonths((below(3) - 1) * monthsPerPeriod(wishes.TimeType));
        if (wishes.ToTime < wishes.FromTime.addYears(1))
            return;
        auto changed =
            createVariant({.templateName = QStringLiteral(TEMPLATES "/") + templateFor(wishes), .changed = &variant()},
                wishes, &statementHost());
        const int period =
            variant().isFact ? std::min(changed->periods().lastIndex(), variant().periods().lastIndex()) : 0;
        for (int ident : {3990, 6990})
            ASSERT_EQ(balanceRow(*changed, ident).GetData(period, 0), balanceRow(variant(), ident).GetData(period, 0));
        m_open[std::size_t(m_at)] = std::move(changed);
    }
    void saveAndOpen()
    {
        const QString file = m_folder.filePath(QStringLiteral("000001.var"));
        variant().SaveToFile(file);
        auto opened = openVariant(file, &statementHost());
        ASSERT_TRUE(streamOf(variant()) == streamOf(*opened));
        m_open[std::size_t(m_at)] = std::move(opened);
    }

    std::mt19937 m_random;
    QTemporaryDir m_folder;
    std::vector<Owned<TProject>> m_open;
    int m_at = 0;
};

} // namespace

TEST(RandomWork, KeepsEveryTotalRight)
{
    for (std::uint32_t seed : seeds(9)) {
        Work work(seed);
        for (int step = 1; step <= 300; ++step) {
            work.step();
            if (step % 20 == 0)
                work.expectUpToDate();
            ASSERT_FALSE(HasFailure()) << "seed " << seed << ", step " << step << ": " << work.last;
        }
    }
}
