#include "tests/model/Damage.h"
#include "tests/model/FullDisk.h"
#include "tests/model/OpenVariants.h"

#include "base/files/SafeFile.h"
#include "base/periods/DayNumber.h"
#include "base/settings/IniFile.h"
#include "base/settings/SettingsFolder.h"
#include "base/text/Cp1251.h"
#include "model/queries/Queries.h"
#include "model/rows/ItemSums.h"

#include <cstring>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {

using Manager = OpenVariants;

constexpr char Question[] = "Вариант \"%1\" содержит несохраненные данные. Сохранить?";
// Of the same group, as root may read everything.
class AnotherUser {
public:
    explicit AnotherUser(const QStringList &readable)
    {
        constexpr uid_t Nobody = 65534;
        for (const QString &path : readable)
            QFile::setPermissions(path, QFile::permissions(path) | QFile::ReadGroup | QFile::ExeGroup);
        if (m_self == 0 && seteuid(Nobody) != 0)
            ADD_FAILURE() << "can't become another user";
    }
    ~AnotherUser()
    {
        if (seteuid(m_self) != 0)
            std::abort();
    }

private:
    const uid_t m_self = geteuid();
};

QString question(const char *name) { return QString::fromUtf8(Question).arg(QString::fromUtf8(name)); }

} // namespace

TEST_F(Manager, KeepsAVariantFromOneDayToTheNext)
{
    TProject &project = create(": План А", 4);
    ASSERT_TRUE(manager->SaveProject(project));
    EXPECT_TRUE(QFile::exists(path("Variants/000001.var")));
    EXPECT_FALSE(project.GetDataChanged());

    start();
    TProject *opened = manager->OpenVariant(1);
    ASSERT_TRUE(opened);
    EXPECT_EQ(rate(*opened).GetData(4, 0), Fixed::whole(4));
    EXPECT_EQ(manager->OpenVariant(1), opened); // not a second time
    EXPECT_EQ(manager->Count(), 1);
    EXPECT_TRUE(shell.texts.isEmpty());
}

TEST_F(Manager, ClosesOnlyWhatIsSavedOrGivenUp)
{
    const struct {
        Answer answer;
        bool diskFull, accepts, closed, stands;
    } cases[] = {
        {Answer::Yes, false, true, true, true},
        {Answer::Yes, true, true, false, false}, // "yes", but it couldn't be saved
        {Answer::No, false, true, true, false}, {Answer::Cancel, false, true, false, false},
        {Answer::Yes, false, false, false, false}, // a value that is being typed is refused
    };
    for (const auto &c : cases) {
        start();
        for (const char *file : {"Variants/000001.var", "Variants/LastNumber.txt"})
            QFile::remove(path(file));
        TProject &project = create("А", 1);
        FakeView::all.back()->accepts = c.accepts;
        shell.answers.clear();
        if (c.accepts)
            shell.answers = {c.answer};
        const std::optional<FullDisk> disk = c.diskFull ? std::optional<FullDisk>(std::in_place, 100) : std::nullopt;
        EXPECT_EQ(manager->CloseProject(project), c.closed);
        EXPECT_EQ(manager->Count(), c.closed ? 0 : 1);
        EXPECT_EQ(QFile::exists(path("Variants/000001.var")), c.stands);
        if (!c.closed) {
            EXPECT_TRUE(project.GetDataChanged());
            EXPECT_FALSE(project.varNum);
        }
    }
}

TEST_F(Manager, AStoppedExitForgetsNothing)
{
    TProject &first = create("А", 1);
    create("Б", 1);
    shell.answers = {Answer::No, Answer::Cancel};
    EXPECT_FALSE(manager->CloseQuery());
    EXPECT_EQ(shell.texts, QStringList({question(": А"), question(": Б")}));
    EXPECT_TRUE(first.GetDataChanged());
}

