#include "tests/model/StatementVariant.h"

namespace {

struct Line {
    int code, value;
};

// One enterprise, as the official forms of different years ask for its figures. Deductions are entered positive.
struct Form {
    const char *name;
    QDate lastDay;
    std::vector<Line> balance, balanceTotals, report, reportTotals;
};

void PrintTo(const Form &form, std::ostream *out) { *out << form.name; }

const Form forms[] = {
    {"2000", QDate(2002, 12, 31),
        {{110, 120}, {121, 300}, {122, 5400}, {130, 640}, {135, 75}, {140, 210}, {150, 35}, {211, 1450}, {212, 20},
            {213, 380}, {214, 910}, {215, 140}, {216, 55}, {217, 15}, {220, 260}, {231, 90}, {234, 40}, {235, 10},
            {241, 1180}, {243, 60}, {244, 5}, {245, 230}, {246, 95}, {251, 100}, {252, 12}, {253, 38}, {261, 3},
            {262, 410}, {263, 27}, {264, 10}, {270, 18}, {410, 1000}, {420, 2750}, {431, 50}, {432, 100}, {440, 65},
            {450, 30}, {460, 1240}, {465, 90}, {470, 520}, {475, 15}, {511, 1500}, {512, 250}, {520, 45}, {611, 800},
            {612, 200}, {621, 1930}, {622, 110}, {623, 40}, {624, 210}, {625, 95}, {626, 330}, {627, 480}, {628, 120},
            {630, 25}, {640, 60}, {650, 70}, {660, 423}},
        {{120, 5700}, {190, 6780}, {210, 2970}, {230, 140}, {240, 1570}, {250, 150}, {260, 450}, {290, 5558},
            {300, 12338}, {430, 150}, {490, 5650}, {510, 1750}, {590, 1795}, {610, 1000}, {620, 3315}, {690, 4893},
            {700, 12338}},
        {{10, 9800}, {20, 6900}, {30, 420}, {40, 610}, {60, 15}, {70, 230}, {80, 8}, {90, 340}, {100, 410}, {120, 95},
            {130, 120}, {150, 380}, {170, 6}, {180, 14}},
        {{29, 2900}, {50, 1870}, {140, 1568}, {160, 1188}, {190, 1180}}},
    {"2004", QDate(2005, 12, 31),
        {{110, 120}, {120, 5700}, {130, 640}, {135, 75}, {140, 210}, {145, 44}, {150, 35}, {211, 1450}, {212, 20},
            {213, 380}, {214, 910}, {215, 140}, {216, 55}, {217, 15}, {220, 260}, {230, 140}, {231, 90}, {240, 1570},
            {241, 1180}, {250, 138}, {260, 450}, {270, 18}, {410, 1000}, {411, 12}, {420, 2750}, {431, 50}, {432, 100},
            {470, 1655}, {510, 1750}, {515, 31}, {520, 45}, {610, 1000}, {621, 1930}, {622, 210}, {623, 95}, {624, 330},
            {625, 750}, {630, 25}, {640, 60}, {650, 70}, {660, 531}},
        {{190, 6824}, {210, 2970}, {290, 5546}, {300, 12370}, {430, 150}, {490, 5543}, {590, 1826}, {620, 3315},
            {690, 5001}, {700, 12370}},
        {{10, 9800}, {20, 6900}, {30, 420}, {40, 610}, {60, 15}, {70, 230}, {80, 8}, {90, 340}, {100, 410}, {120, 95},
            {130, 120}, {141, 30}, {142, 12}, {150, 380}},
        {{29, 2900}, {50, 1870}, {140, 1568}, {190, 1206}}},
    {"2011", QDate(2011, 9, 30),
        {{1110, 120}, {1120, 33}, {1130, 5700}, {1140, 75}, {1150, 210}, {1160, 44}, {1170, 675}, {1210, 2970},
            {1220, 260}, {1230, 1710}, {1240, 138}, {1250, 450}, {1260, 18}, {1310, 1000}, {1320, 12}, {1340, 400},
            {1350, 2350}, {1360, 150}, {1370, 1655}, {1410, 1750}, {1420, 31}, {1430, 5}, {1450, 45}, {1510, 1000},
            {1520, 3340}, {1530, 60}, {1540, 70}, {1550, 559}},
        {{1100, 6857}, {1200, 5546}, {1600, 12403}, {1300, 5543}, {1400, 1831}, {1500, 5029}, {1700, 12403}},
        {{2110, 9800}, {2120, 6900}, {2210, 420}, {2220, 610}, {2310, 8}, {2320, 15}, {2330, 230}, {2340, 435},
            {2350, 530}, {2410, 380}, {2421, 21}, {2430, -12}, {2450, 30}, {2460, -7}, {2510, 100}, {2520, -40}},
        {{2100, 2900}, {2200, 1870}, {2300, 1568}, {2400, 1199}, {2500, 1259}}},
    {"2012", QDate(2012, 12, 31),
        {{1110, 120}, {1120, 20}, {1130, 6}, {1140, 7}, {1150, 5700}, {1160, 75}, {1170, 210}, {1180, 44}, {1190, 675},
            {1210, 2970}, {1220, 260}, {1230, 1710}, {1240, 138}, {1250, 450}, {1260, 18}, {1310, 1000}, {1320, 12},
            {1340, 400}, {1350, 2350}, {1360, 150}, {1370, -1655}, {1410, 1750}, {1420, 31}, {1430, 5}, {1450, 45},
            {1510, 1000}, {1520, 3340}, {1530, 60}, {1540, 70}, {1550, 3869}},
        {{1100, 6857}, {1200, 5546}, {1600, 12403}, {1300, 2233}, {1400, 1831}, {1500, 8339}, {1700, 12403}},
        {{2110, 9800}, {2120, 6900}, {2210, 420}, {2220, 610}, {2330, 2230}, {2350, 530}, {2410, 0}, {2430, 12},
            {2450, -30}},
        {{2100, 2900}, {2200, 1870}, {2300, -890}, {2400, -908}, {2500, -908}}},
};

class Statements : public testing::TestWithParam<Form> { };

} // namespace

