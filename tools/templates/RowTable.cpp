#include "RowTable.h"

#include "Names.h"

using namespace Qt::StringLiterals;

namespace {

Entry toEntry(const QString &text)
{
    static constexpr std::pair<const char *, Entry> names[] = {
        {"unit", Entry::Unit}, {"volume", Entry::Volume}, {"whole", Entry::Whole}, {"parent", Entry::Parent}};
    for (const auto &[name, entry] : names) {
        if (text == QLatin1StringView(name))
            return entry;
    }
    throw Error(u"costs are not entered as \"%1\""_s.arg(text));
}

} // namespace

RowTable::RowTable(const SourceTable &table) :
    m_table(table), m_rows(table.property(u"ROWS"_s).split(u' ', Qt::SkipEmptyParts))
{
}

void RowTable::fill(TFamily &family, const QString &templateName, const QString &rowClass) const
{
    int order = 0;
    m_table.forEach([&](const QStringList &line) {
        m_table.requireAll(line);
        const QStringList wanted = m_table.cell(line, u"IN").split(u' ', Qt::SkipEmptyParts);
        if (wanted.isEmpty() || wanted.contains(templateName))
            addRow(family, line, rowClass.isEmpty() ? m_table.cell(line, u"CLASS") : rowClass, ++order);
    });
    for (const TVyrItem *row : family.rows()) {
        if (row->parentId() != ItemId() && !family.FindItem(row->parentId()))
            throw Error(u"%1/%2 hangs under %3/%4, which does not exist"_s.arg(row->GetGroupNo())
                    .arg(row->GetIdentNo())
                    .arg(row->parentId().group)
                    .arg(row->parentId().ident));
    }
}

void RowTable::addRow(TFamily &family, const QStringList &line, const QString &className, int order) const
{
    const auto cell = [&](QStringView column) { return m_table.cell(line, column); };
    const auto row = [this](const QString &text) { return Names::row(text, m_rows); };
    ItemParams params{.id = row(cell(u"ROW")), .order = order, .name = cell(u"NAME"), .code = cell(u"CODE")};
    if (family.FindItem(*params.id))
        throw Error(u"the row %1 is there already"_s.arg(cell(u"ROW")));
    params.flags = Names::flags(cell(u"FLAGS"), m_table.property(u"FLAGS"_s));
    const auto take = [&](QStringView column, auto &field, auto convert) {
        if (const QString text = cell(column); !text.isEmpty())
            field = convert(text);
    };
    const auto number = [](const QString &text) { return text.toInt(); };
    take(u"PARENT", params.parent, row);
    take(u"SOURCE", params.source, row);
    take(u"ENTRY", params.entry, toEntry);
    take(u"UNIT", params.unit, number);
    take(u"HELP", params.helpContext, number);
    static_cast<TVyrItem &>(family.CreateObjectByClassName(className)).CreateParam(params);
}
