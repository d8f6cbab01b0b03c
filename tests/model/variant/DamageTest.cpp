#include "tests/model/Damage.h"
#include "model/names/Groups.h"
#include "tests/model/StatementVariant.h"

#include "model/economy/revenue/ServiceFamily.h"
#include "model/objects/LoadScope.h"
#include "model/variant/VariantLife.h"

#include <gtest/gtest.h>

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
        const LoadScope scope;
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
