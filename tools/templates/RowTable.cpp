#include "RowTable.h"

#include "model/objects/EcoLetters.h"

using namespace Qt::StringLiterals;

namespace {

std::vector<int> numbers(const QString &text, qsizetype most)
{
    std::vector<int> numbers;
    for (const QString &part : text.split(u'/')) {
        bool ok = false;
        numbers.push_back(part.toInt(&ok));
        if (!ok || numbers.back() < 0 || numbers.back() > INT16_MAX || qsizetype(numbers.size()) > most)
            throw Error(u"\"%1\" names no row"_s.arg(text));
    }
    return numbers;
}

ItemId toId(const QString &text)
{
    const auto parts = numbers(text, 2);
    if (parts.size() != 2)
        throw Error(u"\"%1\" names no row"_s.arg(text));
    return {std::int16_t(parts[0]), std::int16_t(parts[1])};
}

ImportKey toKey(const QString &text)
{
    auto parts = numbers(text, 3);
    parts.insert(parts.begin(), 3 - parts.size(), 0);
    return {parts[0], parts[1], parts[2]};
}

// Letters, or the numbers of the elements in braces.
EcoSet toFlags(const QString &text)
{
    const Error wrong(u"\"%1\" is no set of flags"_s.arg(text));
    if (!text.startsWith(u'{') || !text.endsWith(u'}')) {
        if (EcoFlagsToLetters(EcoFlagsFromLetters(text)).size() != text.size())
            throw wrong;
        return EcoFlagsFromLetters(text);
    }
    EcoSet flags;
    for (const QString &number : text.mid(1, text.size() - 2).split(u',')) {
        bool ok = false;
        const EcoSet element{number.toInt(&ok)};
        if (!ok || EcoFlagsToLetters(element).isEmpty()) // no file could hold it
            throw wrong;
        flags = flags.with(element);
    }
    return flags;
}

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

QString RowTable::cell(const QStringList &line, QStringView column) const
{
    const int place = m_table.column(column);
    return place < 0 ? QString() : line.value(place);
}

void RowTable::fill(TFamily &family, const QString &templateName, const QString &rowClass) const
{
    int order = 0;
    m_table.forEach([&](const QStringList &line) {
        const QStringList wanted = cell(line, u"IN").split(u' ', Qt::SkipEmptyParts);
        if (wanted.isEmpty() || wanted.contains(templateName))
            addRow(family, line, rowClass.isEmpty() ? cell(line, u"CLASS") : rowClass, ++order);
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
    ItemParams params{
        .id = toId(cell(line, u"ROW")), .order = order, .name = cell(line, u"NAME"), .code = cell(line, u"CODE")};
    if (family.FindItem(*params.id))
        throw Error(u"the row %1 is there already"_s.arg(cell(line, u"ROW")));
    params.flags = toFlags(cell(line, u"FLAGS"));
    const auto take = [&](QStringView column, auto &field, auto convert) {
        if (const QString text = cell(line, column); !text.isEmpty())
            field = convert(text);
    };
    const auto number = [](const QString &text) { return text.toInt(); };
    take(u"PARENT", params.parent, toId);
    take(u"SOURCE", params.source, toKey);
    take(u"ENTRY", params.entry, toEntry);
    take(u"UNIT", params.unit, number);
    take(u"HELP", params.helpContext, number);
    static_cast<TVyrItem &>(family.CreateObjectByClassName(className)).CreateParam(params);
}
