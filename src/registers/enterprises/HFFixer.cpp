#include "HFFixer.h"

#include <QScreen>
#include <QWidget>

#include <utility>

void THFFixer::fix(QWidget &window)
{
    const QScreen &screen = *window.screen();
    fix(window, qRound(screen.logicalDotsPerInch() * screen.devicePixelRatio()));
}

void THFFixer::fix(QWidget &window, int pixelsPerInch)
{
    constexpr int FinestReadable = 144; // on finer screens the unscaled text would be too small to read
    if (!Scaled || pixelsPerInch == LastPixelsPerInch || pixelsPerInch <= 0 || pixelsPerInch > FinestReadable)
        return;
    const double factor = double(std::exchange(LastPixelsPerInch, pixelsPerInch)) / pixelsPerInch;
    QFont font = window.font();
    if (font.pointSizeF() > 0)
        font.setPointSizeF(font.pointSizeF() * factor);
    else
        font.setPixelSize(qRound(font.pixelSize() * factor));
    window.setFont(font);
    window.resize(window.size() * factor);
}
