#include "widgets/HFNavigator.h"

#include <gtest/gtest.h>

#include <QLabel>
#include <QTest>
#include <QToolButton>

using namespace Qt::StringLiterals;

TEST(Navigator, ReportsWhatHappensToItsEnabledButtons)
{
    THFNavigator navigator;
    using Events = std::vector<std::pair<QString, GridStep>>;
    Events events;
    const auto noting = [&](const QString &what) {
        return [&events, what](GridStep step) { events.emplace_back(what, step); };
    };
    QObject::connect(&navigator, &THFNavigator::mouseDown, noting(u"down"_s));
    QObject::connect(&navigator, &THFNavigator::mouseUp, noting(u"up"_s));
    QObject::connect(&navigator, &THFNavigator::stepped, noting(u"step"_s));
    navigator.enable(false, true);
    navigator.show();

    const QList<QToolButton *> buttons = navigator.findChildren<QToolButton *>();
    QTest::mouseClick(buttons.at(0), Qt::LeftButton);
    QTest::mouseClick(buttons.at(3), Qt::LeftButton);
    navigator.ButtonPerform(GridStep::PreviousPeriod);
    navigator.ButtonPerform(GridStep::NextPeriod);
    EXPECT_EQ(events,
        (Events{{u"down"_s, GridStep::LastPeriod}, {u"up"_s, GridStep::LastPeriod}, {u"step"_s, GridStep::LastPeriod},
            {u"step"_s, GridStep::NextPeriod}}));
}

TEST(Navigator, KeepsTheCaptionOfAHiddenDatePanel)
{
    THFNavigator navigator;
    navigator.setCaption(u"31.12.2011"_s);
    const QLabel &panel = *navigator.findChild<QLabel *>(QString(), Qt::FindDirectChildrenOnly);
    EXPECT_TRUE(panel.isHidden());
    navigator.setShowDatePanel(true);
    EXPECT_FALSE(panel.isHidden());
    EXPECT_EQ(panel.text(), u"31.12.2011"_s);
}
