#pragma once

#include "IRTFAlignment.h"

class IRTFSection;
class QImage;

class IRTFPicture : public IRTFAlignment {
public:
    enum Side : quint8 { LeftSide = 1, TopSide = 2, RightSide = 4, BottomSide = 8 };
    // Linked: a file of its own beside an RTF document.
    Q_DECLARE_FLAGS(Sides, Side)
    enum LinkMode : quint8 { Embedded, Linked };

    virtual void SetPicture(const QImage &image) = 0;
    virtual QImage GetPicture() const = 0;
    enum PictureKind : quint8 { NoPicture, Bitmap };
    virtual PictureKind GetPictureKind() const = 0;
    virtual QString GetFileName() const = 0; // inside a DOCX file; empty without an image or a document
    // Points on the page; 0: as wide as the text. What is wider than the text is made smaller.
    virtual int GetWidth() const = 0;
    virtual void SetWidth(int points) = 0;
    virtual int GetHeight() const = 0; // 0: in proportion to the width
    virtual void SetHeight(int points) = 0;
    virtual int GetScaleX() const = 0; // per cent of that size
    virtual void SetScaleX(int percent) = 0;
    virtual int GetScaleY() const = 0;
    virtual void SetScaleY(int percent) = 0;
    virtual double GetCrop(Sides sides) const = 0; // -1: they differ, or none is named
    virtual void SetCrop(Sides sides, double length) = 0;
    virtual LinkMode GetLinkMode() const = 0;
    virtual void SetLinkMode(LinkMode mode) = 0;
    virtual int GetSourceMessage() const = 0; // the caller's own number
    virtual void SetSourceMessage(int number) = 0;
    virtual Ref<IRTFSection> GetSection() const = 0;

protected:
    ObjectKind objectKind() const override { return ObjectKind::Picture; }
};
Q_DECLARE_OPERATORS_FOR_FLAGS(IRTFPicture::Sides)
