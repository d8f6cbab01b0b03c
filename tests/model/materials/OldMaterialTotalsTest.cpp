#include "tests/model/OldRows.h"
#include "tests/model/TestPlan.h"

#include <QScopedValueRollback>

// A group of materials from the bytes of older files.

TEST(OldMaterialGroups, HaveTheirSettingsFromTheVersionThatBroughtThem)
{
    constexpr struct {
        int version, columns;
        std::optional<Entry> entry; // none: the variant's
        bool inMoney;
    } cases[] = {{8, 18, std::nullopt, false}, {10, 18, Entry::Volume, false}, {18, 20, Entry::Whole, false},
        {19, 20, Entry::Volume, true}};
    for (const auto &old : cases) {
        SCOPED_TRACE(old.version);
        const TestPlan works({.periods = 1});
        const auto more = [&old](TagWriter &out) {
            if (old.version == 10)
                out.WriteString(u"Код");
            if (old.entry)
                out.WriteInteger(int(*old.entry));
            if (old.inMoney)
                out.WriteBoolean(true);
        };
        TagWriter out;
        writeOldRow(
            out, {"TSumMatExpensesItem", CostRow::Fuel, CostRow::Direct, {}, 70, old.columns, more}, old.version, 1);

        const QScopedValueRollback opened(works->formatVersion, old.version);
        TagReader reader(out.bytes());
        reader.ReadString();
        auto &fuel = dynamic_cast<TExpensesItem &>(works.row(CostRow::Fuel));
        fuel.LoadFromStream(reader);
        EXPECT_EQ(reader.left(), 0);
        EXPECT_EQ(fuel.GetData(1, Material::UsedSum), number(70));
        EXPECT_EQ(fuel.GetInTotal(), old.entry.value_or(Entry(works->GetInTotal())));
        EXPECT_EQ(fuel.NormsInMoney(), old.inMoney);
    }
}
