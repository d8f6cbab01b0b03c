#include "tests/model/OpenVariants.h"

#include "base/files/SafeFile.h"
#include "base/periods/DayNumber.h"
#include "model/objects/LoadScope.h"

#include <cstring>

namespace {

using ProjectFile = OpenVariants;

// The head of a variant as each version of the program wrote it.
struct OldFile {
    int version = 32;
    bool isFact = false;
    int planKind = 2; // as stored
    int currency = 810;
    QDate toTime = QDate(2005, 1, 1);
    int entType = 1;

    bool since(int v) const { return version >= v; }

    QByteArray bytes() const
    {
        TagWriter w;
        if (since(2)) {
            for (char letter : {'T', 'E', 'S', 'K'})
                w.writeRaw(letter);
            w.writeRaw(std::int32_t(version));
        }
        if (since(19))
            w.WriteInteger(7);
        if (since(10))
            w.writeRaw(DayNumber::fromDate(QDate(2010, 1, 1)));
        w.WriteInteger(0), w.WriteBoolean(true), w.WriteBoolean(true);
        w.WriteInteger(entType), w.WriteInteger(5), w.WriteInteger(42);
        w.WriteString(u"Завод"), w.WriteString(u"План"), w.WriteBoolean(isFact);
        w.WriteInteger(2), w.WriteFloat(DayNumber::fromDate(QDate(2004, 4, 1))),
            w.WriteFloat(DayNumber::fromDate(toTime));
        if (!since(15))
            w.WriteBoolean(true);
        if (since(28))
            w.WriteInteger(entType);
        if (since(15))
            w.WriteInteger(planKind);
        if (since(15) && !since(26) && planKind != 0)
            w.WriteInteger(99);
        w.WriteFloat(1000), w.WriteInteger(17), w.WriteInteger(3), w.WriteInteger(currency);
        if (!since(15))
            w.WriteInteger(99), w.WriteBoolean(true);
        w.WriteInteger(1);
        if (!since(12))
            w.WriteInteger(99);
        w.WriteString(u"Тысячи"), w.WriteString(u"7701"), w.WriteString(u"0123");
        w.WriteString(since(25) ? u"7701001" : u"61110"); // KPP in place of a code that went
        if (!since(25))
            w.WriteInteger(99);
        if (since(27))
            w.WriteString(u"1027"), w.WriteFloat(DayNumber::fromDate(QDate(2001, 1, 1)));
        if (since(10))
            w.WriteString(u"Z");
        if (since(11))
            w.WriteInteger(16), w.WriteInteger(65);
        if (since(17))
            w.WriteString(u"Частная"), w.WriteString(u"ООО");
        if (since(15))
            w.WriteInteger(8), w.WriteString(u"15.11");
        if (since(21)) {
            QByteArray record(since(25) ? 1416 : 1336, '\0');
            const std::int32_t head[] = {1, std::int32_t(record.size())};
            std::memcpy(record.data(), head, sizeof head);
            std::memcpy(record.data() + 1304, "45", 2);
            w.writeRaw(record.constData(), std::size_t(record.size()));
        }
        w.WriteInteger(since(9) ? 2 : 77);
        if (since(10))
            w.WriteFloat(DayNumber::fromDate(QDate(2003, 1, 1)));
        if (since(18))
            w.WriteString(u"Заметки");
        if (since(15))
            w.WriteInteger(0);
        w.WriteInteger(0); // no families
        return w.bytes();
    }

    Owned<TProject> read() const
    {
        const QByteArray file = bytes();
        const LoadScope scope;
        TagReader reader(file);
        auto project = makeOwned<TProject>();
        project->LoadFromStream(reader);
        EXPECT_EQ(reader.left(), 0) << "version " << version;
        return project;
    }
};

} // namespace

