#include "RTFPicture.h"

#include "DocumentItems.h"

QString TRTFPicture::GetFileName() const
{
    const Ref<IRTFExport> document = GetSection() ? GetSection()->GetExport() : Ref<IRTFExport>();
    if (!document || m_image.isNull())
        return {};
    int count = 0, number = 0;
    forEachItem(*document, [&](const IRTFSection &place, int item) {
        const Ref<IRTFPicture> picture = place.GetPicture(item);
        count += picture ? 1 : 0;
        if (picture.data() == this)
            number = count;
    });
    return QStringLiteral("media/image%1.png").arg(number);
}

double TRTFPicture::GetCrop(Sides sides) const
{
    int crop = -1;
    for (int side = 0; side < 4; ++side) {
        if (!(sides & Side(1 << side)))
            continue;
        const int own = m_crop[std::size_t(side)];
        if (crop >= 0 && crop != own)
            return -1;
        crop = own;
    }
    return crop < 0 ? -1 : fromTwips(crop, GetMeasureUnit());
}

void TRTFPicture::SetCrop(Sides sides, double length)
{
    for (int side = 0; side < 4; ++side) {
        if (sides & Side(1 << side))
            m_crop[std::size_t(side)] = qMax(toTwips(length, GetMeasureUnit()), 0);
    }
}
