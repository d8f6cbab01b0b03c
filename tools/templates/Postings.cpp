#include "Postings.h"

#include "Names.h"

#include "tools/SourceTable.h"

#include "model/names/ForecastRows.h"
#include "model/statements/Formula.h"

using namespace Qt::StringLiterals;

Postings readPostings(const QString &path)
{
    const SourceTable table(path);
    Postings postings;
    table.forEach([&](const QStringList &line) {
        const QString amount = Names::inFormula(table.cell(line, u"AMOUNT"));
        Formula::parse(amount); // so that a fault is told with its line
        const auto post = [&](QStringView side, bool raisesAssets) {
            const int ident = Names::row(table.cell(line, side), {u"ForecastRow"_s}).ident;
            const bool isAsset = ident <= ForecastRow::Assets.ident;
            postings[ident] += (isAsset == raisesAssets ? u"+(%1)"_s : u"-(%1)"_s).arg(amount);
        };
        post(u"DEBIT", true);
        post(u"CREDIT", false);
    });
    return postings;
}
