#include "Application.h"

#include "widgets/MsgUtils.h"

#include <QEvent>
#include <QPalette>

Application::Application(int &argc, char **argv) : QApplication(argc, argv) { showQuietTexts(); }

bool Application::notify(QObject *receiver, QEvent *event)
{
    bool handled = false;
    guarded([&] { handled = QApplication::notify(receiver, event); });
    return handled;
}

bool Application::event(QEvent *event)
{
    if (event->type() == QEvent::ApplicationPaletteChange)
        showQuietTexts();
    return QApplication::event(event);
}

void Application::showQuietTexts()
{
    QColor ink = palette().color(QPalette::Text);
    ink.setAlpha(128);
    if (palette().color(QPalette::PlaceholderText) == ink)
        return;
    QPalette quiet = palette(); // everything else in it still follows the theme
    quiet.setColor(QPalette::PlaceholderText, ink);
    setPalette(quiet);
}
