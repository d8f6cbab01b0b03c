#include "tests/model/StatementVariant.h"

#include "base/files/SafeFile.h"
#include "base/periods/DayNumber.h"
#include "base/settings/IniFile.h"
#include "model/session/Problems.h"

#include <QDir>
#include <QTemporaryDir>

#include <cmath>
#include <cstring>

using namespace Qt::StringLiterals;

namespace {

struct OddFiles : testing::Test {
    QString refusalOfOpening() const
    {
        try {
            openVariant(file, &statementHost());
            return {};
        } catch (const Error &error) {
            return error.text();
        }
    }

    QTemporaryDir folder;
    QString file = folder.filePath(u"000001.var"_s);
    Owned<TProject> variant = factVariant(PeriodKind::Year, QDate(2013, 1, 1), QDate(2013, 1, 1));
};

} // namespace

TEST_F(OddFiles, OpenWhateverTheClockSaidWhenTheyWereSaved)
{
    constexpr qsizetype DateOffset = 10; // behind the signature, the version and the kind of program
    variant->SaveToFile(file);
    QByteArray bytes = SafeFile::read(file);
    for (const double date : {DayNumber::fromDate(QDate::currentDate().addYears(30)), -1e300, 1e300, std::nan("")}) {
        std::memcpy(bytes.data() + DateOffset, &date, sizeof date);
        SafeFile::replace(file, bytes);
        EXPECT_EQ(refusalOfOpening(), QString()) << date;
    }
}

TEST_F(OddFiles, NeedAMoneyUnitAboveZero)
{
    for (const double scale : {0.0, -1000.0}) {
        variant->scaleValue = scale;
        variant->SaveToFile(file);
        EXPECT_TRUE(refusalOfOpening().startsWith(u"Файл поврежден"_s));
    }
}

TEST_F(OddFiles, AreRefusedWithTheReason)
{
    variant->SaveToFile(file);
    SafeFile::replace(file, SafeFile::read(file).replace("TServiceFamily", "TUnknownFamily"));
    EXPECT_TRUE(refusalOfOpening().endsWith(u"\nНе зарегистрирован класс \"TUnknownFamily\""_s));
}

TEST_F(OddFiles, HoldNoTotalThatIsItsOwnPart)
{
    GlobalInfo info;
    info.LoadFromFile(QStringLiteral(TEMPLATES "/InputGlobalInfo.MNG"));
    auto *part = info.families->family(Family::GlobalStatementInput)->FindItem({StatementGroup::Balance, 4320});
    static_cast<TFinGlobalInpItem *>(part)->SetFormula(FormEdition::Form2000, u"4300"_s);
    info.SaveToFile(file);
    EXPECT_THROW(GlobalInfo().LoadFromFile(file), Error);
}

TEST_F(OddFiles, HoldNoFormulaThatNeverEnds)
{
    EXPECT_NO_THROW(Formula::parse(u"pos(sum(inc(1)))"));
    EXPECT_THROW(Formula::parse(u"sum(sum(sum(1)))"), Error);
    EXPECT_THROW(Formula::parse(QString(100'000, u'(')), Error);
}

TEST_F(OddFiles, SettingsThatCannotBeReadCountAsNoneAndAreLeftAlone)
{
    ASSERT_TRUE(QDir().mkpath(file));
    IniFile settings(file);
    EXPECT_EQ(settings.integer(u"A"_s, u"B"_s, 5), 5);
    settings.set(u"A"_s, u"B"_s, 1);
    EXPECT_THROW(settings.save(), Error);
}

TEST_F(OddFiles, ATotalBeyondTheRangeIsAnErrorAlsoAfterOpening)
{
    const auto enter = [&](Fixed amount) {
        variant->command([&] {
            for (const int code : {1110, 1170, 1310, 1410})
                line(*variant, StatementGroup::Balance, code, 1).SetData(1, 0, amount);
        });
    };
    enter(Fixed::fromRaw(5'000'000'000'000'000'000));
    EXPECT_TRUE(problemLines(*variant, {0, 1}).join(u'\n').contains(u"\"БАЛАНС\" слишком велико"_s));
    variant->SaveToFile(file);
    EXPECT_EQ(GetProblemCount(*openVariant(file, &statementHost())), GetProblemCount(*variant));
    enter(Fixed::whole(5));
    EXPECT_EQ(GetProblemCount(*variant), 0);
}

TEST_F(OddFiles, AdditionalCapitalAndOwnMeansMayBeNegative)
{
    EXPECT_EQ(line(*variant, StatementGroup::Balance, 1350, 1).refusal(1, 0, Fixed::whole(-1)), QString());
    const auto small = newVariant(
        true, ProjectCreateStruct::SimplifiedTaxation, PeriodKind::Year, QDate(2013, 1, 1), QDate(2013, 1, 1));
    const auto &ownMeans =
        static_cast<TFinLocalInpItem &>(requireRow(*small, {Family::Property, StatementGroup::Property, 4000}));
    EXPECT_EQ(ownMeans.refusal(1, 0, Fixed::whole(-1)), QString());
}