TEST_F(Manager, ActivatingAWindowMakesItsVariantCurrent)
{
    TProject &first = create("А"), &second = create("Б");
    EXPECT_EQ(manager->GetCurrentProject(), &second);
    int changes = 0;
    manager->OnManagerChanged = [&] { ++changes; };
    manager->ViewManagerOf(first)->views()[0]->BringToFront();
    EXPECT_EQ(manager->GetCurrentProject(), &first);
    EXPECT_EQ(manager->CurrentTitle(), QStringLiteral(": А"));
    EXPECT_GT(changes, 0);
    manager->ActivateProject(second);
    EXPECT_EQ(manager->GetCurrentProject(), &second);
}

TEST_F(Manager, AFileThatCantBeReadHarmsNothing)
{
    TProject &open = create("А", 2);
    ASSERT_TRUE(manager->SaveProject(open));
    const QByteArray whole = SafeFile::read(path("Variants/000001.var"));
    QByteArray newer = whole, foreign = whole;
    newer[4] = 33;
    foreign[9] = 6;
    const struct {
        QByteArray bytes;
        QString message;
    } cases[] = {
        {newer, QStringLiteral("Данная версия программы устарела. Считывание информации невозможно.")},
        {foreign, QStringLiteral("В \"Tarvik\" считывание файлов, созданных в основной программе, невозможно.")},
        {whole.left(whole.size() / 2), QStringLiteral("Файл поврежден: %1").arg(path("Variants/000002.var"))},
        {{}, QStringLiteral("Файл поврежден: %1").arg(path("Variants/000002.var"))},
    };
    for (const auto &c : cases) {
        SafeFile::replace(path("Variants/000002.var"), c.bytes);
        shell.texts.clear();
        EXPECT_EQ(manager->OpenVariant(2), nullptr);
        EXPECT_EQ(shell.texts, QStringList(c.message));
        EXPECT_EQ(manager->GetCurrentProject(), &open);
        EXPECT_EQ(manager->Variants().list().size(), 2u);
    }
    EXPECT_EQ(shell.waiting, 0);
}

TEST_F(Manager, OpensAVariantFromLaterThanTodayAndSaysSo)
{
    ASSERT_TRUE(manager->SaveProject(create("А", 2)));
    ASSERT_TRUE(manager->CloseCurrentProject());
    const QString file = path("Variants/000001.var");
    for (const int days : {1, 2}) {
        QByteArray bytes = SafeFile::read(file);
        const QDate day = QDate::currentDate().addDays(days);
        const double number = DayNumber::fromDate(day);
        std::memcpy(bytes.data() + 10, &number, sizeof number);
        SafeFile::replace(file, bytes);
        EXPECT_TRUE(manager->Variants().list().front().head);
        shell.texts.clear();
        ASSERT_TRUE(manager->OpenVariant(1));
        EXPECT_EQ(shell.texts.join(u' ').contains(day.toString(QStringLiteral("dd.MM.yyyy"))), days == 2);
        ASSERT_TRUE(manager->CloseCurrentProject());
    }
}

TEST_F(Manager, ListsWhyAFileCantBeRead)
{
    ASSERT_TRUE(manager->SaveProject(create("А", 2)));
    SafeFile::replace(path("Variants/000002.var"), "TESK");
    SafeFile::replace(path("Variants/000003.var"), "TESK");
    ASSERT_TRUE(QFile::setPermissions(path("Variants/000003.var"), {}));
    QStringList reasons;
    {
        const AnotherUser user(
            {folder.path(), path("Variants"), path("Variants/000001.var"), path("Variants/000002.var")});
        for (const VariantFolder::Entry &entry : manager->Variants().list())
            reasons += entry.whyNot;
    }
    EXPECT_EQ(
        reasons, QStringList({{}, QStringLiteral("Файл поврежден"), QStringLiteral("Не удалось прочитать файл")}));
}

TEST_F(Manager, GivesNoNumberTwiceInAFolderThatAnotherProgramUsesToo)
{
    TProjectManager other(shell, path("Variants"), QString());
    const auto save = [this](const char *name) {
        TProject &project = create(name, 1);
        EXPECT_TRUE(manager->SaveProject(project));
        return *project.varNum;
    };
    ASSERT_EQ(save("А"), 1);
    ASSERT_EQ(save("Б"), 2);
    ASSERT_TRUE(other.DeleteVariant(2)); // which is still open here
    EXPECT_EQ(other.Variants().nextNumber(), 3);
    EXPECT_EQ(save("В"), 4);
}

