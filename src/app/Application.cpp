#include "Application.h"

#include "widgets/MsgUtils.h"

#include <QEvent>
#include <QPainter>
#include <QPalette>
#include <QProxyStyle>

namespace {

// The arrow that leads to the menus and tools for which a narrow window has no room is black, also in a dark theme.
class VisibleArrows final : public QProxyStyle {
public:
    QIcon standardIcon(StandardPixmap which, const QStyleOption *option, const QWidget *widget) const override
    {
        const QIcon icon = QProxyStyle::standardIcon(which, option, widget);
        if (which != SP_ToolBarHorizontalExtensionButton && which != SP_ToolBarVerticalExtensionButton)
            return icon;
        QPixmap arrow = icon.pixmap(pixelMetric(PM_SmallIconSize));
        QPainter painter(&arrow);
        painter.setCompositionMode(QPainter::CompositionMode_SourceIn);
        painter.fillRect(arrow.rect(), QApplication::palette().windowText());
        painter.end();
        return arrow;
    }
};

} // namespace

Application::Application(int &argc, char **argv) : QApplication(argc, argv)
{
    setStyle(new VisibleArrows);
    showQuietTexts();
}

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
