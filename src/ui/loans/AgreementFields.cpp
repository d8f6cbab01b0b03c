#include "AgreementFields.h"

#include "base/periods/PeriodCaption.h"

#include <QComboBox>

using namespace Qt::StringLiterals;

namespace {

QDate endOfPeriodNamedBy(const TDateManager &periods, QDate date)
{
    return startOfPeriod(periods.kind(), date.addDays(-1)).addMonths(monthsPerPeriod(periods.kind()));
}

QString declinedCaption(
    const TDateManager &periods, QDate date, const QString &ending, std::span<const char16_t *const> months)
{
    const QDate last = endOfPeriodNamedBy(periods, date).addDays(-1);
    if (!last.isValid())
        return {};
    if (periods.kind() == PeriodKind::Year)
        return u"%1 г."_s.arg(last.year());
    if (periods.kind() == PeriodKind::Quarter)
        return u"%1-%2 кв. %3 года"_s.arg(last.month() / 3).arg(ending).arg(last.year());
    const QString month = QString::fromUtf16(months[std::size_t(last.month() - 1)]);
    return u"%1 %2 года"_s.arg(month.front().toUpper() + month.mid(1)).arg(last.year());
}

} // namespace

QString captionOfDate(const TDateManager &periods, QDate date)
{
    const QDate end = endOfPeriodNamedBy(periods, date);
    return end.isValid() ? PeriodCaption(periods.kind(), end) : QString();
}

QString startCaption(const TDateManager &periods, QDate date)
{
    return declinedCaption(periods, date, u"го"_s, MonthNamesGenitive);
}

QString endCaption(const TDateManager &periods, QDate date)
{
    return declinedCaption(periods, date, u"й"_s, MonthNames);
}

TermChoice::TermChoice(const TDateManager &periods, const AgreementTerm &term) :
    m_periods(periods), m_before(term), m_chosen(term.wholeIn(periods))
{
    m_chosen.to = std::max(m_chosen.from, m_chosen.to);
    m_lastOffered = std::max(m_periods.lastIndex(), m_chosen.to);
}

QList<Fields::Option> TermChoice::options(PeriodRange offered, Caption caption) const
{
    QList<Fields::Option> listed;
    for (int period : offered)
        listed << Fields::Option{period, caption(m_periods, m_periods.GetDate(period))};
    return listed;
}

void TermChoice::addTo(Fields &fields, Caption ofStart, Caption ofEnd)
{
    m_ofStart = ofStart;
    m_ofEnd = ofEnd;
    fields.heading(u"Срок соглашения"_s);
    m_start = fields.choice(u"&с:"_s, m_chosen.from, options({1, m_periods.lastIndex()}, ofStart));
    m_end = fields.choice(u"&по:"_s, m_chosen.to, options({1, m_lastOffered}, ofEnd), Fields::Beside);
}

void TermChoice::update()
{
    Fields::setOptions(m_start, options({1, std::min(m_chosen.to, m_periods.lastIndex())}, m_ofStart));
    Fields::setOptions(m_end, options({m_chosen.from, m_lastOffered}, m_ofEnd));
}

AgreementTerm TermChoice::term() const
{
    const PeriodRange before = m_before.wholeIn(m_periods);
    return {m_chosen.from == before.from ? m_before.start : m_periods.GetDate(m_chosen.from),
        m_chosen.to == before.to ? m_before.end : m_periods.GetDate(m_chosen.to)};
}
