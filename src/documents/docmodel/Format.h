#pragma once

#include "documents/IRTFAlignment.h"

#include <QSharedDataPointer>

// The value if it is one of its enumeration, which ends with `last`.
template<class Enum> Enum knownOr(Enum otherwise, Enum value, Enum last) { return value <= last ? value : otherwise; }

struct FontFormat : QSharedData {
    QString name = QStringLiteral("Arial");
    quint32 color = 0;
    int size = 12;
    bool bold = false, italic = false, underline = false;
};

struct ParagraphFormat : QSharedData {
    IRTFAlignment::Alignment alignment = IRTFAlignment::Left;
    bool keepNext = false, keepLines = false;
    int leftIndent = 0, rightIndent = 0, firstIndent = 0, spaceBefore = 0, spaceAfter = 0;
};

struct FrameFormat : QSharedData {
    int width = 1701;
    int top = 10, left = 10, bottom = 10, right = 10; // widths of the border lines
};

// A copy-on-write format: most objects of a document share it with their neighbour.
template<class Format> class Shared : public QSharedDataPointer<Format> {
public:
    Shared() : QSharedDataPointer<Format>(new Format) { }

    template<class Value> void set(Value Format::*member, const std::type_identity_t<Value> &value)
    {
        if (this->constData()->*member != value)
            this->data()->*member = value;
    }
};
