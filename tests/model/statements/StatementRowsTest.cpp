#include "tests/model/StatementVariant.h"

#include <QTemporaryDir>

namespace {

constexpr Fixed f(int value) { return Fixed::whole(value); }

TFinLocalInpItem &addRow(TProject &variant, int parentIdent, const char16_t *name)
{
    auto &family = familyOf<TFinLocalInFamily>(variant, 104);
    TFinLocalInpItem &parent = balanceRow(variant, parentIdent);
    auto &templates = familyOf<TFinGlobalInpFamily>(variant, TFinGlobalInpFamily::Number);
    TFinLocalInpItem *row = nullptr;
    variant.command([&] {
        row = &family.AddUserRow(parent, templates.GetNewGlobalUserInpItem(parent.master(), QString::fromUtf16(name)));
    });
    return *row;
}

struct Years : testing::Test { // 2009 to 2012, so the form of 2011 begins with period 3
    Owned<TProject> variant = factVariant(PeriodKind::Year, QDate(2010, 1, 1), QDate(2013, 1, 1));
    TFinLocalInpItem &row(int ident) { return balanceRow(*variant, ident); }
    void enter(int ident, int period, int value, int column = 0)
    {
        variant->command([&] { row(ident).SetData(period, column, f(value)); });
    }
};

} // namespace

TEST_F(Years, AnEnteredTotalGrowsToTheSumOfItsParts)
{
    constexpr int Receivables = 2400, Customers = 2410, Advances = 2450, Others = 2460;
    for (int period : {1, 4}) {
        enter(Customers, period, 850);
        EXPECT_EQ(row(Receivables).GetData(period, 0), f(850));
        enter(Receivables, period, 1000);
        enter(Advances, period, 100);
        EXPECT_EQ(row(Receivables).GetData(period, 0), f(1000)) << "a larger total stays";
        EXPECT_EQ(row(Others).GetData(period, 0), f(50));
        EXPECT_TRUE(row(Receivables).refusal(period, 0, f(950)).isEmpty());
        EXPECT_FALSE(row(Receivables).refusal(period, 0, f(949)).isEmpty());
        enter(Receivables, period, 500); // as a file may have it
        EXPECT_EQ(row(Receivables).GetData(period, 0), f(950));
        enter(Customers, period, 8500); // a slip, and its correction
        enter(Customers, period, 850);
        EXPECT_EQ(row(Receivables).GetData(period, 0), f(950));
        EXPECT_EQ(row(Others).GetData(period, 0), f(0));
    }
}

TEST_F(Years, AnEnteredTotalIsCopiedAndClearedWithItsParts)
{
    constexpr int Customers = 2410, Advances = 2450, Others = 2460;
    const struct {
        int total, from;
    } cases[] = {{2400, 1}, {2480, 3}}; // since 2011 it is a part of another total
    for (const auto &[total, from] : cases) {
        const auto expect = [&](int period, int customers, int advances, int others) {
            EXPECT_EQ(row(Customers).GetData(period, 0), f(customers)) << total << ' ' << period;
            EXPECT_EQ(row(Advances).GetData(period, 0), f(advances)) << total << ' ' << period;
            EXPECT_EQ(row(Others).GetData(period, 0), f(others)) << total << ' ' << period;
            EXPECT_EQ(row(total).GetData(period, 0), f(customers + advances + others)) << total << ' ' << period;
        };
        enter(Customers, from, 150);
        enter(total, from, 170);
        enter(Customers, from + 1, 100);
        enter(Advances, from + 1, 900);
        variant->command([&] { row(total).CopyPeriodData(0, from, from + 1); });
        expect(from + 1, 150, 0, 20);
        variant->command([&] { row(total).ClearPeriodData(0, from, from); });
        expect(from, 0, 0, 0);
        expect(from + 1, 150, 0, 20);
    }
}

