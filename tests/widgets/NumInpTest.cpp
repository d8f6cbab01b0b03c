#include "Modal.h"

#include "widgets/Dialog.h"
#include "widgets/NumInp.h"

#include <gtest/gtest.h>

#include <QClipboard>
#include <QPushButton>

using namespace Qt::StringLiterals;
using enum TNumInp::DataType;

namespace {

struct RateDialog : Dialog {
    RateDialog() : Dialog(u"Ставка"_s, nullptr)
    {
        rate->setMin(Fixed::whole(1));
        rate->setMax(Fixed::whole(100));
        add(rate);
        add(other);
    }
    TNumInp *rate = new TNumInp, *other = new TNumInp;
};

} // namespace

TEST(NumInp, TakesOnlyWhatBelongsToItsNumber)
{
    const struct {
        TNumInp::DataType type;
        QString typed, text;
        std::int64_t raw;
    } cases[] = {
        {Extended, u"12x3,5"_s, u"123,5"_s, 1235000},
        {Extended, u"12.75%"_s, u"12.75"_s, 127500},
        {Extended, u"1.5."_s, u"1.5"_s, 15000},
        {Extended, u"(1 200)"_s, u"-1 200"_s, -12000000},
        {Extended, u"12-"_s, u"-12"_s, -120000},
        {Extended, u"1,2,3"_s, u"1,23"_s, 12300},
        {Integer, u"1a2,7"_s, u"12,"_s, 120000},
        {Extended, u"0,0001"_s, u"0,0001"_s, 1},
    };
    for (const auto &c : cases) {
        TNumInp field(c.type);
        QTest::keyClicks(&field, c.typed);
        EXPECT_EQ(field.text(), c.text);
        EXPECT_EQ(field.value(), Fixed::fromRaw(c.raw));
    }
    EXPECT_EQ(NormalizeNumberText(u"(1 234,50)"), u"-1234,50");
    EXPECT_EQ(NormalizeNumberText(u"1,2,3"), u"1,2");
}

TEST(NumInp, TakesACopiedCellButNotTwo)
{
    const struct {
        TNumInp::DataType type;
        QString before, copied, text;
        std::optional<int> value; // nothing: it is refused
    } cases[] = {
        {Extended, {}, u"25,0\r\n"_s, u"25,0"_s, 25},
        {Integer, {}, u"15\r\n"_s, u"15"_s, 15},
        {Extended, {}, u"15\n"_s, u"15"_s, 15},
        {Extended, {}, u"(1 200)\t\r\n"_s, u"-1 200"_s, -1200}, // two cells that were joined
        {Extended, u"1"_s, u"5\r\n"_s, u"157"_s, 157},
        {Extended, {}, u"1\r\n2\r\n"_s, u"1\r\n2"_s, {}},
        {Extended, {}, u"1\t2\r\n"_s, u"1\t2"_s, {}},
    };
    for (const auto &c : cases) {
        TNumInp field(c.type);
        field.setText(c.before.isEmpty() ? QString() : c.before + u'7');
        field.setCursorPosition(int(c.before.size()));
        QApplication::clipboard()->setText(c.copied);
        field.paste();
        EXPECT_EQ(field.text(), c.text);
        EXPECT_EQ(field.value(), Fixed::whole(c.value.value_or(0)));
        if (c.value)
            continue;
        inNextDialog([](QDialog &message) { message.accept(); });
        EXPECT_FALSE(field.validate());
    }
}

