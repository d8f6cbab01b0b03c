#include "registers/partners/ImportFile.h"

#include "base/Error.h"
#include "base/files/SafeFile.h"
#include "base/text/Cp1251.h"

#include <gtest/gtest.h>

#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {

const QByteArray oemSection = "[\x8A\xAE\xAD\xE2\xE0\xA0\xA3\xA5\xAD\xE2\xEB]";

struct ImportFile : testing::Test {
    TImportFile read(const QByteArray &bytes) const
    {
        SafeFile::replace(path, bytes);
        return TImportFile::Open(path);
    }

    const QTemporaryDir folder;
    const QString path = folder.filePath(u"list.csm"_s);
};

} // namespace

TEST_F(ImportFile, ReadsBothCodePages)
{
    const QByteArray ansi =
        Cp1251::encode(u"Заметка\r\n[КОНТРАГЕНТЫ]\r\nЛес ; 123456789012345 ;12345678;more\r\n"_s).value();
    for (const QByteArray &bytes : {ansi, "note\n" + oemSection + "\n\x8B\xA5\xE1;123456789012;12345678\n\x1A"}) {
        const TImportFile file = read(bytes);
        ASSERT_EQ(file.customers.size(), 1u);
        EXPECT_EQ(file.customers[0].Alias, u"Лес");
        EXPECT_EQ(file.customers[0].INN, u"123456789012");
        EXPECT_EQ(file.customers[0].OKPO, u"12345678");
        EXPECT_TRUE(file.problems.isEmpty());
    }
}

TEST_F(ImportFile, NamesEachLineThatHoldsNobody)
{
    const TImportFile file = read(oemSection + "\r\nA\r\n\r\n;1\r\nB;2\r\n ;3\r\n");
    EXPECT_EQ(file.customers.size(), 2u);
    EXPECT_EQ(file.problems,
        QStringList(
            {u"Не задано название контрагента (строка 4)!"_s, u"Не задано название контрагента (строка 6)!"_s}));
}

TEST_F(ImportFile, RefusesOtherFiles)
{
    EXPECT_THROW(read("A;1;2\r\n"), Error);
    EXPECT_THROW(TImportFile::Open(folder.path()), Error);
    EXPECT_THROW(TImportFile::Open(folder.filePath(u"missing"_s)), Error);
}
