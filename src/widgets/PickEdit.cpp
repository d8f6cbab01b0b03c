#include "PickEdit.h"

#include "TextEdits.h"
#include "grid/GridTheme.h"

#include <QApplication>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QTimer>
#include <QToolButton>

using namespace Qt::StringLiterals;

namespace {

// Nothing can be typed over it, so it isn't marked when Tab leads here.
class ShownText : public QLineEdit {
protected:
    void focusInEvent(QFocusEvent *) override
    {
        QFocusEvent plain(QEvent::FocusIn);
        QLineEdit::focusInEvent(&plain);
    }
};

} // namespace

PickEdit::PickEdit() : m_text(new ShownText), m_button(new QToolButton), m_pause(new QTimer(this))
{
    m_pause->setSingleShot(true);
    m_pause->setInterval(400);
    connect(m_pause, &QTimer::timeout, this, &PickEdit::ask);
    auto *layout = new QHBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(2);
    layout->addWidget(m_text);
    layout->addWidget(m_button);
    m_text->setReadOnly(true);
    m_text->installEventFilter(this);
    m_button->setText(u"…"_s);
    m_button->setFocusPolicy(Qt::NoFocus);
    m_button->setFixedHeight(m_text->sizeHint().height());
    setFocusPolicy(Qt::StrongFocus); // else its label doesn't lead here
    setFocusProxy(m_text);
    connect(m_button, &QToolButton::clicked, this, [this] {
        m_text->setFocus();
        ask();
    });
}

void PickEdit::setHint(const QString &hint) { m_button->setToolTip(hint); }

void PickEdit::show(const QString &text)
{
    QPalette palette = this->palette();
    palette.setColor(QPalette::Base, GridTheme(palette, font()).shaded);
    m_text->setPalette(palette);
    m_whole = text;
    m_text->setToolTip(plainHint(text));
    m_text->setText(fontMetrics().elidedText(text, Qt::ElideRight, m_text->width() - 2 * GridTheme::Padding));
}

void PickEdit::resizeEvent(QResizeEvent *)
{
    layout()->activate();
    show(m_whole);
}

void PickEdit::changeEvent(QEvent *event)
{
    QWidget::changeEvent(event);
    if (event->type() == QEvent::PaletteChange)
        show(m_whole); // in the colours of the new theme
}

void PickEdit::ask()
{
    m_pause->stop();
    const QString sought = std::exchange(m_typed, {});
    show(m_whole);
    if (!sought.isEmpty()) {
        QMetaObject::invokeMethod(
            qApp,
            [sought] { // when the window has opened
                const QWidget *opened = QApplication::activeModalWidget();
                auto *search = opened ? qobject_cast<QLineEdit *>(opened->focusWidget()) : nullptr;
                if (opened && !search)
                    search = opened->findChild<QLineEdit *>();
                if (!search || search->isReadOnly())
                    return;
                search->setFocus(); // the user may only have paused
                search->insert(sought);
            },
            Qt::QueuedConnection);
    }
    Q_EMIT asked();
}

void PickEdit::type(const QString &text)
{
    m_typed = text;
    if (text.isEmpty()) {
        m_pause->stop();
        show(m_whole);
    } else {
        m_pause->start();
        m_text->setText(text);
    }
}

bool PickEdit::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::ToolTip && m_text->text() == m_whole) // only for a text that is cut
        return true;
    if (event->type() == QEvent::MouseButtonDblClick) {
        ask();
        return true;
    }
    return (event->type() == QEvent::KeyPress && takesKey(*static_cast<QKeyEvent *>(event)))
        || QWidget::eventFilter(watched, event);
}

bool PickEdit::takesKey(const QKeyEvent &press)
{
    const int key = press.key();
    const bool isCharacter = !press.text().isEmpty() && press.text()[0].isPrint()
        && !(press.modifiers() & (Qt::ControlModifier | Qt::AltModifier));
    if (m_typed.isEmpty() && key == Qt::Key_Delete)
        Q_EMIT emptied();
    else if (m_typed.isEmpty() ? key == Qt::Key_Space
                               : key == Qt::Key_Return || key == Qt::Key_Enter || key == Qt::Key_Tab)
        ask();
    else if (isCharacter)
        type(m_typed + press.text());
    else if (!m_typed.isEmpty() && key == Qt::Key_Backspace)
        type(m_typed.chopped(1));
    else if (!m_typed.isEmpty() && key == Qt::Key_Escape)
        type({});
    else
        return false;
    return true;
}