TEST_F(Years, AnEnteredTotalGivesTheDifferenceToOnePart)
{
    enter(1210, 4, 300);
    enter(1200, 4, 1000); // the standard view prints the total alone
    EXPECT_EQ(row(1220).GetData(4, 0), f(700));
    EXPECT_EQ(row(3990).GetData(4, 0), f(1000));
    enter(1210, 4, 400); // as in the extended views
    EXPECT_EQ(row(1200).GetData(4, 0), f(1100));

    const struct {
        int ident, value;
        const char16_t *refusal;
    } cases[] = {
        {1200, 399, u"Значение меньше суммы остальных составляющих этой строки!"},
        {1200, 400, u""},
        {1210, -1, u"Значение по данной строке не может быть отрицательным!"},
        {4700, -1, u""},
    };
    for (const auto &c : cases)
        EXPECT_EQ(row(c.ident).refusal(4, 0, f(c.value)), QString::fromUtf16(c.refusal)) << c.ident << ' ' << c.value;
    EXPECT_EQ(row(2520).GetParam(191, 4), Param(2)); // own shares are a deduction: documents print them in brackets
    EXPECT_EQ(row(2600).GetParam(191, 4), Param(1));

    enter(1900, 4, 5); // a result and nothing else
    EXPECT_EQ(row(1900).GetData(4, 0), f(1100));
    variant->command([&] { row(1200).ClearPeriodData(0, 4, 4); });
    EXPECT_EQ(row(1210).GetData(4, 0), f(0));
}

TEST_F(Years, PartsAndTotalInOneCommandAgree)
{
    variant->command([&] {
        row(1500).SetData(4, 0, f(90)); // has two sub-rows in the form
        row(1510).SetData(4, 0, f(20));
        row(1200).SetData(4, 0, f(50));
        row(1200).SetData(4, 0, f(60));
    });
    EXPECT_EQ(row(1500).GetData(4, 0), f(110));
    EXPECT_EQ(row(1520).GetData(4, 0), f(90));
    EXPECT_EQ(row(1220).GetData(4, 0), f(60));
    EXPECT_EQ(row(1900).GetData(4, 0), f(170));
}

TEST_F(Years, UserRowsTakeOverTheirParentsValues)
{
    enter(2700, 2, 70);
    enter(2700, 4, 90, 1);
    TFinLocalInpItem &goods = addRow(*variant, 2700, u"Недостачи");
    EXPECT_EQ(goods.GetData(2, 0), f(70));
    EXPECT_EQ(goods.GetData(4, 1), f(90));
    EXPECT_TRUE(goods.CanDelete() && !row(2700).CanDelete());
    TFinLocalInpItem &other = addRow(*variant, 2700, u"Прочее имущество");
    variant->command([&] { other.SetData(2, 0, f(5)); });
    EXPECT_EQ(row(2700).GetData(2, 0), f(75));
    enter(2700, 2, 100);
    EXPECT_EQ(goods.GetData(2, 0), f(95));

    auto &family = familyOf<TFinLocalInFamily>(*variant, 104);
    EXPECT_EQ(family.dataIfDeleted(other), DeletedData::Go);
    variant->command([&] { family.RemoveUserRow(other, DeletedData::Go); });
    EXPECT_EQ(family.dataIfDeleted(goods), DeletedData::Choice);
    variant->command([&] { family.RemoveUserRow(goods, DeletedData::Stay); });
    EXPECT_EQ(row(2700).GetData(2, 0), f(95));
    EXPECT_EQ(row(3990).GetData(2, 0), f(95));

    TFinLocalInpItem &again = addRow(*variant, 2700, u"Недостачи");
    variant->command([&] { family.RemoveUserRow(again, DeletedData::Go); });
    EXPECT_EQ(row(2700).GetData(2, 0), f(0));
    EXPECT_EQ(row(3990).GetData(2, 0), f(0));
    EXPECT_FALSE(family.hasUserRows());
}

