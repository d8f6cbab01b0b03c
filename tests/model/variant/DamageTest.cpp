#include "tests/model/Damage.h"
#include "FilledFacts.h"
#include "OldVariantFile.h"

#include "model/ModelClasses.h"
#include "model/rates/RateFamily.h"
#include "model/variant/VariantLife.h"

#include <QFile>

namespace {

QByteArray savedVariant()
{
    registerModelClasses();
    auto project = makeOwned<TProject>();
    project->isFact = false;
    project->timeType = PeriodKind::Month;
    project->fromTime = QDate(2008, 2, 1);
    project->toTime = QDate(2009, 1, 1);
    project->InitPeriods();
    auto &family = project->add(makeOwned<TServiceFamily>());
    for (std::int16_t ident = 1; ident < 10; ++ident)
        family.ensureRow({.className = "TRateItem", .id = {RowGroup::Rates, ident}, .name = u"Ставка"});
    TagWriter writer;
    project->SaveToStream(writer);
    return writer.bytes();
}

} // namespace

// Damages the bytes in as many ways; each must end in a variant or in an error.
static void readDamaged(const QByteArray &whole, std::uint32_t ways, VariantHost *host = nullptr)
{
    std::uint32_t read = 0, refused = 0;
    for (std::uint32_t seed = 0; seed < ways; ++seed) {
        std::mt19937 random(seed);
        const QByteArray bytes = damaged(whole, random);
        const auto project = makeOwned<TProject>(host);
        try {
            TagReader reader(bytes);
            project->LoadFromStream(reader);
            project->ParseFamilies();
            project->calculator().run();
            ++read;
        } catch (const Error &) {
            ++refused;
        }
    }
    EXPECT_GT(read, ways / 100);
    EXPECT_GT(refused, ways / 100);
}

TEST(DamagedVariant, EndsInAVariantOrAnError) { readDamaged(savedVariant(), 10000); }

TEST(DamagedVariant, WithStatementsEndsInAVariantOrAnError)
{
    const auto variant = factVariant(PeriodKind::Year, QDate(2011, 1, 1), QDate(2012, 1, 1));
    auto &balance = familyOf<TFinLocalInFamily>(*variant, 104);
    auto &templates = familyOf<TFinGlobalInpFamily>(*variant, TFinGlobalInpFamily::Number);
    for (const char16_t *name : {u"Недостачи", u"Прочее"}) {
        TFinLocalInpItem &parent = balanceRow(*variant, 2700);
        balance.AddUserRow(parent, templates.GetNewGlobalUserInpItem(parent.master(), QString::fromUtf16(name)));
    }
    TagWriter writer;
    variant->SaveToStream(writer);
    readDamaged(writer.bytes(), 1000, &statementHost());
}

namespace {

// Whole files, through the ordinary way of opening. TARVIK_DAMAGES=1000 tries that many ways on each.
class DamagedFiles : public testing::Test {
protected:
    void TearDown() override
    {
        EXPECT_GT(m_opened, m_refused / 10);
        EXPECT_GT(m_refused, m_opened / 10);
    }

    void damage(const QByteArray &whole, Books &books, int usualWays)
    {
        QFile file(books.fileName());
        ASSERT_TRUE(file.open(QIODevice::WriteOnly | QIODevice::Unbuffered));
        const int ways = std::max(qEnvironmentVariableIntValue("TARVIK_DAMAGES"), usualWays);
        for (int way = 0; way < ways; ++way) {
            SCOPED_TRACE("way " + std::to_string(way));
            std::mt19937 random{std::uint32_t(way)};
            file.resize(0);
            file.write(way % 4 == 3 ? damaged(whole, random) : withWrongBytes(whole, random));
            open(books);
        }
    }

private:
    void open(Books &books)
    {
        try {
            TagWriter saved;
            openVariant(books.fileName(), &books.host)->SaveToStream(saved);
            ++m_opened;
        } catch (const Error &error) {
            EXPECT_TRUE(error.text().contains(u"файл", Qt::CaseInsensitive) || error.text().contains(u"устарела"))
                << error.what();
            ++m_refused;
        }
    }

    int m_opened = 0, m_refused = 0;
};

} // namespace

TEST_F(DamagedFiles, OfFilledFactsEndInAVariantOrTheReadError)
{
    for (int activity : FactActivities) {
        SCOPED_TRACE(activity);
        FilledFacts books(activity);
        TagWriter whole;
        books.project->SaveToStream(whole);
        damage(whole.bytes(), books, 20);
    }
}

TEST_F(DamagedFiles, OfOldVersionsEndInAVariantOrTheReadError)
{
    for (int version : {2, 8, 13, 30}) {
        for (const OldEnterprise &enterprise : oldEnterprises(version)) {
            SCOPED_TRACE(nameOf(enterprise));
            const std::unique_ptr<Books> books = enterprise.books();
            damage(enterprise.file(*books->project), *books, 4);
        }
    }
}
