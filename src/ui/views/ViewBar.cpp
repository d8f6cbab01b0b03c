#include "ViewBar.h"

#include "PrimaryGridForm.h"

#include "model/variant/Project.h"
#include "widgets/TextEdits.h"

#include <QComboBox>
#include <QHBoxLayout>
#include <QToolButton>

using namespace Qt::StringLiterals;

namespace {
constexpr int GroupGap = 12;
}

ViewBar::ViewBar(TPrimaryGridForm &form) : m_form(form), m_dates(new QComboBox), m_row(new QHBoxLayout)
{
    auto *line = new QHBoxLayout(this);
    line->setContentsMargins(4, 3, 4, 3);
    line->setSpacing(2);
    const struct { const char16_t *text, *hint; GridStep step; } steps[] = {
        {u"«", u"На первый период", GridStep::FirstPeriod}, {u"‹", u"На предыдущий период", GridStep::PreviousPeriod},
        {u"›", u"На следующий период", GridStep::NextPeriod}, {u"»", u"На последний период", GridStep::LastPeriod},
    };
    for (const auto &s : steps) {
        m_steps.push_back(addTool(*line, QString::fromUtf16(s.text), QString::fromUtf16(s.hint), [this, step = s.step] { m_form.go(step); }));
        if (s.step == GridStep::PreviousPeriod)
            line->addWidget(m_dates);
    }
    m_dates->setFocusPolicy(Qt::NoFocus);
    connect(m_dates, &QComboBox::activated, this, [this] {
        m_form.run({.run = [period = m_dates->currentData().toInt()](TPrimaryGridForm &f) { f.setPeriod(period); }});
    });
    m_row->setSpacing(2);
    line->addLayout(m_row);
    line->addStretch(1);
    const struct { const char16_t *text, *hint; After after; } directions[] = {
        {u"↵", u"Режим ввода данных по периоду", After::Period}, {u"→", u"Режим ввода данных по строке", After::Right},
        {u"↓", u"Режим ввода данных по колонке", After::Down},
    };
    for (const auto &d : directions) {
        QToolButton *button = addTool(*line, QString::fromUtf16(d.text), QString::fromUtf16(d.hint),
                                      [this, after = d.after] { m_form.after = m_form.after == after ? After::Stay : after; });
        button->setCheckable(true);
        m_after.emplace_back(button, d.after);
    }
}

QToolButton *ViewBar::addTool(QHBoxLayout &row, const QString &text, const QString &hint, const std::function<void()> &run)
{
    auto *button = new QToolButton;
    button->setText(text);
    button->setToolTip(plainHint(hint));
    button->setAutoRaise(true);
    button->setFocusPolicy(Qt::NoFocus);
    connect(button, &QToolButton::clicked, this, [this, run] { m_form.run({.run = [run](TPrimaryGridForm &) { run(); }}); });
    row.addWidget(button);
    return button;
}

void ViewBar::describe()
{
    listPeriods();
    listButtons();
    update();
}

void ViewBar::listPeriods()
{
    const PeriodRange choice = m_form.periodChoice();
    const bool one = m_form.table().spec().periods == Periods::Current, opening = choice.to == 0; // there is nothing to choose
    m_dates->clear();
    for (int period : choice)
        m_dates->addItem(DateToText(m_form.GetProject().periods().GetDate(period)), period);
    m_dates->setCurrentIndex(m_dates->findData(m_form.period()));
    m_dates->setVisible(one && !opening);
    for (QToolButton *step : m_steps)
        step->setVisible(!one || !opening);
}

void ViewBar::listButtons()
{
    const QList<ViewButton> &described = m_form.table().spec().buttons;
    const bool same = std::equal(m_buttons.begin(), m_buttons.end(), described.begin(), described.end(),
                                 [](const QToolButton *button, const ViewButton &b) { return button->text() == b.text; });
    if (same)
        return;
    while (QLayoutItem *item = m_row->takeAt(0)) {
        if (QWidget *button = item->widget()) {
            button->hide();
            button->deleteLater(); // it may be the one that was clicked
        }
        delete item;
    }
    m_buttons.clear();
    m_row->addSpacing(GroupGap);
    for (int place = 0; place < described.size(); ++place) {
        const bool isGap = !described[place].run;
        if (isGap)
            m_row->addSpacing(GroupGap);
        m_buttons.push_back(addTool(*m_row, described[place].text, described[place].hint, [this, place] {
            const ViewButton pressed = m_form.table().spec().buttons[place]; // a copy: it may change the description
            pressed.run(m_form);
        }));
        m_buttons.back()->setVisible(!isGap);
    }
}

void ViewBar::update()
{
    const TableSpec &spec = m_form.table().spec();
    for (std::size_t i = 0; i < m_steps.size(); ++i)
        m_steps[i]->setEnabled(m_form.canGo(i < 2 ? GridStep::PreviousPeriod : GridStep::NextPeriod));
    for (std::size_t i = 0; i < m_buttons.size(); ++i) {
        const ViewButton &b = spec.buttons[qsizetype(i)];
        m_buttons[i]->setCheckable(b.pressed.has_value());
        m_buttons[i]->setChecked(b.pressed.value_or(false));
        m_buttons[i]->setEnabled(!b.enabled || b.enabled(m_form));
    }
    const bool one = spec.periods == Periods::Current;
    for (const auto &[button, after] : m_after) {
        const bool leadsSomewhere = after == After::Down || (after == After::Right ? !one : one || spec.columns.size() > 1);
        button->setVisible(!m_form.table().readOnly && leadsSomewhere);
        button->setChecked(m_form.after == after);
    }
}
