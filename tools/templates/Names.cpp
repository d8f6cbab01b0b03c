#include "Names.h"

#include "base/Error.h"
#include "base/files/SafeFile.h"
#include "model/names/Families.h"
#include "tools/SourceTable.h"

#include <QDirIterator>
#include <QHash>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

// Where the value codes of rows are defined: in enums beside the classes of the rows.
constexpr struct {
    const char *rows, *codes;
} valueCodes[] = {
    {"RevenueRow", "ProductCode EcoCode"},
    {"GoodsRow", "PlanGoodsCode GoodsCode EcoCode"},
    {"CostRow", "Material CostCode EcoCode"},
    {"TotalRow", "EcoCode"},
    {"AssetRow", "AssetCode InvestCode"},
    {"InvestmentRow", "InvestCode"},
    {"TaxRow", "TaxCode"},
    {"PaymentRow", "Payment"},
    {"PartnerRow", "CashLine TermsCode"},
    {"DebtRow", "DebtCode"},
    {"LoanRow", "LoanTotalValue"},
    {"LeasingRow", "LeasingRootValue"},
};

// What the headers of the model define, one regular line each, under names such as "TaxCode.Paid" and "TaxRow.Vat".
class Headers {
public:
    Headers()
    {
        QDirIterator files(QStringLiteral(MODEL), {u"*.h"_s}, QDir::Files, QDirIterator::Subdirectories);
        while (files.hasNext())
            read(QString::fromUtf8(SafeFile::read(files.next())));
        for (const auto &[name, definition] : m_rowDefinitions.asKeyValueRange())
            m_rows.insert(name, toRow(definition));
    }

    std::optional<int> number(const QString &space, const QString &name) const
    {
        const auto found = m_numbers.constFind(space + u'.' + name);
        return found == m_numbers.cend() ? std::nullopt : std::optional(*found);
    }
    std::optional<RowKey> row(const QString &name) const
    {
        const auto found = m_rows.constFind(name);
        return found == m_rows.cend() ? std::nullopt : std::optional(*found);
    }

private:
    void read(const QString &text)
    {
        static const QRegularExpression space(u"^namespace (\\w+)"_s),
            row(u"^inline constexpr RowKey (\\w+)(?:\\{(.+)\\}| = line\\((\\d+)\\));"_s),
            number(u"\\b(\\w+) = (\\d+)(?=[,; ]|$)"_s);
        QString current;
        for (const QString &line : text.split(u'\n')) {
            const QString code = line.section(u"//"_s, 0, 0);
            if (code.trimmed() == u"}" && !code.startsWith(u' '))
                current.clear();
            else if (const auto match = space.match(code); match.hasMatch())
                current = match.captured(1) + u'.';
            else if (const auto found = row.match(code); found.hasMatch())
                m_rowDefinitions.insert(current + found.captured(1),
                    found.hasCaptured(3)
                        ? u"Family::BalanceOutput, StatementGroup::BalanceOutput, "_s + found.captured(3)
                        : found.captured(2));
            else
                for (const auto &pair : number.globalMatch(code))
                    m_numbers.insert(current + pair.captured(1), pair.captured(2).toInt());
        }
    }

    RowKey toRow(const QString &definition) const
    {
        const auto part = [&](int index) {
            QString text = definition.section(u", "_s, index, index);
            const auto named = m_numbers.constFind(text.replace(u"::"_s, u"."_s));
            return named == m_numbers.cend() ? text.toInt() : *named;
        };
        return {part(0), part(1), part(2)};
    }

    QHash<QString, int> m_numbers;
    QHash<QString, QString> m_rowDefinitions;
    QHash<QString, RowKey> m_rows;
};

const Headers &headers()
{
    static const Headers known;
    return known;
}

// Of a row that has no name.
RowKey numbered(const QString &place, int ident)
{
    if (!place.isEmpty() && place.front().isDigit())
        return {0, toNumber(place), ident};
    for (const QString &groups : {u"RowGroup"_s, u"FlowEdition"_s}) {
        if (const auto group = headers().number(groups, place))
            return {0, *group, ident};
    }
    return {Names::family(place), headers().number(u"StatementGroup"_s, place).value_or(0), ident};
}

int valueCode(const QString &rows, const QString &name)
{
    for (const auto &known : valueCodes) {
        for (const QString &codes : QString::fromLatin1(known.codes).split(u' ')) {
            const auto code = rows == QLatin1StringView(known.rows) ? headers().number(codes, name) : std::nullopt;
            if (code)
                return *code;
        }
    }
    throw Error(u"a %1 has no value \"%2\""_s.arg(rows, name));
}

} // namespace

int Names::family(const QString &name)
{
    if (const auto number = headers().number(u"Family"_s, name))
        return *number;
    if (name.startsWith(u"Global"))
        return globalOf(Family::Number(family(name.mid(6))));
    throw Error(u"no family is called \"%1\""_s.arg(name));
}

RowKey Names::row(const QString &name, const QStringList &own)
{
    if (name.contains(u'/'))
        return numbered(name.section(u'/', 0, 0), toNumber(name.section(u'/', 1)));
    if (const auto row = headers().row(name))
        return *row;
    for (const QString &rows : own) {
        if (const auto row = headers().row(rows + u'.' + name))
            return row->in(0);
    }
    throw Error(u"no row is called \"%1\""_s.arg(name));
}

EcoSet Names::flags(const QString &names, const QString &own)
{
    EcoSet flags;
    for (const QString &name : names.split(u' ', Qt::SkipEmptyParts)) {
        std::optional<int> element = headers().number(own, name);
        if (!element)
            element = headers().number(u"EcoFlag"_s, name);
        if (!element)
            throw Error(u"no flag is called \"%1\""_s.arg(name));
        flags = flags.with(EcoSet{*element});
    }
    return flags;
}

QString Names::inFormula(const QString &formula)
{
    static const QRegularExpression name(u"([A-Z]\\w*)(?:\\.\\w+|/\\d+)?(?::(\\w+))?"_s);
    QString text;
    qsizetype end = 0;
    for (const auto &match : name.globalMatch(formula)) {
        text += formula.sliced(end, match.capturedStart() - end);
        end = match.capturedEnd();
        const QString value = match.captured(2), named = match.captured().section(u':', 0, 0);
        const RowKey key = row(named, {u"ForecastRow"_s});
        text +=
            key.family == 0 ? QString::number(key.ident) : u"%1/%2/%3"_s.arg(key.family).arg(key.group).arg(key.ident);
        if (!value.isEmpty())
            text += u':' + QString::number(valueCode(match.captured(1), value));
    }
    return text + formula.sliced(end);
}