TEST_F(Manager, ADamagedFileOpensOrIsRefusedInRussian)
{
    TProject &open = create("А", 4);
    ASSERT_TRUE(manager->SaveProject(open));
    const QByteArray whole = SafeFile::read(path("Variants/000001.var"));
    int refused = 0;
    for (std::uint32_t seed = 0; seed < 1000; ++seed) {
        std::mt19937 random(seed);
        QFile file(path("Variants/000002.var"));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(damaged(whole, random));
        file.close();
        shell.texts.clear();
        if (TProject *project = manager->OpenVariant(2)) {
            ASSERT_TRUE(manager->CloseProject(*project));
            continue;
        }
        ++refused;
        ASSERT_EQ(shell.texts.size(), 1);
        ASSERT_TRUE(shell.texts[0].front() >= u'А' && shell.texts[0].front() <= u'я') << qPrintable(shell.texts[0]);
    }
    EXPECT_GT(refused, 100);
    EXPECT_EQ(manager->GetCurrentProject(), &open);
    EXPECT_EQ(SafeFile::read(path("Variants/000001.var")), whole);
}

TEST_F(Manager, SavesNowhereWithAWordToTheUser)
{
    TProject &project = create("А", 1);
    const QString nowhere = QStringLiteral("/proc/План.pln");
    EXPECT_FALSE(manager->SaveProjectToFile(project, nowhere));
    EXPECT_EQ(shell.texts, QStringList(QStringLiteral("Ошибка при записи в файл %1").arg(nowhere)));
    manager->Variants() = VariantFolder(QStringLiteral("/proc"));
    EXPECT_FALSE(manager->SaveProject(project));
    EXPECT_TRUE(shell.texts.last().startsWith(QStringLiteral("Ошибка при записи в файл /proc/000001.var\n")));
    EXPECT_TRUE(project.GetDataChanged());
    EXPECT_FALSE(project.varNum);
}

TEST_F(Manager, AFolderThatIsAwayIsNoEmptyOne)
{
    const VariantFolder away(path("другой диск"));
    EXPECT_THROW(away.list(), Error);
    EXPECT_FALSE(away.enterprises()); // else all would count as deleted, and their variants with them
    EXPECT_TRUE(away.hasEnterprise(1));
}

TEST_F(Manager, AVariantFromAFileBecomesANewOneOfTheEnterpriseChosen)
{
    TProject &project = create("А", 3);
    ASSERT_TRUE(manager->SaveProject(project));
    ASSERT_TRUE(manager->SaveProjectToFile(project, path("План.pln")));

    EXPECT_EQ(manager->LoadProjectFromFile(path("План.pln"), [](TProject &, ProjectCreateStruct &) { return false; }),
        nullptr);
    EXPECT_EQ(manager->Count(), 1);

    const TProject *loaded =
        manager->LoadProjectFromFile(path("План.pln"), [](TProject &, ProjectCreateStruct &record) {
            EXPECT_FALSE(record.VarNum);
            record.EntNum = 7;
            record.EntName = QStringLiteral("Завод");
            return true;
        });
    ASSERT_TRUE(loaded);
    EXPECT_EQ(loaded->GetFullPrjName(), QStringLiteral("Завод: А"));
    EXPECT_EQ(manager->GetEntNum(), 7);
    shell.answers = {Answer::Cancel}; // it isn't among the variants yet
    EXPECT_FALSE(manager->CloseQuery());
    EXPECT_TRUE(manager->SaveProject(*manager->GetCurrentProject()));
    EXPECT_EQ(loaded->varNum, 2);
}

