#include "PictureBox.h"

#include "documents/ERTFException.h"
#include "documents/docmodel/Page.h"

#include <QBuffer>
#include <QImage>

#include <algorithm>

PictureBox::PictureBox(const IRTFPicture &picture)
{
    const IRTFAlignment::Unit unit = picture.GetMeasureUnit();
    // Pixels of 96 dpi.
    const auto crop = [&](IRTFPicture::Side side) { return toTwips(picture.GetCrop(side), unit) / 15; };
    const QImage all = picture.GetPicture();
    const QRect rest = all.rect().adjusted(crop(IRTFPicture::LeftSide), crop(IRTFPicture::TopSide),
        -crop(IRTFPicture::RightSide), -crop(IRTFPicture::BottomSide));
    if (rest.isEmpty())
        return;
    const QImage image = all.copy(rest);
    QBuffer buffer(&png);
    buffer.open(QIODevice::WriteOnly);
    if (!image.save(&buffer, "PNG"))
        throw ERTFException(QStringLiteral("Ошибка получения данных для вывода"));

    const double textWidth = std::max(toTwips(picture.GetTextWidth(), unit), 1),
                 textHeight = std::max(toTwips(picture.GetTextHeight(), unit), 1);
    const double ownWidth = picture.GetWidth() > 0 ? picture.GetWidth() * 20 : textWidth;
    const double ownHeight =
        picture.GetHeight() > 0 ? picture.GetHeight() * 20 : ownWidth * image.height() / image.width();
    const double scaledWidth = ownWidth * picture.GetScaleX() / 100,
                 scaledHeight = ownHeight * picture.GetScaleY() / 100;
    const double fit = std::min({textWidth / scaledWidth, textHeight / scaledHeight, 1.0});
    width = std::max(int(scaledWidth * fit), 1);
    height = std::max(int(scaledHeight * fit), 1);
}
