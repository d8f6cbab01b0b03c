#include "tests/widgets/Modal.h"

#include "registers/wizard/OkvedEdDlg.h"

#include "base/files/SafeFile.h"
#include "base/libraries/EntryPoint.h"
#include "base/libraries/VariantWizard.h"

#include <gtest/gtest.h>

#include <QCheckBox>
#include <QDir>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using P = ProjectCreateStruct;

namespace {

// The library as the program sees it, its dialogs driven by the keyboard alone.
struct Wizard : testing::Test {
    Wizard()
    {
        QDir(folder.path()).mkdir(u"Variants"_s);
        QFile::link(QCoreApplication::applicationDirPath() + u"/Templates"_s, folder.filePath(u"Templates"_s));
        qputenv("TARVIK_DATA", folder.path().toLocal8Bit());
        SafeFile::replace(folder.filePath(u"Variants/LPerson.dbs"_s),
            "ID_PERSON\tSHORTTITLE\tINN\tKFS\tOKVED\r\n1\tFactory\t77\t16\t27.1\r\n"
            "2\tFarm\t78\t\t01.11\r\n3\tShop\r\n");
    }

    std::int32_t run(WizardMode mode, const std::function<void()> &steps)
    {
        const TTeskProjectInfoStruct program;
        EXPECT_TRUE(entryPoint<decltype(InitDLL)>(u"Quillon"_s, "InitDLL")(&program));
        inNextDialog([&](QDialog &) { steps(); });
        const std::int32_t answer =
            entryPoint<decltype(CreateAndShowWizard)>(u"Quillon"_s, "CreateAndShowWizard")(&record, std::int32_t(mode));
        EXPECT_TRUE(entryPoint<decltype(DestroyWizard)>(u"Quillon"_s, "DestroyWizard")());
        return answer;
    }

    const QTemporaryDir folder;
    ProjectCreateStruct record;
};

void repeat(Qt::Key key, int times)
{
    for (int i = 0; i < times; ++i)
        press(key);
}

constexpr auto Created = std::int32_t(WizardResult::Created), Changed = std::int32_t(WizardResult::Changed),
               Cancelled = std::int32_t(WizardResult::Cancelled);

} // namespace

TEST_F(Wizard, MakesAVariantFromANameAlone)
{
    record.EntNum = 1;
    EXPECT_EQ(run(WizardMode::Create, [] { type(u" Report "_s), repeat(Qt::Key_Return, 2); }), Created);
    EXPECT_EQ(record.PrjName, u"Report");
    EXPECT_EQ(record.EntName, u"Factory");
    EXPECT_EQ(record.CodeINN, u"77");
    EXPECT_EQ(record.OKFSTitle, u"Частная собственность");
    EXPECT_TRUE(record.IsFact);
    EXPECT_EQ(record.EntType, P::Production);
    EXPECT_EQ(record.CurrencyID, 810);
    EXPECT_EQ(record.ScaleValue, 1000);
    EXPECT_EQ(record.TimeType, PeriodKind::Quarter);
    EXPECT_EQ(record.FromTime, QDate(QDate::currentDate().year() - 1, 4, 1));
    EXPECT_LE(record.ToTime, QDate::currentDate());
}

TEST_F(Wizard, LeadsToItsFieldsByTheirLetters)
{
    record.EntNum = 1;
    const auto steps = [] {
        auto &wizard = static_cast<QDialog &>(*QApplication::activeModalWidget());
        type(u"A"_s);
        expectLettersToLead(wizard);
        click(u"Впере&д >"_s);
        expectLettersToLead(wizard);
        press(Qt::Key_Escape);
    };
    run(WizardMode::Create, steps);
}

TEST_F(Wizard, MakesVariantsOfEveryKindAndActivity)
{
    const int activities[] = {
        P::Production, P::Trade, P::Services, P::Agriculture, P::OtherActivity, P::SimplifiedTaxation};
    for (int kind = P::FactVariant; kind <= P::NewEnterpriseProject; ++kind) {
        for (int activity = 0; activity < (kind == P::FactVariant ? 6 : 5); ++activity) {
            record = {.EntNum = 1};
            const auto steps = [&] {
                type(u"A"_s);
                press(Qt::Key_Tab);
                repeat(Qt::Key_Down, kind);
                press(Qt::Key_Tab);
                repeat(Qt::Key_Down, activity);
                repeat(Qt::Key_Return, 2);
            };
            EXPECT_EQ(run(WizardMode::Create, steps), Created);
            EXPECT_EQ(record.PlanKind, kind);
            EXPECT_EQ(record.IsFact, kind == P::FactVariant);
            EXPECT_EQ(record.EntType, activities[activity]);
        }
    }
}

