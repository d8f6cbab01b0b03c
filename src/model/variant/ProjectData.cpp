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
