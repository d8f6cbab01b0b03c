#pragma once

#include <QWidget>

enum TdxfGBAlignment {
    alTopLeft,
    alTopCenter,
    alTopRight,
    alBottomLeft,
    alBottomCenter,
    alBottomRight,
    alLeftTop,
    alLeftCenter,
    alLeftBottom,
    alRightTop,
    alRightCenter,
    alRightBottom,
};
enum TdxfShadowPos { spTopLeft, spTop, spTopRight, spRight, spBottomRight, spBottom, spBottomLeft, spLeft };

// A frame around controls. Its caption sits on any side: at the left it runs upwards, at the right downwards.
class TdxfGroupBox : public QWidget {
public:
    explicit TdxfGroupBox(const QString &caption, TdxfGBAlignment alignment = alTopLeft);

    void setCaption(const QString &caption);
    void setAlignment(TdxfGBAlignment alignment);
    // Of the caption; 0: none.
    void setShadow(int size, TdxfShadowPos position = spBottomRight, const QColor &color = Qt::gray);

    QRect captionRect() const;

protected:
    void paintEvent(QPaintEvent *event) override;
    void changeEvent(QEvent *event) override;

private:
    enum Side { Top, Bottom, Left, Right };

    Side side() const { return Side(m_alignment / 3); }
    QSize captionSize() const; // as it is read
    QPoint shadowStep() const; // from the caption to its shadow
    void layOut();

    QString m_caption;
    TdxfGBAlignment m_alignment;
    int m_shadowSize = 0;
    TdxfShadowPos m_shadowPosition = spBottomRight;
    QColor m_shadowColor;
};
