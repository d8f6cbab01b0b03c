#include "Postings.h"

#include "Names.h"

#include "model/names/ForecastRows.h"

using namespace Qt::StringLiterals;

namespace {

int postedLine(const SourceTable &lines, const QString &name)
{
    const RowKey key = Names::row(name, {u"ForecastRow"_s});
    const QString ident = QString::number(key.ident);
    const auto line = std::ranges::find_if(
        lines.rows, [&](const QStringList &known) { return lines.cell(known, u"IDENT") == ident; });
    if ((key.family != 0 && key.family != Family::BalanceOutput) || line == lines.rows.end())
        throw Error(u"\"%1\" is no line of the forecast balance"_s.arg(name));
    if (lines.cell(*line, u"PLAN") == ident + u"@-1"_s) // it keeps what it had, and postings move it
        return key.ident;
    const bool isTotal = lines.cell(*line, u"FLAGS") == u"C";
    throw Error((isTotal ? u"\"%1\" is a total; post to one of its lines"_s
                         : u"\"%1\" is no line of the balance, but only helps to work it out"_s)
            .arg(name));
}

} // namespace

Postings readPostings(const SourceTable &table, const SourceTable &lines)
{
    Postings postings;
    table.forEach([&](const QStringList &posting) {
        table.requireAll(posting);
        const QString amount = Names::inFormula(table.cell(posting, u"AMOUNT"));
        const int debited = postedLine(lines, table.cell(posting, u"DEBIT")),
                  credited = postedLine(lines, table.cell(posting, u"CREDIT"));
        if (amount.isEmpty())
            throw Error(u"the posting has no amount"_s);
        if (debited == credited)
            throw Error(u"\"%1\" is debited and credited, which changes nothing"_s.arg(table.cell(posting, u"DEBIT")));
        const auto post = [&](int ident, bool raisesAssets) {
            const bool isAsset = ident <= ForecastRow::Assets.ident;
            postings[ident] += (isAsset == raisesAssets ? u"+(%1)"_s : u"-(%1)"_s).arg(amount);
        };
        post(debited, true);
        post(credited, false);
    });
    return postings;
}