TEST_F(Years, UserRowsLastThroughSaving)
{
    const QTemporaryDir folder;
    const QString file = folder.filePath(QStringLiteral("000001.var"));
    for (const char16_t *name : {u"Недостачи", u"Прочее имущество"}) {
        TFinLocalInpItem &added = addRow(*variant, 2700, name);
        variant->command([&] { added.SetData(3, 0, f(added.GetIdentNo())); });
    }
    const Fixed total = row(3990).GetData(3, 0);
    variant->SaveToFile(file);

    for (const char *other : {"another variant is open", "it has a row of its own"}) {
        const auto read = openVariant(file, &statementHost());
        ASSERT_EQ(balanceRow(*read, 2700).subRows(3).size(), 2u) << other;
        EXPECT_EQ(balanceRow(*read, 2700).subRows(3)[1]->GetFinItemName(3), QStringLiteral("Прочее имущество"));
        EXPECT_EQ(balanceRow(*read, 2700).subRows(3)[1]->GetData(3, 0), row(2700).subRows(3)[1]->GetData(3, 0));
        EXPECT_EQ(balanceRow(*read, 3990).GetData(3, 0), total);
        EXPECT_FALSE(read->GetDataChanged());
        addRow(*variant, 2700, u"Расчеты с учредителями");
    }
}

TEST_F(Years, ARowGetsANameThatIsFree)
{
    auto &family = familyOf<TFinLocalInFamily>(*variant, 104);
    TFinLocalInpItem &row = addRow(*variant, 2700, u"Недостачи");
    addRow(*variant, 2700, u"Прочее");
    variant->SetDataChanged(false);
    EXPECT_FALSE(family.RenameUserRow(row, QStringLiteral("Прочее")));
    EXPECT_TRUE(family.RenameUserRow(row, QStringLiteral("Недостачи")));
    EXPECT_FALSE(variant->GetDataChanged());
    EXPECT_TRUE(family.RenameUserRow(row, QStringLiteral("Потери")));
    EXPECT_EQ(row.GetFinItemName(4), QStringLiteral("Потери"));
    for (const auto &[code, answer] : {std::pair(660, 1), {661, 1}, {662, 0}}) // whether the user has rows
        EXPECT_EQ(variant->GetParam(code), Param(answer)) << code;
    EXPECT_TRUE(variant->GetDataChanged());
}

TEST_F(Years, UserRowsKeepTheirPlaces)
{
    const auto other = factVariant(PeriodKind::Year, QDate(2010, 1, 1), QDate(2013, 1, 1));
    addRow(*other, 1500, u"Второй"); // so its number is the smaller one
    for (const char16_t *name : {u"Первый", u"Второй"})
        addRow(*variant, 1500, name);
    const QTemporaryDir folder;
    const QString file = folder.filePath(QStringLiteral("000001.var"));
    ProjectCreateStruct wishes;
    variant->AskParam(wishes);
    const auto changed =
        createVariant({.templateName = QStringLiteral(TEMPLATES "/") + templateFor(wishes), .changed = variant.get()},
            wishes, &statementHost());
    changed->SaveToFile(file);
    const auto read = openVariant(file, &statementHost());
    for (const TProject *copy : {variant.get(), changed.get(), read.get()}) {
        QStringList names;
        for (const TFinLocalInpItem *row : balanceRow(*copy, 1500).subRows(4))
            names << row->GetFinItemName(4);
        EXPECT_EQ(names.join(u' '), QStringLiteral("прочие незавершенное строительство Первый Второй"));
    }
}

TEST_F(Years, CopiesKeepTheTotalAcrossForms)
{
    addRow(*variant, 1350, u"Прокат");
    variant->command([&] {
        for (const auto &[ident, value] : {std::pair(1100, 10), {1220, 500}, {1300, 70}, {1350, 8}, {1500, 30},
                 {2110, 40}, {2410, 25}, {2400, 60}, {4700, 718}})
            row(ident).SetData(2, 0, f(value));
    });
    auto &family = familyOf<TFinBalanceInputFamily>(*variant, 104);
    variant->command([&] { family.CopyAnyColToAnyCol(0, 1, 2, 3); }); // to the beginning of 2011
    EXPECT_EQ(row(3990).GetData(3, 1), f(718));
    EXPECT_EQ(row(6990).GetData(3, 1), f(718));
    EXPECT_EQ(row(1510).GetData(3, 1), f(70));
    EXPECT_EQ(row(1500).GetData(3, 1), f(100));
    variant->command([&] { family.CopyAnyColToAnyCol(1, 2, 3, 1); }); // and back into an older form
    EXPECT_EQ(row(3990).GetData(1, 2), f(718));
    EXPECT_EQ(row(1500).GetData(1, 2), f(30));
}

