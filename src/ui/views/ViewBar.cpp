#include "ViewBar.h"

#include "PrimaryGridForm.h"

#include "model/variant/Project.h"
#include "widgets/TextEdits.h"

#include <QComboBox>
#include <QHBoxLayout>
#include <QSignalBlocker>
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

void ViewBar::update()
{
    updatePeriods();
    updateButtons();
    updateAfter();
}

void ViewBar::updatePeriods()
{
    const TableSpec &spec = m_form.table().spec();
    const bool choice = spec.periods == Periods::Current;
    const TDateManager &dates = m_form.GetProject().periods();
    const QSignalBlocker quiet(m_dates);
    m_dates->clear();
    for (int period : m_form.periodChoice())
        m_dates->addItem(DateToText(dates.GetDate(period)), period);
    m_dates->setCurrentIndex(m_dates->findData(m_form.period()));
    const bool opening = m_form.periodChoice().to == 0; // there is nothing to choose
    m_dates->setVisible(choice && !opening);
    for (std::size_t i = 0; i < m_steps.size(); ++i) {
        m_steps[i]->setVisible(!choice || !opening);
        m_steps[i]->setEnabled(m_form.canGo(i < 2 ? GridStep::PreviousPeriod : GridStep::NextPeriod));
    }
}

void ViewBar::updateButtons()
{
    const QList<ViewButton> &described = m_form.table().spec().buttons;
    const auto stands = [&](int place, const ViewButton &button) {
        return std::size_t(place) < m_buttons.size() && m_buttons[std::size_t(place)].first->text() == button.text;
    };
    bool same = m_buttons.size() == std::size_t(described.size());
    for (int i = 0; same && i < described.size(); ++i)
        same = stands(i, described[i]);
    if (!same) {
        // A button may be the one that was clicked: it goes when its click has ended.
        while (QLayoutItem *item = m_row->takeAt(0)) {
            if (item->widget())
                item->widget()->deleteLater(), item->widget()->hide();
            delete item;
        }
        m_buttons.clear();
        m_row->addSpacing(GroupGap);
        for (int i = 0; i < described.size(); ++i) {
            QToolButton *button = addTool(*m_row, described[i].text, described[i].hint, [this, i] {
                const ViewButton pressed = m_form.table().spec().buttons[i]; // a copy: it may change the description
                pressed.run(m_form);
            });
            button->setVisible(bool(described[i].run));
            if (!described[i].run)
                m_row->addSpacing(GroupGap);
            m_buttons.emplace_back(button, i);
        }
    }
    for (const auto &[button, place] : m_buttons) {
        const ViewButton &b = described[place];
        button->setCheckable(b.pressed.has_value());
        button->setChecked(b.pressed.value_or(false));
        button->setEnabled(!b.enabled || b.enabled(m_form));
    }
}

void ViewBar::updateAfter()
{
    const TableSpec &spec = m_form.table().spec();
    const bool current = spec.periods == Periods::Current;
    for (const auto &[button, after] : m_after) {
        button->setVisible(!m_form.table().readOnly && (after == After::Down || (after == After::Right ? !current : current || spec.columns.size() > 1)));
        button->setChecked(m_form.after == after);
    }
}
