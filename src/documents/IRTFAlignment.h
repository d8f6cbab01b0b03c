#pragma once

#include "IRTFObject.h"

// An object that stands between the margins. Lengths are numbers in the document's unit, in every operation of a
// document.
class IRTFAlignment : public IRTFObject {
public:
    enum Alignment : quint8 { Left, Right, Justified, Centre };
    enum Unit : quint8 { Twips, Centimetres, Inches };

    virtual Alignment GetAlignment() const = 0;
    virtual void SetAlignment(Alignment alignment) = 0;
    virtual double GetLeftIndent() const = 0;
    virtual void SetLeftIndent(double length) = 0;
    virtual double GetRightIndent() const = 0;
    virtual void SetRightIndent(double length) = 0;
    virtual double GetFirstIndent() const = 0; // of the first line; negative: it hangs out to the left
    virtual void SetFirstIndent(double length) = 0;
    virtual double GetTextWidth() const = 0; // between the margins and the object's own indents
    virtual double GetTextHeight() const = 0;
    virtual Unit GetMeasureUnit() const = 0;
};
