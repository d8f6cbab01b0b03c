#include "GroupBox.h"

#include "grid/GridTheme.h"

#include <QEvent>
#include <QPainter>

TdxfGroupBox::TdxfGroupBox(const QString &caption, TdxfGBAlignment alignment) :
    m_caption(caption), m_alignment(alignment)
{
    layOut();
}

void TdxfGroupBox::setCaption(const QString &caption)
{
    m_caption = caption;
    layOut();
}

void TdxfGroupBox::setAlignment(TdxfGBAlignment alignment)
{
    m_alignment = alignment;
    layOut();
}

void TdxfGroupBox::setShadow(int size, TdxfShadowPos position, const QColor &color)
{
    m_shadowSize = size;
    m_shadowPosition = position;
    m_shadowColor = color;
    layOut();
}

QPoint TdxfGroupBox::shadowStep() const
{
    static constexpr QPoint directions[] = {{-1, -1}, {0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}};
    return m_shadowSize * directions[m_shadowPosition];
}

QSize TdxfGroupBox::captionSize() const
{
    const QPoint shadow = shadowStep();
    return {fontMetrics().horizontalAdvance(m_caption) + std::abs(shadow.x()),
        fontMetrics().height() + std::abs(shadow.y())};
}

QRect TdxfGroupBox::captionRect() const
{
    constexpr int Corner = 8;
    const QSize text = captionSize();
    const int length = side() < Left ? width() : height();
    const int places[] = {Corner, (length - text.width()) / 2, length - text.width() - Corner};
    const int along = places[m_alignment % 3];
    switch (side()) {
    case Top: return {{along, 0}, text};
    case Bottom: return {{along, height() - text.height()}, text};
    case Left: return {{0, along}, text.transposed()};
    case Right: break;
    }
    return {{width() - text.height(), along}, text.transposed()};
}

void TdxfGroupBox::layOut()
{
    constexpr int Gap = 6;
    const int caption = captionSize().height() + Gap;
    setContentsMargins(side() == Left ? caption : Gap, side() == Top ? caption : Gap, side() == Right ? caption : Gap,
        side() == Bottom ? caption : Gap);
    update();
}

void TdxfGroupBox::changeEvent(QEvent *event)
{
    QWidget::changeEvent(event);
    if (event->type() == QEvent::FontChange)
        layOut();
}

void TdxfGroupBox::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    const GridTheme theme(palette(), font());
    const QSize text = captionSize();
    const int half = text.height() / 2;
    const QRect frame = rect().adjusted(
        side() == Left ? half : 0, side() == Top ? half : 0, side() == Right ? -half : 0, side() == Bottom ? -half : 0);
    painter.setPen(theme.strongLine);
    painter.drawRect(frame.adjusted(0, 0, -1, -1));
    if (m_caption.isEmpty())
        return;

    const QRect place = captionRect();
    painter.fillRect(place, palette().window()); // it covers the frame
    painter.translate(QRectF(place).center());
    painter.rotate(side() == Left ? -90 : side() == Right ? 90 : 0);
    const QRect line(-text.width() / 2, -text.height() / 2, text.width(), text.height());
    const QPoint shadow = shadowStep(), back(std::max(shadow.x(), 0), std::max(shadow.y(), 0)),
                 front(std::max(-shadow.x(), 0), std::max(-shadow.y(), 0));
    if (m_shadowSize > 0) {
        painter.setPen(m_shadowColor);
        painter.drawText(line.translated(back), Qt::AlignLeft | Qt::AlignTop, m_caption);
    }
    painter.setPen(palette().color(QPalette::WindowText));
    painter.drawText(line.translated(front), Qt::AlignLeft | Qt::AlignTop, m_caption);
}