TEST_F(Manager, OtherCharacteristicsKeepDataAndWindows)
{
    TProject &before = create("А", 4);
    before.entNum = 5;
    enterprises = [](TOrgInfoRec &record) {
        record.ExtInfo->boss = QStringLiteral("Иванов");
        return true;
    };
    ASSERT_TRUE(manager->SaveProject(before));
    enterprises = {}; // the register has lost it since
    manager->ShowView(77);
    ProjectCreateStruct record;
    before.AskParam(record);
    record.FromTime = QDate(2008, 7, 1);
    record.ToTime = QDate(2010, 1, 1);
    const std::size_t windows = FakeView::all.size();

    TProject *after = manager->ChangeVariantParams(before, record);
    ASSERT_TRUE(after);
    EXPECT_EQ(manager->Count(), 1);
    EXPECT_EQ(FakeView::all.size(), windows);
    EXPECT_EQ(FakeView::all[0]->ViewLink(), manager->CurrentViewManager());
    EXPECT_EQ(after->periods().lastIndex(), 7);
    EXPECT_EQ(rate(*after).GetData(1, 0), Fixed::whole(2)); // by date, not by number
    EXPECT_EQ(after->orgRecord().boss, QStringLiteral("Иванов"));
    EXPECT_TRUE(after->GetDataChanged());

    shell.answers = {Answer::Cancel, Answer::Yes};
    EXPECT_FALSE(manager->SaveProject(*after));
    EXPECT_TRUE(manager->SaveProject(*after)); // as a new one
    EXPECT_EQ(after->varNum, 2);
    EXPECT_EQ(manager->Variants().list().size(), 2u);
}

TEST_F(Manager, OtherCharacteristicsKeepTheDisplaySettings)
{
    TProject *variant = &create("А", 4); // of quarters
    const QDate start = variant->fromTime, end = variant->toTime;
    const auto change = [&](int startsEarlier, int endsLater) {
        ProjectCreateStruct record;
        variant->AskParam(record);
        record.FromTime = start.addMonths(-3 * startsEarlier);
        record.ToTime = end.addMonths(3 * endsLater);
        variant = manager->ChangeVariantParams(*variant, record);
        return std::pair(variant->lookUp().from, variant->lookUp().to);
    };
    variant->SetActiveFactor(Family::Rates, 2);
    EXPECT_EQ(change(0, 2), std::pair(1, 6)); // all, as before
    variant->SetLookUp({.kind = PeriodKind::Quarter, .from = 2, .to = 3, .scale = 1000, .scaleId = 3});
    EXPECT_EQ(change(2, 2), std::pair(4, 5));
    EXPECT_EQ(change(0, -2), std::pair(2, 2));
    EXPECT_EQ(variant->lookUp().scale, 1000);
    EXPECT_EQ(variant->GetActiveFactor(Family::Rates), 2);
}

TEST_F(Manager, AnEnterpriseMissingFromTheRegisterKeepsItsDetails)
{
    enterprises = [](TOrgInfoRec &record) {
        record.INN = QStringLiteral("7701");
        record.ExtInfo->boss = QStringLiteral("Иванов");
        return record.EntNum == 5;
    };
    ProjectCreateStruct wishes = plan(QStringLiteral("А"));
    wishes.EntNum = 5;
    TProject *made = manager->CreateProjectFromParams(wishes);
    EXPECT_EQ(made->GetParam(610, 5), Param(QStringLiteral("Иванов"))); // as headers of documents ask for it
    ASSERT_TRUE(manager->SaveProject(*made));
    for (const bool throws : {false, true}) {
        enterprises = [throws](
                          TOrgInfoRec &) { return throws ? throw Error(QStringLiteral("Нет библиотеки")) : false; };
        start();
        TProject *project = manager->OpenVariant(1);
        ASSERT_TRUE(manager->SaveProject(*project));
        EXPECT_EQ(project->inn, QStringLiteral("7701"));
        EXPECT_EQ(project->orgRecord().boss, QStringLiteral("Иванов"));
    }
    manager->Variants().restoreEnterprises(); // the register itself was lost
    EXPECT_TRUE(SafeFile::read(path("Variants/LPerson.dbs")).contains("\r\n5\t"));
}