TEST_P(Statements, AddUpToTheKopeck)
{
    const Form &form = GetParam();
    const QDate end = form.lastDay.addDays(1);
    const auto variant = factVariant(PeriodKind::Quarter, end.addMonths(-3), end);
    const int period = variant->periods().lastIndex();
    const struct {
        int group;
        const std::vector<Line> &entered, &totals;
    } statements[] = {{0, form.balance, form.balanceTotals}, {1, form.report, form.reportTotals}};
    const Fixed kopeck = Fixed::fromRaw(10100); // the second column holds 1.01 of the first

    variant->command([&] {
        for (const auto &[group, entered, totals] : statements) {
            for (const Line &l : entered) {
                TFinLocalInpItem &row = line(*variant, group, l.code, period);
                EXPECT_TRUE(row.CanStoreValue(period, 0)) << l.code;
                row.SetData(period, 0, Fixed::whole(l.value));
                row.SetData(period, 1, Fixed::whole(l.value) * kopeck);
            }
        }
    });
    for (int view : {0, 1, 2}) { // how much detail the balance sheet shows is no matter of values
        variant->SetBalanceViewType(view);
        variant->command([&] { variant->ParseFamilies(); });
        for (const auto &[group, entered, totals] : statements) {
            for (const auto *lines : {&entered, &totals}) {
                for (const Line &l : *lines) {
                    const TVyrItem &row = line(*variant, group, l.code, period);
                    EXPECT_EQ(row.GetData(period, 0), Fixed::whole(l.value)) << l.code;
                    EXPECT_EQ(row.GetData(period, 1), Fixed::whole(l.value) * kopeck) << l.code;
                }
            }
        }
    }
    EXPECT_EQ(variant->family(104)->errors.GetCount(), 0);
}

INSTANTIATE_TEST_SUITE_P(Of, Statements, testing::ValuesIn(forms), testing::PrintToStringParamName());

TEST(Statements, UnderTheSimplifiedTaxThePropertyEqualsItsSources)
{
    constexpr int Cash = 2400, OwnMeans = 4000;
    const auto variant = newVariant(
        true, ProjectCreateStruct::SimplifiedTaxation, PeriodKind::Quarter, QDate(2012, 1, 1), QDate(2012, 7, 1));
    const TFamily &statement = *variant->family(Family::Property);
    const auto enter = [&](int ident, int amount) {
        variant->command([&] {
            requireRow(*variant, {Family::Property, StatementGroup::Property, ident})
                .SetData(1, 0, Fixed::whole(amount));
        });
    };
    enter(Cash, 300);
    enter(OwnMeans, 301);
    ASSERT_EQ(statement.errors.GetCount(), 1);
    EXPECT_EQ(statement.errors[0].DateIndex, 1);
    enter(Cash, 301);
    EXPECT_EQ(statement.errors.GetCount(), 0);
}
