#include "ViewBar.h"

#include "PrimaryGridForm.h"

#include "model/variant/Project.h"
#include "widgets/HFNavigator.h"
#include "widgets/TextEdits.h"

#include <QHBoxLayout>
#include <QToolButton>

using namespace Qt::StringLiterals;

namespace {
constexpr int GroupGap = 12;
}

ViewBar::ViewBar(TPrimaryGridForm &form) : m_form(form), m_periods(new THFNavigator), m_row(new QHBoxLayout)
{
    auto *line = new QHBoxLayout(this);
    line->setContentsMargins(4, 3, 4, 3);
    line->setSpacing(2);
    line->addWidget(m_periods);
    connect(m_periods, &THFNavigator::stepped, this, [this](GridStep step) { m_form.run({.run = [step](TPrimaryGridForm &f) { f.go(step); }}); });
    connect(m_periods, &THFNavigator::chosen, this, [this](int index) {
        m_form.run({.run = [index](TPrimaryGridForm &f) { f.setPeriod(f.periodChoice().from + index); }});
        listPeriods(); // goes back when a typed text was refused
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
    const bool one = m_form.table().spec().periods == Periods::Current;
    QStringList dates;
    for (int period : one ? choice : PeriodRange{1, 0})
        dates += DateToText(m_form.GetProject().periods().GetDate(period));
    m_periods->setPeriods(dates, m_form.period() - choice.from);
    m_periods->setVisible(!one || choice.to > 0); // in the opening balance there is nothing to choose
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
    m_periods->enable(m_form.canGo(GridStep::PreviousPeriod), m_form.canGo(GridStep::NextPeriod));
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