TEST_F(Manager, AnEnterpriseOfTheRegisterIsTheSameInItsVariants)
{
    TOrgInfoRec known{.EntName = QStringLiteral("Завод"),
        .INN = QStringLiteral("7701"),
        .OGRN = QStringLiteral("1027"),
        .CodeOKFS = 16};
    QString accountant = QStringLiteral("Иванова");
    enterprises = [&](TOrgInfoRec &record) {
        TOrgExtInfo *const details = record.ExtInfo;
        record = known, record.ExtInfo = details;
        details->accountant = accountant, details->webSite = QStringLiteral("www");
        return true;
    };
    ProjectCreateStruct wishes = plan(QStringLiteral("А"));
    wishes.EntNum = 5;
    TProject &project = *manager->CreateProjectFromParams(wishes);
    ASSERT_TRUE(manager->SaveProject(project));
    EXPECT_EQ(project.orgRecord().accountant, accountant);

    manager->Variants().restoreEnterprises();
    for (const char *kept : {"Завод", "1027", "www"})
        EXPECT_TRUE(Cp1251::decode(SafeFile::read(path("Variants/LPerson.dbs"))).contains(QString::fromUtf8(kept)));

    known = {.EntName = QStringLiteral("Фабрика")}; // all else was cleared
    accountant.clear();
    manager->LoadOrgRecords();
    EXPECT_EQ(project.entName, QStringLiteral("Фабрика"));
    EXPECT_EQ(project.inn + project.ogrn + project.orgRecord().accountant, QString());
    EXPECT_EQ(project.okfs, 0);

    SafeFile::replace(
        path("Variants/LPerson.dbs"), *Cp1251::encode(QStringLiteral("ID_PERSON\tSHORTTITLE\r\n5\tТрест\r\n")));
    EXPECT_EQ(manager->Variants().list().at(0).head->description.entName, QStringLiteral("Трест"));
    manager->Variants().restoreEnterprises(); // an older register lacks details that the variants know
    EXPECT_TRUE(SafeFile::read(path("Variants/LPerson.dbs")).contains("\twww\t1027"));
}

TEST_F(Manager, EveryVariantKeepsItsEnterpriseInTheRegister)
{
    enterprises = [](TOrgInfoRec &record) {
        record.EntName = QStringLiteral("Plant");
        record.ExtInfo->boss = QStringLiteral("Smith");
        return record.EntNum == 5;
    };
    ProjectCreateStruct wishes = plan(QStringLiteral("А"));
    wishes.EntNum = 5;
    TProject &project = *manager->CreateProjectFromParams(wishes);
    const auto save = [&] { EXPECT_TRUE(manager->SaveProject(project)); }; // the enterprise was deleted meanwhile
    const auto restore = [&] { manager->Variants().restoreEnterprises(); };
    save();

    const QString file = path("Variants/LPerson.dbs");
    const struct {
        const char *before; // none: the register is lost
        QByteArrayList after; // what it holds then; none: it stays as it is
    } cases[] = {
        {nullptr, {"ID_PERSON\tSHORTTITLE\t", "\r\n5\tPlant\t", "\tSmith\t"}},
        {"", {"ID_PERSON\tSHORTTITLE\t", "\r\n5\tPlant\t", "\tSmith\t"}},
        {"ID_PERSON\tSHORTTITLE\r\n", {"\r\n5\tPlant\t", "\tSmith\t"}},
        {"FUTURE\tSHORTTITLE\tID_PERSON\r\nx\tFirm\t4\r\n", {"\r\nx\tFirm\t4", "\r\n\tPlant\t5\t", "\tSmith\t"}},
        {"SHORTTITLE\r\nFirm\r\n", {}},
        {"ID_PERSON\tSHORTTITLE\r\nx4\tFirm\r\n", {}},
    };
    for (const auto &c : cases) {
        for (const auto &mend : {std::function<void()>(restore), std::function<void()>(save)}) {
            QFile::remove(file);
            if (c.before)
                SafeFile::replace(file, c.before);
            mend();
            const QByteArray bytes = SafeFile::read(file);
            for (const QByteArray &part : c.after)
                EXPECT_TRUE(bytes.contains(part)) << bytes.toStdString();
            EXPECT_EQ(bytes == c.before, c.after.isEmpty()) << bytes.toStdString();
        }
    }

    // One that was to be deleted, and whose variant could not be, comes back whole; variants keep 15 letters of a
    // number.
    SafeFile::replace(file, "ID_PERSON\tSHORTTITLE\tBOSSPHONE\r\n4\tFirm\r\n");
    manager->Variants().restoreEnterprises({.columns = {u"ID_PERSON"_s, u"BOSSPHONE"_s, u"FUTURE"_s},
        .rows = {{u"5"_s, u"+7 (495) 123-45-67"_s, u"x"_s}, {u"6"_s, u"-"_s, u"-"_s}}});
    EXPECT_TRUE(SafeFile::read(file).contains("+7 (495) 123-45-67"));
    EXPECT_FALSE(SafeFile::read(file).contains("\r\n6\t"));
}