TEST_F(Wizard, GoesOnOnlyWithAnEnterpriseAndAName)
{
    const auto steps = [] {
        press(Qt::Key_Return); // nothing is chosen yet
        inNextDialog([](QDialog &) { type(u"Fact"_s), press(Qt::Key_Return); });
        press(Qt::Key_Space);
        press(Qt::Key_Backtab, Qt::ShiftModifier);
        // Once it has looked for what was typed.
        inNextDialog([](QDialog &) { inNextDialog([](QDialog &) { press(Qt::Key_Return); }); });
        type(u"farm"_s);
        press(Qt::Key_Return);
        press(Qt::Key_Return); // there is no name yet
        type(u"A"_s);
        repeat(Qt::Key_Return, 2);
    };
    EXPECT_EQ(run(WizardMode::Create, steps), Created);
    EXPECT_EQ(record.EntNum, 2);
    EXPECT_EQ(record.CodeOKVED, u"01.11");
    EXPECT_EQ(record.EntType, P::Agriculture);
    EXPECT_EQ(record.PrjName, u"A");
}

TEST_F(Wizard, ProposesTheActivityOfTheChosenEnterpriseUntilTheUserPicksOne)
{
    const struct {
        bool picks;
        QString next;
        int activity;
    } cases[] = {
        {false, u"Shop"_s, P::Production}, // nothing is known of it
        {true, u"Shop"_s, P::Services},
        {true, u"Factory"_s, P::Services},
    };
    for (const auto &c : cases) {
        record = {.EntNum = 2}; // a farm
        const auto steps = [&c] {
            type(u"A"_s);
            if (c.picks) {
                repeat(Qt::Key_Tab, 2);
                press(Qt::Key_Up);
                press(Qt::Key_Backtab, Qt::ShiftModifier), press(Qt::Key_Backtab, Qt::ShiftModifier);
            }
            press(Qt::Key_Backtab, Qt::ShiftModifier);
            inNextDialog([&c](QDialog &) { type(c.next), press(Qt::Key_Return); });
            press(Qt::Key_Space);
            repeat(Qt::Key_Return, 2);
        };
        EXPECT_EQ(run(WizardMode::Create, steps), Created);
        EXPECT_EQ(record.EntName, c.next);
        EXPECT_EQ(record.EntType, c.activity);
    }
}

TEST_F(Wizard, ChangesOnlyWhatTheUserChanges)
{
    const P farmPlan{.EntType = P::Agriculture,
        .PlanKind = P::StrategicPlan,
        .FlagLetters = u"5DEejlЗ"_s,
        .TimeType = PeriodKind::Quarter,
        .FromTime = {2008, 4, 1},
        .ToTime = {2010, 1, 1},
        .BeginningWorkDate = {2008, 3, 1},
        .PrjName = u"Plan"_s,
        .VarNum = 7,
        .ScaleID = 6,
        .CurrencyID = 48,
        .InTotal = 2,
        .EntNum = 9,
        .CodeOKVED = u"01.11"_s};
    record = farmPlan;
    const auto steps = [] {
        type(u"New"_s);
        press(Qt::Key_Return);
        press(Qt::Key_Tab); // from the last quarter to its year
        press(Qt::Key_Up);
        press(Qt::Key_Return);
    };
    EXPECT_EQ(run(WizardMode::Change, steps), Changed);
    EXPECT_EQ(record.PrjName, u"New");
    EXPECT_EQ(record.ToTime, QDate(2011, 1, 1));
    for (const auto field : {&P::EntType, &P::PlanKind, &P::ScaleID, &P::CurrencyID, &P::InTotal})
        EXPECT_EQ(record.*field, farmPlan.*field);
    for (const auto field : {&P::FromTime, &P::BeginningWorkDate})
        EXPECT_EQ(record.*field, farmPlan.*field);
    for (const auto field : {&P::FlagLetters, &P::CodeOKVED})
        EXPECT_EQ(record.*field, farmPlan.*field);
    EXPECT_EQ(record.VarNum, 7);
}

