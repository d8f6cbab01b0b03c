#include "AgreementFields.h"

#include "base/periods/PeriodCaption.h"

#include <QComboBox>

using namespace Qt::StringLiterals;

QString captionOfDate(const TDateManager &periods, QDate date)
{
    const QDate end = startOfPeriod(periods.kind(), date.addDays(-1)).addMonths(monthsPerPeriod(periods.kind()));
    return end.isValid() ? PeriodCaption(periods.kind(), end) : QString();
}

TermChoice::TermChoice(const TDateManager &periods, const AgreementTerm &term) :
    m_periods(periods), m_before(term), m_chosen(term.in(periods))
{
    m_chosen.to = std::max(m_chosen.from, m_chosen.to);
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
    const PeriodRange all{1, m_periods.lastIndex()};
    m_ofStart = ofStart;
    m_ofEnd = ofEnd;
    fields.heading(u"Срок соглашения"_s);
    m_start = fields.choice(u"&с:"_s, m_chosen.from, options(all, ofStart));
    m_end = fields.choice(u"&по:"_s, m_chosen.to, options(all, ofEnd), Fields::Beside);
}

void TermChoice::update()
{
    Fields::setOptions(m_start, options({1, m_chosen.to}, m_ofStart));
    Fields::setOptions(m_end, options({m_chosen.from, m_periods.lastIndex()}, m_ofEnd));
}

AgreementTerm TermChoice::term() const
{
    const PeriodRange before = m_before.in(m_periods);
    return {m_chosen.from == before.from ? m_before.start : m_periods.GetDate(m_chosen.from),
        m_chosen.to == before.to ? m_before.end : m_periods.GetDate(m_chosen.to)};
}