TEST_F(Manager, AnOpenVariantKeepsItsNumberWhenItsFileIsGone)
{
    TProject &first = create("А"), &second = create("Б");
    ASSERT_TRUE(manager->SaveProject(first));
    QFile::remove(path("Variants/000001.var"));
    ASSERT_TRUE(manager->SaveProject(second));
    ASSERT_TRUE(manager->SaveProject(first));
    EXPECT_EQ(manager->Variants().list().size(), 2u);
}

TEST_F(Manager, ADeletedVariantLeavesNothingBehind)
{
    TProject &project = create("А", 1);
    SafeFile::replace(manager->Variants().documentFolder() + QStringLiteral("/Записка.txt"), "1");
    project.attachedFileName = path("Variants/Documents/Записка.txt");
    ASSERT_TRUE(manager->SaveProject(project));
    ASSERT_TRUE(manager->SaveAsNewVariant(project, QStringLiteral("Б")));
    project.SetDataChanged(true);
    ASSERT_TRUE(manager->DeleteVariant(1));
    EXPECT_TRUE(QFile::exists(project.attachedFileName)); // the other one has it too
    ASSERT_TRUE(manager->DeleteVariant(2));
    EXPECT_EQ(manager->Count(), 0);
    EXPECT_TRUE(QDir(path("Variants/Documents")).isEmpty());
    EXPECT_TRUE(manager->Variants().document(1).isEmpty());
    EXPECT_TRUE(manager->Variants().list().empty());
    EXPECT_TRUE(shell.texts.isEmpty());
}

TEST_F(Manager, DeletesAVariantWhateverTheTableOfDocumentsIs)
{
    const struct {
        const char *table;
        int messages; // when a variant is opened
    } cases[] = {{"", 0}, {"damaged\r\n", 1}};
    for (const auto &c : cases) {
        start();
        TProject &project = create("А");
        SafeFile::replace(path("Variants/Documents.dbs"), c.table);
        ASSERT_TRUE(manager->SaveProject(project));
        const int number = project.varNum.value();
        manager->CloseAllProjects(true);
        EXPECT_TRUE(manager->OpenVariant(number));
        EXPECT_EQ(shell.texts.size(), c.messages) << c.table;
        EXPECT_TRUE(manager->DeleteVariant(number));
        EXPECT_TRUE(manager->Variants().list().empty());
        EXPECT_EQ(SafeFile::read(path("Variants/Documents.dbs")), c.table);
    }
}

TEST_F(Manager, AClearedDocumentGoesWhenTheVariantIsSaved)
{
    TProject &project = create("А");
    const QString document = path("Записка.txt");
    SafeFile::replace(document, "content");
    project.attachedFileName = document;
    ASSERT_TRUE(manager->SaveProject(project));
    project.attachedFileName.clear();
    ASSERT_TRUE(manager->SaveProjectToFile(project, path("А.pln")));
    EXPECT_FALSE(SafeFile::read(path("А.pln")).contains("content"));
    ASSERT_TRUE(manager->SaveAsNewVariant(project, QStringLiteral("Б")));
    EXPECT_EQ(manager->Variants().document(1), document);
    EXPECT_EQ(manager->Variants().document(2), QString());

    TProject &first = *manager->OpenVariant(1);
    first.attachedFileName.clear();
    ASSERT_TRUE(manager->SaveProject(first));
    EXPECT_EQ(manager->Variants().document(1), QString());
    EXPECT_TRUE(QFile::exists(document));
}