TEST(MovedVariant, HasItsValuesInTheRowsOfTheNewForm)
{
    const auto variant = factVariant(PeriodKind::Year, QDate(1999, 1, 1), QDate(2000, 1, 1)); // 1998 and 1999
    const auto value = [&](int family, int ident) {
        return requireRow(*variant, {family, family - 104, ident}).GetData(2, 0);
    };
    variant->command([&] {
        for (const auto &[ident, amount] : {std::pair(1300, 70), {1500, 30}, {3100, 5}, {2620, 45}, {4700, 150}})
            balanceRow(*variant, ident).SetData(2, 0, f(amount));
        for (const auto &[ident, amount] : {std::pair(900, 100), {1200, 11}, {1300, 4}, {1600, 7}})
            requireRow(*variant, {105, 1, ident}).SetData(2, 0, f(amount));
    });
    EXPECT_EQ(value(104, 3990), f(150));
    EXPECT_EQ(value(105, 1700), f(100));

    variant->ShiftByMonths(12 * 10); // into 2009: the forms of 2000 and 2007
    EXPECT_EQ(value(104, 3990), f(145));
    EXPECT_EQ(value(104, 4700), f(145)); // one line for the profit and the old loss
    EXPECT_EQ(value(104, 6990), f(145));
    EXPECT_EQ(value(105, 900), f(111));
    EXPECT_EQ(value(105, 1000), f(4));
    EXPECT_EQ(value(105, 1200), f(0));

    variant->ShiftByMonths(12 * 3); // into 2012
    EXPECT_EQ(value(104, 1510), f(70));
    EXPECT_EQ(value(104, 1500), f(100));
    EXPECT_EQ(value(104, 3990), f(145));
    variant->ShiftByMonths(-12 * 13); // and back to where it was
    EXPECT_EQ(value(104, 1500), f(30));
    EXPECT_EQ(value(104, 3990), f(145));
    EXPECT_EQ(value(104, 6990), f(145));
}

TEST_F(Years, TellsWhatDoesNotFitTogether)
{
    enter(2620, 3, 100);
    enter(4700, 3, 90);
    const auto &family = familyOf<TFinBalanceInputFamily>(*variant, 104);
    ASSERT_EQ(family.errors.GetCount(), 1);
    EXPECT_EQ(family.errors[0].Text, QStringLiteral("На 31.12.2011 актив и пассив баланса не равны: разница 10 руб."));
    enter(4700, 3, 100);
    EXPECT_EQ(family.errors.GetCount(), 0);

    enter(2620, 4, 80, 1); // the beginning of 2012
    enter(4700, 4, 100, 1);
    ASSERT_EQ(family.warnings.GetCount(), 1);
    EXPECT_EQ(family.warnings[0].DateIndex, 4);
    EXPECT_EQ(family.warnings[0].IdentNo, 2600);
    enter(2620, 3, 80);
    EXPECT_EQ(family.warnings.GetCount(), 0);
    enter(4600, 3, 30); // the form has one line for this and the next one
    enter(4700, 3, 70);
    EXPECT_EQ(family.warnings.GetCount(), 0);
    enter(4700, 3, 69);
    EXPECT_EQ(family.warnings.GetCount(), 1);
}

TEST_F(Years, ChangedCharacteristicsKeepRowsAndValues)
{
    TFinLocalInpItem &own = addRow(*variant, 2700, u"Недостачи");
    variant->command([&] { own.SetData(3, 0, f(42)); });
    ProjectCreateStruct wishes;
    variant->AskParam(wishes);
    wishes.ToTime = QDate(2015, 1, 1);
    wishes.FromTime = QDate(2011, 1, 1); // one year less at the beginning
    const auto changed =
        createVariant({.templateName = QStringLiteral(TEMPLATES "/") + templateFor(wishes), .changed = variant.get()},
            wishes, &statementHost());
    ASSERT_EQ(balanceRow(*changed, 2700).subRows(2).size(), 1u);
    EXPECT_EQ(balanceRow(*changed, 2700).subRows(2)[0]->GetFinItemName(2), QStringLiteral("Недостачи"));
    EXPECT_EQ(balanceRow(*changed, 3990).GetData(2, 0), f(42));
    EXPECT_EQ(balanceRow(*changed, 3990).GetData(3, 0), f(0));
}
