#include "widgets/GroupBox.h"

#include <gtest/gtest.h>

TEST(GroupBox, PutsItsCaptionOnAnySide)
{
    TdxfGroupBox box(QStringLiteral("Caption"));
    box.resize(300, 200);
    const int w = box.captionRect().width(), h = box.captionRect().height();
    const struct {
        TdxfGBAlignment alignment;
        QRect caption;
    } cases[] = {
        {alTopLeft, {8, 0, w, h}},
        {alTopRight, {292 - w, 0, w, h}},
        {alBottomCenter, {(300 - w) / 2, 200 - h, w, h}},
        {alLeftTop, {0, 8, h, w}},
        {alLeftBottom, {0, 192 - w, h, w}},
        {alRightCenter, {300 - h, (200 - w) / 2, h, w}},
    };
    for (const auto &c : cases) {
        box.setAlignment(c.alignment);
        EXPECT_EQ(box.captionRect(), c.caption) << c.alignment;
        EXPECT_FALSE(box.contentsRect().intersects(c.caption)) << c.alignment;
    }
    box.setShadow(3, spTop); // room for it
    EXPECT_EQ(box.captionRect().width(), h + 3);
}
