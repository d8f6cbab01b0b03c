#include "PeriodCaption.h"

#include <QLocale>

using namespace Qt::StringLiterals;

namespace {

constexpr std::array monthShortNames = {
    u"янв", u"фев", u"март", u"апр", u"май", u"июнь", u"июль", u"авг", u"сен", u"окт", u"нояб", u"дек"};
constexpr std::array quarterRoman = {u"I", u"II", u"III", u"IV"};
constexpr std::array quarterSuffix = {u"st", u"nd", u"rd", u"th"};

template<std::size_t size> QString name(const std::array<const char16_t *, size> &names, int number)
{
    return QString::fromUtf16(names[std::size_t(number - 1)]);
}

QString capitalized(QString text)
{
    text[0] = text[0].toUpper();
    return text;
}

QString english(QDate date, const QString &format) { return QLocale::c().toString(date, format); }

int quarter(QDate date) { return (date.month() - 1) / 3 + 1; }

QDate start(PeriodKind kind, QDate end) { return end.addMonths(-monthsPerPeriod(kind)); }

} // namespace

QString PeriodKindName(PeriodKind kind)
{
    switch (kind) {
    case PeriodKind::None: break;
    case PeriodKind::Year: return u"Год"_s;
    case PeriodKind::Quarter: return u"Квартал"_s;
    case PeriodKind::Month: return u"Месяц"_s;
    }
    return {};
}

QString PeriodCaption(PeriodKind kind, QDate end, Language language, MonthForm form)
{
    const QDate date = start(kind, end);
    const bool russian = language == Language::Russian;
    switch (kind) {
    case PeriodKind::None: return {};
    case PeriodKind::Year: return (russian ? u"%1 г."_s : u"%1"_s).arg(date.year());
    case PeriodKind::Quarter:
        return russian
            ? u"%1-й кв. %2 г."_s.arg(quarter(date)).arg(date.year())
            : u"%1-%2 quart. %3"_s.arg(quarter(date)).arg(name(quarterSuffix, quarter(date))).arg(date.year());
    case PeriodKind::Month:
        return russian
            ? u"%1 %2 г."_s.arg(capitalized(name(form == MonthForm::Long ? MonthNames : monthShortNames, date.month())))
                  .arg(date.year())
            : english(date, u"MMMM yyyy"_s);
    }
    return {};
}

QString ForPeriodCaption(PeriodKind kind, QDate end, Language language)
{
    const QString caption = PeriodCaption(kind, end, language);
    return language == Language::Russian ? u"за "_s + caption.toLower() : u"over "_s + caption;
}

QString OnDateCaption(QDate date, Language language)
{
    return language == Language::Russian ? u"на %1 г."_s.arg(DateToText(date))
                                         : english(date.addDays(-1), u"'on' MM/dd/yyyy"_s);
}

QString DateToText(QDate date) { return date.addDays(-1).toString(u"dd.MM.yyyy"_s); }

QString PeriodRangeCaption(PeriodKind kind, Prefix prefix, QDate firstEnd, QDate lastEnd, Language language)
{
    const QDate first = start(kind, firstEnd), last = start(kind, lastEnd);
    const bool russian = language == Language::Russian;
    QString text;
    if (!russian && first == last) {
        text = PeriodCaption(kind, lastEnd, language);
    } else if (kind == PeriodKind::Year) {
        text = !russian                   ? u"%1-%2"_s.arg(first.year()).arg(last.year())
            : first.year() == last.year() ? u"%1 г."_s.arg(last.year())
                                          : u"%1-%2 гг."_s.arg(first.year()).arg(last.year());
    } else if (kind == PeriodKind::Quarter) {
        const QString quarters = quarter(first) == quarter(last) ? QString::number(quarter(last))
                                                                 : u"%1-%2"_s.arg(quarter(first)).arg(quarter(last));
        text = russian ? u"%1-й кв. %2 г."_s.arg(quarters).arg(last.year())
                       : u"%1-%2 quart. %3"_s.arg(quarters, name(quarterSuffix, quarter(last))).arg(first.year());
    } else if (kind == PeriodKind::Month) {
        const QString months = first.month() == last.month()
            ? name(MonthNames, last.month())
            : name(monthShortNames, first.month()) + u'-' + name(monthShortNames, last.month());
        text = russian ? u"%1 %2 г."_s.arg(months).arg(last.year())
                       : english(first, u"MMM"_s) + u'-' + english(last, u"MMM yyyy"_s);
    }
    if (prefix == Prefix::For)
        text.prepend(russian ? u"за "_s : u"over "_s);
    return text;
}

QString MakePeriodCaption(PeriodKind kind, const QString &caption, Language language)
{
    const bool russian = language == Language::Russian, months = kind == PeriodKind::Month;
    if (!months && kind != PeriodKind::Quarter)
        return caption;
    const QString prefix = russian ? u"за "_s : u"over "_s;
    const qsizetype at = caption.startsWith(prefix) ? prefix.size() : 0;
    const QString first = !months ? u"1"_s : !russian ? u"January"_s : at > 0 ? u"январь"_s : u"Январь"_s;
    const QString own = caption.mid(at);
    if (own.startsWith(first, Qt::CaseInsensitive)) // the year has just begun
        return caption;
    return caption.left(at) + first + u'-' + (russian ? own.toLower() : own);
}

QString CumulativePeriodCaption(PeriodKind kind, QDate end, CumulativeCaption which)
{
    const QDate last = end.addDays(-1);
    const int month = last.month();
    QString part;
    if (which.fromYearStart) {
        part = month == 1 ? u"январь"_s
            : month == 3  ? u"I квартал"_s
            : month == 6  ? u"I полугодие"_s
            : month == 12 ? QString()
            : month <= 4  ? u"%1 месяца"_s.arg(month)
                          : u"%1 месяцев"_s.arg(month);
    } else if (kind == PeriodKind::Month) {
        part = name(MonthNames, month);
    } else if (kind == PeriodKind::Quarter) {
        part = name(quarterRoman, quarter(last)) + u" квартал"_s;
    }
    if (!part.isEmpty())
        part += which.singleLine ? u' ' : u'\n';
    const QString caption = part + u"%1 г."_s.arg(last.year() - which.previousYear);
    return which.singleLine ? caption : u"За "_s + caption;
}
