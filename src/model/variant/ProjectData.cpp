#include "Project.h"

#include "base/files/DataFolder.h"
#include "base/files/TextTable.h"
#include "model/names/RevenueRows.h"
#include "model/objects/ExchangeProcs.h"

namespace {

// Code, dash, title; the bare code when the classifier doesn't know it.
QString activityCaption(const QString &classifier, const QString &code)
{
    if (code.isEmpty())
        return {};
    const TextTable table = TextTable::readFixedWidth(dataFolder(QStringLiteral("Templates")) + u'/' + classifier);
    const int codeAt = table.column(u"CODE"), titleAt = table.column(u"TITLE");
    const auto found = std::find_if(
        table.rows.begin(), table.rows.end(), [&](const QStringList &row) { return row.value(codeAt) == code; });
    return found == table.rows.end() ? code : code + QStringLiteral(" — ") + found->value(titleAt);
}

} // namespace

QString GetOKVEDCaption(const QString &code) { return activityCaption(QStringLiteral("OKVED.dbf"), code); }
QString GetOKONXCaption(const QString &code) { return activityCaption(QStringLiteral("OKONX.dbf"), code); }

QString TProject::oldActivityCaption() const { return extraCodeId > 0 ? GetOKONXCaption(extraCode) : QString(); }

// The rates and the forecast balance of a plan have values in every period, so its revenue and costs tell.
bool TProject::HasItemThat(int period) const
{
    const auto holds = [period](const TVyrItem *row) { return row && row->GetData(period, 0) != Fixed(); };
    if (!isFact)
        return holds(findRow(TotalRow::Revenue)) || holds(findRow(TotalRow::Costs));
    const TFamily *statement = family(IsSimplifiedTax() ? Family::Property : Family::Balance);
    return statement && std::ranges::any_of(statement->rows(), holds);
}

// The program fills in the rates and the usual terms of payment by itself, and works out the analytic statements.
template<class Counts> bool TProject::hasEntry(int period, Counts counts) const
{
    const auto isEntered = [&](const TVyrItem *row) {
        const bool isPlannedTax = !isFact && row->HasEcoFlag(EcoFlag::Tax);
        return !row->IsDeleted() && !isPlannedTax
            && std::ranges::any_of(row->rowClass().columns, [&](const ValueColumn &column) {
                   return column.entered && counts(*row, column) && row->GetData(period, column.code) != Fixed()
                       && row->CanStoreValue(period, column.code);
               });
    };
    return std::ranges::any_of(m_families, [&](const TFamily *family) {
        constexpr int filledIn[] = {Family::Rates, Family::Taxes, Family::Payments, Family::Partners,
            Family::BalanceOutput, Family::ReportOutput};
        return std::ranges::count(filledIn, family->GetFamilyNo()) == 0
            && std::ranges::any_of(family->rows(), isEntered);
    });
}

// A stock in which nothing has moved is none: an earlier start leaves such behind.
bool TProject::hasEntriesIn(int period) const
{
    return hasEntry(period, [period](const TVyrItem &row, const ValueColumn &column) {
        const bool isStock = column.firstPeriod == 0 && (column.role == Role::Sum || column.role == Role::Quantity);
        return !isStock || row.GetData(period, column.code) != row.GetData(period - 1, column.code);
    });
}

bool TProject::hasTurnoverIn(int period) const
{
    return hasEntry(period, [](const TVyrItem &, const ValueColumn &column) { return column.firstPeriod > 0; });
}

int TProject::GetItemCount() const
{
    return 1 + int(std::ranges::count_if(m_families, [](const TFamily *family) {
        return bool(VyrGetStoreProcToObject(*family));
    }));
}

int TProject::GetDateCount() const
{
    int count = m_periods.lastIndex() + 1;
    for (const TFamily *family : m_families) {
        if (family->errors.GetCount() > 0)
            count = std::min(count, family->errors.MinDateIndex());
    }
    return count;
}
