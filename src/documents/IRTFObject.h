#pragma once

#include <QExplicitlySharedDataPointer>
#include <QString>

// A counted reference to an object of a document; it may be the last one.
template<class T> using Ref = QExplicitlySharedDataPointer<T>;

// Base of all document objects: reference-counted, with a font that new neighbours inherit. A writer library creates
// the document and the program fills it; these interfaces are all they share.
class IRTFObject : public QSharedData {
public:
    virtual ~IRTFObject() = default;

    enum class ObjectKind : quint8 { Export = 1, Section, Paragraph, Text = 5, Table, Row, Cell, Picture };
    ObjectKind GetKind() const { return objectKind(); } // a table hides this by a kind of its own
    QString GetName() const { return {}; } // no writer names its objects
    int GetRefCount() const { return ref.loadRelaxed(); }
    virtual int GetCount() const { return 0; } // of its children

    virtual QString GetFontName() const = 0;
    virtual void SetFontName(const QString &name) = 0;
    virtual int GetFontSize() const = 0; // points
    virtual void SetFontSize(int points) = 0;
    virtual quint32 GetColor() const = 0; // 0x00BBGGRR; 0: automatic
    virtual void SetColor(quint32 color) = 0;
    virtual bool GetBold() const = 0;
    virtual void SetBold(bool on) = 0;
    virtual bool GetItalic() const = 0;
    virtual void SetItalic(bool on) = 0;
    virtual bool GetUnderline() const = 0;
    virtual void SetUnderline(bool on) = 0;

protected:
    IRTFObject() = default;
    Q_DISABLE_COPY_MOVE(IRTFObject)

    virtual ObjectKind objectKind() const = 0;
};
