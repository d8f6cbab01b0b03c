#include "PeriodEdit.h"

#include "widgets/ChoiceBox.h"

#include <QHBoxLayout>
#include <QSignalBlocker>
#include <QSpinBox>

PeriodEdit::PeriodEdit(VariantLists::Case grammar) : m_case(grammar), m_period(new ChoiceBox), m_year(new QSpinBox)
{
    auto *layout = new QHBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(6);
    layout->addWidget(m_period, 1);
    layout->addWidget(m_year);
    // The wizard takes its size before the page is filled, so the list starts with its longest texts.
    m_period->setSizeAdjustPolicy(QComboBox::AdjustToContents);
    Fields::setOptions(m_period, VariantLists::periods(PeriodKind::Quarter, VariantLists::Case::From));
    m_period->setMinimumWidth(m_period->sizeHint().width());
    setFocusPolicy(Qt::StrongFocus); // else its label doesn't lead here
    connect(m_period, &QComboBox::activated, this, &PeriodEdit::report);
    connect(m_year, &QSpinBox::valueChanged, this, &PeriodEdit::report);
}

void PeriodEdit::show(PeriodKind kind, QDate start, int firstYear)
{
    if (std::exchange(m_kind, kind) != kind)
        Fields::setOptions(m_period, VariantLists::periods(kind, m_case));
    m_period->setVisible(kind != PeriodKind::Year);
    setFocusProxy(kind == PeriodKind::Year ? static_cast<QWidget *>(m_year) : m_period);
    m_period->setCurrentIndex(m_period->findData(start.month()));
    const QSignalBlocker silent(m_year);
    constexpr int LastYear = 2999;
    m_year->setRange(std::min(firstYear, start.year()), LastYear);
    m_year->setValue(start.year());
}

void PeriodEdit::report()
{
    Q_EMIT edited(QDate(m_year->value(), m_kind == PeriodKind::Year ? 1 : m_period->currentData().toInt(), 1));
}
