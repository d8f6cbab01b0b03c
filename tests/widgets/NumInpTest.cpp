#include "Modal.h"

#include "widgets/Dialog.h"
#include "widgets/NumInp.h"

#include <gtest/gtest.h>

#include <QPushButton>

using namespace Qt::StringLiterals;
using enum TNumInp::DataType;

namespace {

struct RateDialog : Dialog {
    RateDialog() : Dialog(u"Ставка"_s, nullptr)
    {
        rate->setMin(1);
        rate->setMax(100);
        add(rate);
        add(other);
    }
    TNumInp *rate = new TNumInp, *other = new TNumInp;
};

} // namespace

TEST(NumInp, TakesOnlyWhatBelongsToItsNumber)
{
    const struct { TNumInp::DataType type; QString typed, text; long double value; } cases[] = {
        {Extended, u"1 2x3.5"_s, u"123,5"_s, 123.5L}, {Extended, u"12-"_s, u"-12"_s, -12}, {Integer, u"1a2"_s, u"12"_s, 12}, {Extended, u"1e2"_s, u"12"_s, 12},
    };
    for (const auto &c : cases) {
        TNumInp field(c.type);
        QTest::keyClicks(&field, c.typed);
        EXPECT_EQ(field.text(), c.text);
        EXPECT_EQ(field.value(), c.value);
    }
}

TEST(NumInp, StaysWithinTheRangeOfItsType)
{
    TNumInp field(Byte);
    field.setMin(-5);
    field.setValue(300);
    EXPECT_EQ(field.value(), 0);
    field.setMin(10);
    field.setMax(5);
    EXPECT_EQ(field.value(), 10);

    TNumInp number;
    number.setValue(3e9L);
    EXPECT_EQ(number.valueAs(DWord), 0);
    EXPECT_EQ(number.valueAs(Double), 3e9L);
    number.setValue(0);
    EXPECT_EQ(number.text(), QString());
    number.setAllowEmpty(false);
    EXPECT_EQ(number.text(), u"0");
}

TEST(NumInp, GoesBackToAValueThatItRefuses)
{
    RateDialog dialog;
    inNextDialog([&](QDialog &) {
        dialog.activateWindow(); // else nothing tells the field that it lost the focus
        ASSERT_TRUE(QTest::qWaitForWindowActive(&dialog));
        type(u"200"_s);
        press(Qt::Key_Tab);
        QCoreApplication::processEvents();
        EXPECT_EQ(focused(), dialog.rate);
        EXPECT_EQ(dialog.rate->text(), u"200");
        type(u"20"_s); // over the marked text
        press(Qt::Key_Tab);
        QCoreApplication::processEvents();
        EXPECT_EQ(focused(), dialog.other);
        press(Qt::Key_Escape);
    });
    EXPECT_FALSE(dialog.run());
    EXPECT_EQ(dialog.rate->value(), 20);
}
