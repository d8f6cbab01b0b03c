#include "FamilyLists.h"

#include "model/objects/VariantContext.h"

namespace {

// Kinds of activity, a bit for each
enum : unsigned { None = 0, Production = 2, Trade = 4, Services = 8, Agriculture = 16, Other = 128, Simplified = 256, All = ~0u };

constexpr struct {
    const char *className;
    unsigned facts, plans; // of which activities
} families[] = {
    {"TServiceFamily", All, All},
    {"TFinBalanceInputFamily", All & ~Simplified, None},
    {"TFinPlanBalanceInputFamily", None, All},
    {"TFinReportInputFamily", All & ~Simplified, All},
    {"TFinReportAddInputFamily", All & ~Simplified, None},
    {"TFinStocksInputFamily", All & ~Simplified, None},
    {"TFinLocalDopInFamily", All & ~Simplified, None},
    {"TFinLocalIncomeAndExpensesInFamily", Simplified, None},
    {"TFinLocalPropertyInFamily", Simplified, None},
    {"TFinLocalReportOutFamily", All & ~Simplified, All},
    {"TFinLocalBalanceDataFamily", None, All},
    {"TFinLocalBalanceOutFamily", All & ~Simplified, All},
};

} // namespace

std::vector<const char *> familiesOf(const VariantContext &variant)
{
    const int kind = variant.GetEntType();
    const bool named = (kind >= 1 && kind <= 4) || (kind == 8 && variant.GetIsFact());
    const unsigned activity = named ? 1u << kind : unsigned(Other);
    std::vector<const char *> names;
    for (const auto &family : families) {
        if ((variant.GetIsFact() ? family.facts : family.plans) & activity)
            names.push_back(family.className);
    }
    return names;
}
