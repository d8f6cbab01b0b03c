#include "ProgressDlg.h"

#include "documents/ERTFException.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QDialogButtonBox>
#include <QLabel>
#include <QProgressBar>
#include <QPushButton>
#include <QThread>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

TProgressDlg::TProgressDlg(int sections, QWidget *parent) :
    QDialog(parent), m_title(new QLabel), m_items(new QProgressBar), m_sections(new QProgressBar)
{
    setWindowTitle(u"Экспорт"_s);
    setModal(true);
    m_title->setTextFormat(Qt::PlainText);
    m_title->setWordWrap(true);
    m_title->setAlignment(Qt::AlignTop);
    // Captions that come while the window is up don't enlarge it.
    m_title->setMinimumSize(320, fontMetrics().lineSpacing() * 3);
    m_sections->setRange(0, sections);
    auto *buttons = new QDialogButtonBox;
    connect(
        buttons->addButton(u"Отмена"_s, QDialogButtonBox::RejectRole), &QPushButton::clicked, this, &QDialog::reject);
    auto *layout = new QVBoxLayout(this);
    layout->addWidget(new QLabel(u"Экспортируется в MSWord:"_s));
    for (QWidget *widget : std::initializer_list<QWidget *>{m_title, m_items, m_sections, buttons})
        layout->addWidget(widget);
    for (QProgressBar *bar : {m_items, m_sections})
        bar->setTextVisible(false);
    show();
}

// A modal window that goes before it has got the focus leaves no window active, and so no shortcut or menu key works.
TProgressDlg::~TProgressDlg()
{
    constexpr int LongestWait = 300, Step = 5; // milliseconds
    for (const QDeadlineTimer end(LongestWait); isVisible() && !isActiveWindow() && !end.hasExpired();) {
        QThread::msleep(Step);
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    }
}

void TProgressDlg::beginSection(const QString &caption, int items)
{
    m_title->setText(caption);
    m_items->setRange(0, qMax(items, 1));
    m_items->setValue(0);
    letUserAct();
}

void TProgressDlg::itemWritten()
{
    m_items->setValue(m_items->value() + 1);
    letUserAct();
}

void TProgressDlg::endSection()
{
    m_sections->setValue(m_sections->value() + 1);
    letUserAct();
}

void TProgressDlg::letUserAct()
{
    QCoreApplication::processEvents();
    if (!isVisible())
        throw ERTFException(u"Вывод прерван пользователем"_s);
}
