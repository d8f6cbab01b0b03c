#include "RTFPicture.h"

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