TEST_F(ProjectFile, ReadsTheHeadOfEveryVersion)
{
    for (int version = 1; version <= 32; ++version) {
        SCOPED_TRACE(version);
        const OldFile file{.version = version, .currency = version < 24 ? 2 : 810};
        const auto project = file.read();
        EXPECT_EQ(project->varNum, 42);
        EXPECT_EQ(project->currency, 810);
        EXPECT_EQ(project->rateKind, -1);
        EXPECT_EQ(project->okpo, QStringLiteral("0123"));
        EXPECT_EQ(project->inTotal, version < 4 ? 2 : 1);
        EXPECT_EQ(project->planKind, version < 15 ? 1 : version < 26 ? 3 : 2);
        EXPECT_EQ(project->has('Z'), version >= 10);
        EXPECT_EQ(project->has('D'), version < 14);
        EXPECT_EQ(project->has('b'), version < 17); // the last date is of 2005
        EXPECT_EQ(project->has('m'), version < 10);
        EXPECT_EQ(project->GetCostSharing(), version < 9 ? 4 : 2);
        EXPECT_EQ(project->importDate, version < 10 ? QDate(2004, 4, 1) : QDate(2003, 1, 1));
        EXPECT_EQ(project->okopf, version < 11 ? 0 : 65);
        EXPECT_EQ(project->kpp, version < 25 ? QString() : QStringLiteral("7701001"));
        EXPECT_EQ(project->extraCode, version < 25 ? QStringLiteral("61110") : QString());
        EXPECT_EQ(project->orgRecord().okato, version < 21 ? QString() : QStringLiteral("45"));
        EXPECT_EQ(project->notes, version < 18 ? QStringLiteral(" ") : QStringLiteral("Заметки"));
        EXPECT_EQ(project->periods().lastIndex(), 4);
    }
}

TEST_F(ProjectFile, KnowsTheExceptionsOfOldVersions)
{
    EXPECT_FALSE((OldFile{.version = 16, .toTime = QDate(2003, 12, 31)}.read()->has('b')));
    EXPECT_EQ((OldFile{.version = 20, .isFact = true}.read()->planKind), 0);
    EXPECT_EQ((OldFile{.version = 24, .currency = 846}.read()->currency), 826);
    EXPECT_EQ((OldFile{.version = 24, .currency = 2}.read()->currency), 2);
}

TEST_F(ProjectFile, StartsAsOtherProgramsExpectIt)
{
    TProject &project = create("А");
    ASSERT_TRUE(manager->SaveProject(project));
    project.SaveToFile(path("А.pln"));
    const QByteArray inFolder = SafeFile::read(path("Variants/000001.var")), free = SafeFile::read(path("А.pln"));
    EXPECT_EQ(inFolder.left(10), QByteArray::fromHex("5445534b200000000207"));
    EXPECT_EQ(free, inFolder + '\0'); // nothing is attached
}

TEST_F(ProjectFile, CarriesTheDocument)
{
    TProject &project = create("А");
    SafeFile::replace(path("Записка 漢.txt"), "Важно");
    project.attachedFileName = path("Записка 漢.txt");
    ASSERT_TRUE(manager->SaveProjectToFile(project, path("А.pln")));

    shell.answers = {Answer::Ok};
    const auto link = [](TProject &, ProjectCreateStruct &record) {
        record.EntNum = 1;
        return true;
    };
    const TProject *loaded = manager->LoadProjectFromFile(path("А.pln"), link);
    ASSERT_TRUE(loaded);
    EXPECT_EQ(loaded->attachedFileName, path("Variants/Documents/Записка _.txt"));
    EXPECT_EQ(SafeFile::read(loaded->attachedFileName), QByteArray("Важно"));

    shell.answers = {Answer::Ok};
    shell.paths = {path("Variants/Documents/Другая.txt")}; // the name is taken now
    EXPECT_EQ(
        manager->LoadProjectFromFile(path("А.pln"), link)->attachedFileName, path("Variants/Documents/Другая.txt"));
}

TEST(Attachment, NeverLeadsOutOfItsFolder)
{
    const struct {
        QString stored;
        int size;
        const char *name;
    } cases[] = {
        {QStringLiteral("note.txt"), 3, "note.txt"},
        {QStringLiteral("../../etc/passwd"), 3, "passwd"},
        {QStringLiteral("C:\\Windows\\x.ini"), 3, "x.ini"},
        {QStringLiteral("a/.."), 3, nullptr},
        {QStringLiteral("a/"), 3, nullptr},
        {QStringLiteral("note.txt"), 4, nullptr}, // more than there is
        {QStringLiteral("note.txt"), -1, nullptr},
    };
    for (const auto &c : cases) {
        TagWriter writer;
        writer.WriteString(c.stored);
        writer.WriteInteger(c.size);
        writer.writeRaw("abc", 3);
        TagReader reader(writer.bytes());
        if (c.name)
            EXPECT_EQ(Attachment::read(reader)->name, QString::fromUtf8(c.name));
        else
            EXPECT_THROW(Attachment::read(reader), EReadError) << qPrintable(c.stored) << c.size;
    }
}

TEST(VariantHead, IsRefusedWithPeriodsThatNoVariantHas)
{
    const QTemporaryDir folder;
    const QString file = folder.filePath(QStringLiteral("000001.var"));
    makeOwned<TProject>()->SaveToFile(file);
    EXPECT_THROW(TProject::readHead(file), Error);
}
