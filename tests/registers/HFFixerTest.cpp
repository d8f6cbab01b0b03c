#include "registers/enterprises/HFFixer.h"

#include <gtest/gtest.h>

#include <QWidget>

TEST(HFFixer, UndoesTheScreensScalingOnceWhileTextStaysReadable)
{
    for (const auto &[pixelsPerInch, width] : {std::pair(96, 600), std::pair(120, 480), std::pair(192, 600)}) {
        QWidget window;
        window.resize(600, 300);
        const double points = window.font().pointSizeF();
        THFFixer fixer;
        fixer.fix(window, pixelsPerInch);
        fixer.fix(window, pixelsPerInch);
        EXPECT_EQ(window.width(), width);
        EXPECT_NEAR(window.font().pointSizeF(), points * width / 600, 0.01);
    }
}

TEST(HFFixer, LeavesAWindowAloneWhoseScalingIsSwitchedOff)
{
    QWidget window;
    window.resize(600, 300);
    THFFixer fixer;
    fixer.Scaled = false;
    fixer.fix(window, 120);
    EXPECT_EQ(window.width(), 600);
}