TEST(NumInp, KeepsEveryDigitInAnyMoneyUnit)
{
    TNumInp field;
    field.setValue(Fixed::whole(25'000));
    field.setScale(1e6);
    EXPECT_EQ(field.value(), Fixed::whole(25'000));
    EXPECT_EQ(field.text(), u"0,025");
    field.clear();
    QTest::keyClicks(&field, u"1,23456789"_s);
    EXPECT_EQ(field.value(), Fixed::fromRaw(12'345'678'900));
}

TEST(NumInp, StaysWithinItsRange)
{
    TNumInp field(Byte);
    field.setMin(Fixed::whole(-5));
    field.setValue(Fixed::whole(300));
    EXPECT_EQ(field.value(), Fixed());
    field.setMin(Fixed::whole(10));
    field.setMax(Fixed::whole(5));
    EXPECT_EQ(field.value(), Fixed::whole(10));
}

TEST(NumInp, CanDoWithoutAMinus)
{
    TNumInp field;
    field.setValue(Fixed::whole(-7));
    field.setAllowNegative(false);
    EXPECT_EQ(field.value(), Fixed::whole(7));
    field.clear();
    QTest::keyClicks(&field, u"-12"_s);
    EXPECT_EQ(field.value(), Fixed::whole(12));
}

TEST(NumInp, ShowsItsNumberAsTheGridDoes)
{
    TNumInp field;
    field.setValue(Fixed::fromRaw(12345000));
    EXPECT_EQ(field.text(), u"1\u00a0234,5");
    field.setDecimals(2);
    EXPECT_EQ(field.text(), u"1\u00a0234,50");
    field.setValue({});
    EXPECT_EQ(field.text(), QString());
    field.setAllowEmpty(false);
    EXPECT_EQ(field.text(), u"0");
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
    EXPECT_EQ(dialog.rate->value(), Fixed::whole(20));
}

TEST(NumInp, TakesTheFocusBackAfterItsWarning)
{
    QWidget mainWindow;
    mainWindow.show();
    RateDialog dialog; // not modal
    dialog.show();
    dialog.rate->setFocus();
    QTest::keyClicks(dialog.rate, u"200"_s);
    inNextDialog([&](QDialog &box) {
        box.accept();
        mainWindow.activateWindow(); // as the window manager may do
    });
    EXPECT_FALSE(dialog.rate->validate());
    EXPECT_TRUE(QTest::qWaitForWindowActive(&dialog));
    EXPECT_EQ(QApplication::focusWidget(), dialog.rate);
}

TEST(NumInp, KnowsExponentsAndMoney)
{
    TNumInp field;
    field.setFormat(TNumInp::Format::Exponent);
    QTest::keyClicks(&field, u"1,5xe3"_s);
    EXPECT_EQ(field.value(), Fixed::whole(1500));
    field.setValue(field.value());
    EXPECT_EQ(field.text(), u"1,50E+03");
    field.setFormat(TNumInp::Format::Currency);
    EXPECT_EQ(field.text(), u"1\u00a0500,00 руб.");
    EXPECT_DOUBLE_EQ(TextToFloat(field.text()), 1500);
    EXPECT_DOUBLE_EQ(TextToFloat(u"1e-5"), 0.00001);
}

TEST(NumInp, TakesAnyNumberWhileItDoesNotValidate)
{
    TNumInp field;
    field.setMin(Fixed::whole(1));
    field.setMax(Fixed::whole(100));
    field.setValidate(false);
    field.selectAll();
    QTest::keyClicks(&field, u"299,6"_s);
    EXPECT_EQ(field.as<int>(), 300);
    EXPECT_EQ(field.as<std::uint8_t>(), 0);
    field.setValidate(true);
    EXPECT_EQ(field.value(), Fixed::whole(1));
}

TEST(NumInp, ShowsAndTakesNoMoreThanItsDigits)
{
    TNumInp field(TNumInp::DataType::Double);
    field.setValue(Fixed::fromRaw(-12'345'650));
    field.setDigits(6);
    EXPECT_EQ(field.text(), u"\u22121\u00a0234,57");
    EXPECT_EQ(field.as<double>(), -1234.565) << "the value keeps them all";
    field.setDigits(4);
    field.selectAll();
    QTest::keyClicks(&field, u"12,345"_s);
    EXPECT_EQ(field.as<float>(), 12.3f);
}
