#include "ExpDestDlg.h"

#include "base/periods/PeriodCaption.h"

#include <QComboBox>
#include <QPushButton>

using namespace Qt::StringLiterals;

TExpDestDlg::TExpDestDlg(
    Place source, PeriodRange periods, const TDateManager &dates, Columns columns, QWidget *parent, int step) :
    Dialog(u"Копирование данных"_s, parent),
    m_source(source),
    m_target{source.period < periods.to ? source.period + step : periods.to, source.column},
    m_columns(std::move(columns))
{
    const auto date = [&dates](int period) { return DateToText(dates.GetDate(period)); };
    QList<Fields::Option> options;
    for (int period = periods.from; period <= periods.to; period += step)
        options.append({period, date(period)});
    const QList<Fields::Option> columnOptions = columnsOf(source.period);
    const bool picksColumn = columnOptions.size() > 1;

    Fields *f = addFields();
    f->heading(u"Копировать из:"_s);
    f->shown(u"Дата:"_s, date(source.period));
    if (picksColumn)
        f->shown(u"Колонка:"_s, columnOptions[source.column].text);
    f->heading(u"Копировать в:"_s);
    f->choice(u"&Дата:"_s, m_target.period, options);
    if (picksColumn)
        m_column = f->choice(u"&Колонка:"_s, m_target.column, columnOptions);
    constexpr int HelpOnCopying = 93832;
    setHelp(HelpOnCopying);
}

QList<Fields::Option> TExpDestDlg::columnsOf(int period) const
{
    QList<Fields::Option> options;
    for (const QString &caption : m_columns(period))
        options.append({int(options.size()), caption.simplified()}); // on one line
    return options;
}

void TExpDestDlg::updateControls()
{
    if (m_column) {
        const QList<Fields::Option> options = columnsOf(m_target.period);
        m_target.column = std::min(m_target.column, int(options.size()) - 1);
        Fields::setOptions(m_column, options);
        m_column->setCurrentIndex(m_target.column);
    }
    okButton->setEnabled(m_target != m_source);
}
