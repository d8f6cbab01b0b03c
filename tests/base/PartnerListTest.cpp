#include "base/libraries/PartnerList.h"
#include "base/Error.h"
#include "base/files/TagReader.h"
#include "base/files/TagWriter.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(PartnersList, FindsAPlaceByNameWhateverItsCase)
{
    TPartnersList list;
    for (const QString &name : {u"е"_s, u"а"_s, u"в"_s})
        list.Add({.Name = name});
    const struct {
        QString sought;
        int index;
        bool found;
    } cases[] = {{u"В"_s, 1, true}, {u"г"_s, 2, false}, {u"ж"_s, 3, false}, {u""_s, 0, false}};
    for (const auto &c : cases) {
        EXPECT_EQ(list.Find(c.sought).index, c.index) << c.sought.toStdString();
        EXPECT_EQ(list.Find(c.sought).found, c.found) << c.sought.toStdString();
    }
}

TEST(PartnersList, KeepsItsEntriesInPlaceWhileItIsSorted)
{
    TPartnersList list;
    list.Add({.ID = 1, .Name = u"а"_s});
    TPartnerRecord *first = list.FindByID(1);
    list.Add({.ID = 2, .Name = u"б"_s});
    first->Name = u"в"_s;
    list.Sort();
    EXPECT_EQ(list.FindByID(1), first);
    EXPECT_EQ(list.Items(1).ID, 1);
    const TPartnersList copy = list;
    first->Name = u"г"_s;
    EXPECT_EQ(copy.Items(1).Name, u"в");
}

TEST(PartnersList, StoresWhoIsNotRemoved)
{
    TPartnersList list;
    list.Add({.ID = 0, .Name = u"Прочие"_s, .Status = 0x3E});
    list.Add({.ID = 7,
        .Name = u"Альфа"_s,
        .INN = u"123456789012"_s,
        .OKPO = u"12345678"_s,
        .Status = 1 << TPartnerRecord::Added | 2,
        .UseCount = {1, 2, 3, 4, 5},
        .GeneralID = -3});
    list.Add({.ID = 8, .Name = u"Бета"_s, .Status = 1 << TPartnerRecord::Removed});
    TagWriter writer;
    list.SaveToStream(writer);
    const QByteArray bytes = writer.bytes();
    ASSERT_EQ(bytes.size(), 2 + 2 * 316);
    EXPECT_EQ(bytes.left(2), QByteArray("\2\2"));
    EXPECT_EQ(bytes.mid(2 + 282, 2), QByteArray("\2\0", 2)); // roles alone
    EXPECT_EQ(bytes.mid(2 + 288, 24), QByteArray(24, '\0'));

    TPartnersList again;
    TagReader reader(bytes);
    again.LoadFromStream(reader, 0);
    ASSERT_EQ(again.Count(), 2);
    EXPECT_EQ(again.Items(0).ID, 7);
    EXPECT_EQ(again.Items(0).INN, u"123456789012");
    EXPECT_EQ(again.Items(0).OKPO, u"12345678");
    EXPECT_EQ(again.Items(0).GeneralID, -3);
    EXPECT_EQ(again.Items(0).UseCountTotal(), 0);
}

TEST(PartnersList, ReadsTheRecordsOfEveryVersion)
{
    const struct {
        int version, size, statusAt, generalIdAt;
    } layouts[] = {
        {14, 310, 280, 306}, {15, 312, 282, 308}, {19, 312, 282, 308}, {20, 316, 282, 312}, {32, 316, 282, 312}};
    for (const auto &layout : layouts) {
        QByteArray record(layout.size, '\0');
        record[0] = 5;
        record[4] = 'A';
        record[layout.statusAt] = 6;
        record[layout.generalIdAt] = 7;
        const QByteArray bytes = "\2\1" + record;
        TagReader reader(bytes);
        TPartnersList list;
        list.LoadFromStream(reader, layout.version);
        EXPECT_EQ(reader.left(), 0) << layout.version;
        const TPartnerRecord &partner = list.Items(0);
        EXPECT_EQ(
            std::tie(partner.ID, partner.Name, partner.Status, partner.GeneralID), std::make_tuple(5, u"A"_s, 6, 7))
            << layout.version;

        const QByteArray half = bytes.left(100);
        TagReader cut(half);
        EXPECT_THROW(TPartnersList().LoadFromStream(cut, layout.version), EReadError);
    }
}

TEST(AllPartnerList, ReadsWhatItWrote)
{
    TAllPartnerList list;
    list.Add({.ID = 1000, .Alias = u"Бета"_s, .INN = u"770112345678"_s, .OKPO = u"12345678"_s});
    list.Add({.Alias = u"Альфа"_s});
    TagWriter writer;
    list.SaveToStream(writer);
    TagReader reader(writer.bytes());
    TAllPartnerList again;
    again.LoadFromStream(reader);
    EXPECT_EQ(reader.left(), 0);
    ASSERT_EQ(again.Count(), 2);
    EXPECT_EQ(again.Items(0).Alias, u"Альфа");
    EXPECT_EQ(again.FindByID(1000)->INN, u"770112345678");
}

TEST(PartnersList, KeepsAnOrderGivenByHandUntilItIsSortedAgain)
{
    TPartnersList list;
    const auto names = [&list] {
        QString all;
        for (int index = 0; index < list.Count(); ++index)
            all += list.Items(index).Name;
        return all;
    };
    for (const QString &name : {u"г"_s, u"б"_s, u"в"_s})
        list.Add({.Name = name});
    list.Move(0, 2);
    list.Add({.Name = u"а"_s});
    EXPECT_EQ(names(), u"вгба");
    list.Remove(list.Items(1));
    list.SetSorted(true);
    list.Add({.Name = u"Б"_s});
    EXPECT_EQ(names().toLower(), u"аббв");
}
