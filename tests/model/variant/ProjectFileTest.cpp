#include "OldHead.h"
#include "tests/model/OpenVariants.h"

#include "base/files/SafeFile.h"

namespace {

using ProjectFile = OpenVariants;

Owned<TProject> readAlone(const OldHead &head)
{
    TagWriter noFamilies;
    noFamilies.WriteInteger(0);
    TagReader reader(head.bytes() + noFamilies.bytes());
    auto project = makeOwned<TProject>();
    project->LoadFromStream(reader);
    EXPECT_EQ(reader.left(), 0) << "version " << head.version;
    return project;
}

} // namespace

TEST_F(ProjectFile, ReadsTheHeadOfEveryVersion)
{
    for (int version = 1; version <= 32; ++version) {
        SCOPED_TRACE(version);
        const auto project = readAlone({.version = version, .currency = version < 24 ? 2 : 810});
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
    EXPECT_FALSE(readAlone({.version = 16, .toTime = QDate(2003, 12, 31)})->has('b'));
    EXPECT_EQ(readAlone({.version = 20, .isFact = true})->planKind, 0);
    EXPECT_EQ(readAlone({.version = 24, .currency = 846})->currency, 826);
    EXPECT_EQ(readAlone({.version = 24, .currency = 2})->currency, 2);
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
