#include "widgets/PickEdit.h"

#include <gtest/gtest.h>

#include <QLineEdit>

using namespace Qt::StringLiterals;

TEST(PickEdit, CanBeReadAfterTheThemeHasChanged)
{
    PickEdit field;
    field.show(u"ООО Ромашка"_s);
    field.setPalette(QPalette(Qt::black));
    const QPalette inks = field.findChild<QLineEdit *>()->palette();
    EXPECT_GT(inks.color(QPalette::Text).lightness() - inks.color(QPalette::Base).lightness(), 128);
}