TEST_F(Manager, NamesADocumentThatACopyLacks)
{
    TProject &project = create("А");
    project.attachedFileName = path("Записка.txt");
    EXPECT_TRUE(manager->SaveProjectToFile(project, path("А.pln")));
    EXPECT_TRUE(shell.texts.back().contains(project.attachedFileName)) << qPrintable(shell.texts.back());
    SafeFile::replace(project.attachedFileName, "1");
    EXPECT_TRUE(manager->SaveProjectToFile(project, path("А.pln")));
    EXPECT_EQ(shell.texts.back(), QStringLiteral("Вариант успешно сохранен в файл."));
}

TEST_F(Manager, TakesOnlyDocumentsWhoseNamesItCanKeep)
{
    const struct {
        const char *name;
        bool isKept;
    } cases[] = {{"Записка.txt", true}, {"Résumé.pdf", false}, {"a\tb.txt", false}, {"a\nb.txt", false},
        {"Variants/Documents/№ 5.txt", true}};
    for (const auto &c : cases)
        EXPECT_EQ(manager->Variants().whyNotDocument(path(c.name)).isEmpty(), c.isKept) << c.name;
}

TEST_F(Manager, AnswersWhatItsVariantsDoNotKnow)
{
    constexpr int Kilogram = 166, Tonne = 168;
    qputenv("TARVIK_DATA", TEMPLATES "/..");
    TProject &project = create("План");
    const struct {
        int code, index, extra;
        Param answer;
    } cases[] = {
        {HostQuery::UnitName, Kilogram, 0, QStringLiteral("кг")},
        {HostQuery::UnitFactor, Tonne, Kilogram, 1000.0},
        {HostQuery::ActivityName, -1, 0, QStringLiteral("Производство")},
        {HostQuery::ActivityName, ProjectCreateStruct::OtherActivity, 0, QStringLiteral("Прочая деятельность")},
        {HostQuery::ActivityName, Activity::Other, 0, QStringLiteral(" Не определен ")},
        {HostQuery::IsOtherActivity, 0, 0, 0},
    };
    for (const auto &c : cases)
        EXPECT_TRUE(project.GetParam(c.code, c.index, c.extra) == c.answer) << c.code << ' ' << c.index;

    EXPECT_FALSE(CalcGrowthPercent(rate(project), {}, Fixed::whole(5)));
    manager->GrowthOptions = Growth::RiseFromZero;
    EXPECT_EQ(CalcGrowthPercent(rate(project), {}, Fixed::whole(5)), Fixed::whole(100));
}

TEST_F(Manager, KeepsAVariantThatFailsToClose)
{
    TProject &project = create("План", 1);
    shell.improvise = [](Answers) -> Answer { throw Error(QStringLiteral("сбой")); };
    EXPECT_FALSE(manager->CloseProject(project));
    EXPECT_EQ(manager->Count(), 1);
    EXPECT_EQ(shell.texts.back(), QStringLiteral("Ошибка в DoCloseProject. сбой"));
}

TEST_F(Manager, WritesItsRecentVariantsInPlaceOfTheOldOnes)
{
    const QString section = QStringLiteral("RecentProjects");
    manager->SetRecentProjects({{4, {}, {}}, {9, {}, {}}});
    start();
    manager->SetRecentProjects({{7, {}, {}}});
    start();
    EXPECT_EQ(IniFile(SettingsIniPath()).names(section), QStringList{QStringLiteral("0")});
    EXPECT_EQ(IniFile(SettingsIniPath()).integer(section, QStringLiteral("0")), 7);
}

TEST_F(Manager, ShowsHowMuchOfTheGlobalFileIsRead)
{
    shell.stepped = 0;
    start();
    EXPECT_GT(shell.stepped, shell.total / 2);
    EXPECT_LE(shell.stepped, shell.total);
}

TEST_F(Manager, ARowTakenFromAGlobalFamilyAnswersWithTheCaptionThere)
{
    const TVyrItem &inflows = requireRow(create("План", 1), {Family::OtherCashFlows, 16, 0});
    EXPECT_EQ(inflows.GetParam(RowQuery::Name), Param(QStringLiteral("Прочие поступления")));
}
