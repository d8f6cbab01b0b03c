#include "model/statements/SomeData.h"
#include "base/Error.h"
#include "model/objects/ClassRegistry.h"

#include <gtest/gtest.h>

TEST(SomeData, AnEmptySlotHasWhatTheNearestBeforeHas)
{
    TSomeData data(5);
    data.set(1, QStringLiteral("Запасы"));
    data.set(3, QStringLiteral("Запасы и затраты"));
    const char16_t *expected[] = {u"", u"Запасы", u"Запасы", u"Запасы и затраты", u"Запасы и затраты", u""};
    for (int index = 0; index < 6; ++index)
        EXPECT_EQ(data.nearest<QString>(index), QString::fromUtf16(expected[index])) << index;
    EXPECT_EQ(data.GetItem(2), nullptr);
    EXPECT_FALSE(data.SetItem(5, makeOwned<TStreamableInteger>(1)));
}

TEST(SomeData, KeepsItsObjectsByIndexAndClass)
{
    registerHolders();
    TSomeData data(3);
    data.set(1, 7);
    data.set(2, EcoSet{0, 4, 13});
    TagWriter writer;
    data.SaveToStream(writer);
    EXPECT_EQ(writer.bytes(),
        QByteArray("\x02\x03\x01"
                   "\x02\x01\x06\x12TStreamableInteger\x02\x07"
                   "\x02\x02\x06\x10TStreamableFlags\x06\x03MEf\x00",
            53));

    TSomeData read;
    TagReader reader(writer.bytes());
    read.LoadFromStream(reader);
    EXPECT_EQ(read.nearest<int>(1), 7);
    EXPECT_EQ(read.nearest<EcoSet>(2), (EcoSet{0, 4, 13}));

    QByteArray outside = writer.bytes();
    outside[4] = 3; // the index of the first object
    TagReader damaged(outside);
    EXPECT_THROW(read.LoadFromStream(damaged), EReadError);
}

TEST(SomeData, TellsOnlyOfAnotherValue)
{
    TStreamableString text(QStringLiteral("Баланс"));
    int told = 0;
    text.OnChange = [&](TStreamable &) { ++told; };
    text.SetContents(QStringLiteral("Баланс"));
    text.SetContents(QStringLiteral("Отчет"));
    EXPECT_EQ(told, 1);
}