TEST_F(Wizard, RemembersHowTheFarmTaxWasPaidWhileItIsNot)
{
    record = {.EntType = P::Agriculture,
        .PlanKind = P::StrategicPlan,
        .FlagLetters = u"Ee"_s,
        .TimeType = PeriodKind::Quarter,
        .FromTime = {2026, 4, 1},
        .ToTime = {2027, 1, 1},
        .PrjName = u"Farm"_s,
        .EntNum = 1,
        .CodeOKVED = u"01.11"_s};
    const auto steps = [] {
        QApplication::setActiveWindow(QApplication::activeModalWidget());
        press(Qt::Key_Return);
        for (QCheckBox *box : QApplication::activeModalWidget()->findChildren<QCheckBox *>()) {
            if (box->text().contains(u"Плательщик"_s))
                box->click();
        }
        press(Qt::Key_Return);
    };
    for (const QString &letters : {u"e"_s, u"Ee"_s}) {
        EXPECT_EQ(run(WizardMode::Change, steps), Changed);
        EXPECT_EQ(QSet<QChar>(record.FlagLetters.begin(), record.FlagLetters.end()),
            QSet<QChar>(letters.begin(), letters.end()));
    }
}

TEST_F(Wizard, KeepsTheBeginningOfWorkWhenTheVariantStartsEarlier)
{
    record = {.IsFact = true,
        .FlagLetters = u"j"_s,
        .TimeType = PeriodKind::Year,
        .FromTime = {2016, 1, 1},
        .ToTime = {2016, 1, 1},
        .BeginningWorkDate = {2015, 3, 1},
        .PrjName = u"Report"_s,
        .EntNum = 1};
    for (const auto &[year, start] : {std::pair(u"2014"_s, QDate(2015, 1, 1)), {u"2015"_s, QDate(2016, 1, 1)}}) {
        const auto steps = [&year] {
            QApplication::setActiveWindow(QApplication::activeModalWidget());
            press(Qt::Key_Return);
            type(year);
            press(Qt::Key_Return);
        };
        EXPECT_EQ(run(WizardMode::Change, steps), Changed);
        EXPECT_EQ(record.FromTime, start);
        EXPECT_EQ(record.BeginningWorkDate, QDate(2015, 3, 1));
        EXPECT_EQ(record.FlagLetters, u"j"_s);
    }
}

TEST_F(Wizard, PutsWhatIsTypedInPlaceOfTheFirstYear)
{
    record = {.IsFact = true,
        .TimeType = PeriodKind::Year,
        .FromTime = {2016, 1, 1},
        .ToTime = {2016, 1, 1},
        .PrjName = u"Report"_s,
        .EntNum = 1};
    const auto steps = [] {
        QApplication::setActiveWindow(QApplication::activeModalWidget());
        press(Qt::Key_Return);
        type(u"2014"_s);
        press(Qt::Key_Return);
    };
    EXPECT_EQ(run(WizardMode::Change, steps), Changed);
    EXPECT_EQ(record.FromTime, QDate(2015, 1, 1));
}

TEST_F(Wizard, LeavesTheRecordAloneWhenItIsCancelled)
{
    record = {.IsFact = true,
        .TimeType = PeriodKind::Month,
        .FromTime = {2008, 2, 1},
        .ToTime = {2009, 1, 1},
        .PrjName = u"Report"_s,
        .EntNum = 1};
    for (WizardMode mode : {WizardMode::Create, WizardMode::Change}) {
        EXPECT_EQ(run(mode, [] { type(u"A"_s), press(Qt::Key_Return), press(Qt::Key_Escape); }), Cancelled);
        EXPECT_EQ(record.PrjName, u"Report");
        EXPECT_EQ(record.FromTime, QDate(2008, 2, 1));
    }
}

TEST_F(Wizard, PicksAnActivity)
{
    const auto pick = entryPoint<decltype(SelectOkved)>(u"Quillon"_s, "SelectOkved");
    OkvedSelectBuffer buffer{.Code = u"27.1"_s};
    inNextDialog([](QDialog &) { press(Qt::Key_Escape); });
    EXPECT_FALSE(pick(&buffer));
    EXPECT_EQ(buffer.Title, QString());
    inNextDialog([](QDialog &) { type(u"01.11"_s), press(Qt::Key_Return); });
    EXPECT_TRUE(pick(&buffer));
    EXPECT_EQ(buffer.Code, u"01.11");
    EXPECT_TRUE(buffer.Title.contains(u"зерновых"));
}

TEST_F(Wizard, StartsEachClassifierAtTheFirstCodeThatBeginsAlike)
{
    const struct {
        Classifier::Kind kind;
        QString given, chosen;
    } cases[] = {
        {Classifier::Okonx, u"2"_s, u"20000"_s},
        {Classifier::Okfs, u"16"_s, u"16"_s},
        {Classifier::Okopf, u"6"_s, u"60"_s},
        {Classifier::Okved, {}, u"01"_s},
    };
    for (const auto &c : cases) {
        inNextDialog([](QDialog &guide) { expectLettersToLead(guide), click(u"OK"_s); });
        EXPECT_EQ(TOkvedEdDlg::Execute(c.kind, c.given, nullptr).value().code, c.chosen);
    }
}
