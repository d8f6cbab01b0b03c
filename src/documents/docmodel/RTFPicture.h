#pragma once

#include "Formatted.h"
#include "SectionItem.h"

#include "documents/IRTFPicture.h"

#include <QImage>

#include <array>

class TRTFPicture final : public ItemOf<Aligned<IRTFPicture>> {
public:
    TRTFPicture(const Shared<FontFormat> &font, const Shared<ParagraphFormat> &format) : ItemOf(font, format)
    {
        SetAlignment(Centre);
    }

    void SetPicture(const QImage &image) override { m_image = image; }
    QImage GetPicture() const override { return m_image; }
    PictureKind GetPictureKind() const override { return m_image.isNull() ? NoPicture : Bitmap; }
    QString GetFileName() const override;
    int GetWidth() const override { return m_width; }
    void SetWidth(int points) override { m_width = qMax(points, 0); }
    int GetHeight() const override { return m_height; }
    void SetHeight(int points) override { m_height = qMax(points, 0); }
    int GetScaleX() const override { return m_scaleX; }
    void SetScaleX(int percent) override { m_scaleX = qMax(percent, 1); }
    int GetScaleY() const override { return m_scaleY; }
    void SetScaleY(int percent) override { m_scaleY = qMax(percent, 1); }
    double GetCrop(Sides sides) const override;
    void SetCrop(Sides sides, double length) override;
    LinkMode GetLinkMode() const override { return m_linkMode; }
    void SetLinkMode(LinkMode mode) override { m_linkMode = knownOr(m_linkMode, mode, Linked); }
    int GetSourceMessage() const override { return m_sourceMessage; }
    void SetSourceMessage(int number) override { m_sourceMessage = number; }

private:
    QImage m_image;
    int m_width = 0, m_height = 0, m_scaleX = 100, m_scaleY = 100, m_sourceMessage = 0;
    std::array<int, 4> m_crop{}; // in the order of the sides
    LinkMode m_linkMode = Embedded;
};
