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
    const QStringList names = columnsOf(source.period);
    QList<Fields::Option> columnOptions;
    for (const QString &name : names)
        columnOptions.append({int(columnOptions.size()), name});

    Fields *f = addFields();
    f->heading(u"Копировать из:"_s);
    f->shown(u"Дата:"_s, date(source.period));
    if (names.size() > 1)
        f->shown(u"Колонка:"_s, names.value(source.column));
    f->heading(u"Копировать в:"_s);
    f->choice(u"&Дата:"_s, m_target.period, options);
    if (names.size() > 1)
        m_column = f->choice(u"&Колонка:"_s, m_target.column, columnOptions);
    constexpr int HelpOnCopying = 93832;
    setHelp(HelpOnCopying);
}

QStringList TExpDestDlg::columnsOf(int period) const
{
    QStringList names = m_columns(period);
    for (QString &name : names)
        name = name.simplified();
    return names;
}

void TExpDestDlg::updateControls()
{
    if (m_column) {
        const QStringList names = columnsOf(m_target.period);
        m_target.column = std::min(m_target.column, int(names.size()) - 1);
        m_column->clear();
        for (int column = 0; column < names.size(); ++column)
            m_column->addItem(names[column], column);
        m_column->setCurrentIndex(m_target.column);
    }
    okButton->setEnabled(m_target != m_source);
}
