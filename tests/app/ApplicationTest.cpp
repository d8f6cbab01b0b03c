#include "app/Application.h"

#include <gtest/gtest.h>

#include <QPalette>

TEST(Application, ShowsQuietTextsInADarkThemeToo)
{
    QPalette dark;
    dark.setColor(QPalette::Text, Qt::white);
    dark.setColor(QPalette::PlaceholderText, Qt::black);
    Application::setPalette(dark);
    Application::showQuietTexts();
    EXPECT_GT(Application::palette().color(QPalette::PlaceholderText).lightness(), 128);
    EXPECT_EQ(Application::palette().color(QPalette::Text), Qt::white);
    Application::setPalette({});
}
