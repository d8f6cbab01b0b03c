#include "WizardFrame.h"

#include "widgets/MsgUtils.h"
#include "widgets/grid/GridTheme.h"

#include <QLabel>
#include <QPushButton>
#include <QStackedWidget>

using namespace Qt::StringLiterals;

TwndWizardFrame::TwndWizardFrame(const QString &caption, QWidget *parent) :
    Dialog(caption, parent),
    m_pages(new QStackedWidget),
    m_obstacle(new QLabel(u" "_s)),
    m_back(addButton(u"< На&зад"_s, {}, [this] { ShowPage(m_pages->currentIndex() - 1); }))
{
    add(m_pages);
    add(m_obstacle);
    okButton->setText(u"Впере&д >"_s);
    okButton->setMinimumWidth(okButton->sizeHint().width()); // also with the shorter text of the last page
}

TwndWizardPage &TwndWizardFrame::page(int index) const
{
    return static_cast<TwndWizardPage &>(*m_pages->widget(index));
}

bool TwndWizardFrame::isLast() const { return m_pages->currentIndex() == m_pages->count() - 1; }

void TwndWizardFrame::AddPage(TwndWizardPage *page)
{
    m_pages->addWidget(page);
    connect(page, &Fields::edited, this, [this] { guarded([this] { updateControls(); }); });
    if (m_pages->count() == 1)
        ShowPage(0);
}

void TwndWizardFrame::ShowPage(int index)
{
    TwndWizardPage &next = page(index);
    next.Activate();
    m_pages->setCurrentIndex(index);
    setHelp(next.helpTopic());
    updateControls();
    setFocus(); // the stack has chosen a field too, but not marked its text
    next.firstField()->setFocus(Qt::TabFocusReason);
    setAttribute(Qt::WA_KeyboardFocusChange); // shows where it is
}

void TwndWizardFrame::updateControls()
{
    TwndWizardPage &current = page(m_pages->currentIndex());
    current.updateControls();
    const TwndWizardPage::Obstacle obstacle = current.obstacle();
    QPalette inks = palette();
    inks.setColor(QPalette::WindowText,
        GridTheme(inks, font()).ink(obstacle.isFault ? CellLook::Ink::Fault : CellLook::Ink::Quiet));
    m_obstacle->setPalette(inks);
    m_obstacle->setText(obstacle.text.isEmpty() ? u" "_s : obstacle.text);
    okButton->setEnabled(obstacle.text.isEmpty());
    okButton->setText(isLast() ? u"OK"_s : u"Впере&д >"_s);
    m_back->setEnabled(m_pages->currentIndex() > 0);
}

bool TwndWizardFrame::mayClose(bool confirmed)
{
    if (!confirmed)
        return true;
    if (!page(m_pages->currentIndex()).validate())
        return false;
    if (!isLast()) {
        ShowPage(m_pages->currentIndex() + 1);
        return false;
    }
    for (int index = 0; index < m_pages->count(); ++index)
        page(index).Store();
    return true;
}
