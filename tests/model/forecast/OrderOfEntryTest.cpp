#include "PlanValues.h"
#include "Seeds.h"
#include "tests/model/TestPlan.h"

#include "model/problems/ProblemTable.h"

#include <random>

// The same entries give the same plan, in whatever order they are typed and whatever is calculated, saved and opened in
// between.

namespace {

// What is typed into one cell: of a row, or of the norm by which a product uses it.
struct Typed {
    RowKey row;
    std::optional<RowKey> product;
    int code, period;
    double value;
    std::optional<std::size_t> opener; // the entry that opens this cell for typing
};

// Of norm and consumption: where a percentage stays in progress, only one is typed.
void typeTheOther(TVyrItem &resource)
{
    constexpr EcoSet flag{EcoFlag::EntersWorkInProgress};
    dynamic_cast<TProject &>(*resource.variant()).command([&] {
        resource.SetEcoFlags(flag, !resource.HasEcoFlag(EcoFlag::EntersWorkInProgress));
    });
}

// Products of all kinds with the rows that they need, and all that one could type there.
class PlanOfProducts {
public:
    explicit PlanOfProducts(std::uint32_t seed) : m_random(seed)
    {
        m_plan->SetCostSharing(oneOf({CostSharing::Materials, CostSharing::DirectCosts, CostSharing::Output}));
        for (const char *name : {"Корпус", "Насос", "Станция"})
            addProduct(name);
        for (const char *name : {"Сталь", "Краска"}) // each has a norm for every product
            addMaterial(name);
        m_resources.push_back(&m_plan.addStaff());
        for (int period = 1; period <= last(); ++period)
            enter(m_plan.row(CostRow::ThirdPartyServices), EcoCode::Sum, period, between(100, 900));
        for (TVyrItem *resource : m_resources) {
            if (between(0, 3) == 0)
                m_plan->command([&] { resource->SetEcoFlags({EcoFlag::EntersWorkInProgress}, true); });
        }
        for (TPlanProductItem *product : m_products)
            enterProduct(*product);
        for (TVyrItem *resource : m_resources) {
            for (const auto &norm : TestPlan::normsOf(*resource))
                enterNorm(*norm);
        }
    }

    TestPlan empty() const { return m_plan.reopened(); }

    // Some commands hold several entries, some cells first get another value, some plans are saved and opened, and now
    // and then the user is about to type the other figure.
    TestPlan typedInAnyOrder()
    {
        const std::vector<Typed> entries = shuffled();
        auto plan = std::make_unique<TestPlan>(empty());
        for (std::size_t done = 0; done < entries.size();) {
            const std::size_t count = std::min(entries.size() - done, std::size_t(between(1, 6)));
            const auto some = std::span(entries).subspan(done, count);
            if (between(0, 5) == 0)
                type(*plan, some, between(2, 3));
            if (between(0, 15) == 0)
                plan = std::make_unique<TestPlan>(plan->reopened());
            type(*plan, some);
            if (between(0, 15) == 0) {
                TVyrItem &resource = plan->same(*m_resources[std::size_t(between(0, int(m_resources.size()) - 1))]);
                for (int times = 0; times < 2; ++times)
                    typeTheOther(resource);
            }
            done += count;
        }
        return std::move(*plan);
    }

    const std::vector<TVyrItem *> &resources() const { return m_resources; }

    // Norms for the whole output tell what an opening stock is made of if nothing is made in the first period. Those
    // that follow from the consumption don't, until it is the norms that are typed.
    static bool explainsStocksOnlyWhenTyped(TVyrItem &resource)
    {
        const NormList &norms = TestPlan::normsOf(resource);
        return norms.entry() == Entry::Volume && std::ranges::any_of(norms, [](const auto &norm) {
            return norm->result() == Norm::Result::Norm && norm->volume(1) <= 0;
        });
    }

private:
    int between(int least, int most) { return least + int(m_random() % std::uint32_t(most - least + 1)); }
    template<class Choice> Choice oneOf(std::initializer_list<Choice> choices)
    {
        return choices.begin()[between(0, int(choices.size()) - 1)];
    }
    int last() const { return m_plan->periods().lastIndex(); }

    void addMaterial(const char *name)
    {
        const Entry way = oneOf({Entry::Unit, Entry::Unit, Entry::Volume});
        TVyrItem &material = m_plan.add(CostRow::RawMaterials, "TMatResourcesItem",
            {.name = QString::fromUtf8(name),
                .flags = EcoSet{EcoFlag::Leaf, EcoFlag::Material, EcoFlag::CommonUnit, EcoFlag::OwnEntry},
                .entry = way,
                .vatRate = Fixed::whole(18)});
        m_resources.push_back(&material);
        for (int period = 1; period <= last(); ++period) {
            enter(material, Material::OnlySupplierQuantity, period, between(40000, 50000));
            enter(material, Material::OnlySupplierPrice, period, between(5, 9));
        }
    }

    void addProduct(const char *name)
    {
        const EcoSet byPercent{EcoFlag::WorkInProgress, EcoFlag::WorkInProgressByPercent};
        EcoSet flags = oneOf<EcoSet>({byPercent, byPercent, byPercent, {EcoFlag::WorkInProgress}, {}});
        if (m_products.empty() && between(0, 1) == 0)
            flags = flags.with({EcoFlag::SemiProduct});
        TPlanProductItem &product = m_plan.addProduct(name, flags, Valuation(between(1, 3)));
        if (!m_products.empty() && m_products.front()->IsSemiProduct())
            m_plan->command([&] { m_products.front()->consumers()->ensure(product); });
        m_products.push_back(&product);
        if (product.IsSemiProduct())
            m_resources.push_back(&product);
    }

    std::vector<Typed> shuffled()
    {
        std::vector<std::size_t> order(m_entries.size());
        std::iota(order.begin(), order.end(), 0);
        std::ranges::shuffle(order, m_random);
        std::vector<bool> isTyped(order.size());
        std::vector<Typed> entries;
        const auto add = [&](std::size_t index) {
            if (!isTyped[index])
                entries.push_back(m_entries[index]);
            isTyped[index] = true;
        };
        for (std::size_t index : order) {
            if (const auto opener = m_entries[index].opener)
                add(*opener);
            add(index);
        }
        return entries;
    }

    void enter(const TVyrItem &row, int code, int period, double value)
    {
        m_entries.push_back({keyOf(row), std::nullopt, code, period, value, std::nullopt});
    }
    void enter(const Norm &norm, int code, int period, double value, std::optional<std::size_t> opener = {})
    {
        m_entries.push_back({keyOf(norm.resource()), keyOf(norm.product()), code, period, value, opener});
    }
    std::optional<std::size_t> find(const TVyrItem &row, int code, int period) const
    {
        const auto found = std::ranges::find_if(m_entries, [&](const Typed &entry) {
            return entry.row == keyOf(row) && !entry.product && entry.code == code && entry.period == period;
        });
        return found == m_entries.end() ? std::nullopt : std::optional(std::size_t(found - m_entries.begin()));
    }
    static RowKey keyOf(const TVyrItem &row) { return row.id().in(row.GetFamily()->GetFamilyNo()); }

    void enterProduct(TPlanProductItem &product)
    {
        for (int period = 1; period <= last(); ++period) {
            const int percent = oneOf({0, 10, 10, 25, 100});
            const bool isIdle = between(0, 5) == 0 || (product.hasWipByPercent() && percent == 100);
            enter(product, ProductCode::Produced, period, isIdle ? 0 : between(80, 120));
            if (product.hasWipByPercent())
                enter(product, ProductCode::WipPercent, period, percent);
            enter(product, ProductCode::OnlyCustomerQuantity, period, between(10, 20));
            enter(product, ProductCode::OnlyCustomerPrice, period, between(5000, 9000));
        }
        enter(product, ProductCode::Stock, 0, between(200, 300));
        enter(product, product.IsSemiProduct() ? ProductCode::SemiCost : ProductCode::StockValue, 0, 90000);
        if (product.HasWIP() && between(0, 2) > 0)
            enter(product, ProductCode::InProgress, 0, between(20000, 50000));
    }

    void enterNorm(const Norm &norm)
    {
        const TVyrItem &product = norm.product();
        const double size = norm.list().entry() == Entry::Unit ? 1 : 100;
        const bool isByPercent = norm.HasWIP() && static_cast<const TPlanProductItem &>(product).hasWipByPercent(),
                   isResult = isByPercent && norm.resource().HasEcoFlag(EcoFlag::EntersWorkInProgress);
        for (int period = 1; period <= last(); ++period) {
            const auto percent = find(product, ProductCode::WipPercent, period),
                       opening = period == 1 ? find(product, ProductCode::InProgress, 0) : std::nullopt;
            const bool keepsAll = isByPercent && m_entries[*percent].value == 100;
            if (!isResult)
                enter(norm, NormValue::Entered, period, keepsAll ? 0 : between(2, 5) * size);
            const auto opener = keepsAll ? percent : opening;
            if (!norm.HasWIP() || (isByPercent && !isResult && (!opener || between(0, 1) == 0)))
                continue;
            enter(norm, NormValue::UsedQuantity, period, between(0, 6) * 100,
                isByPercent && !isResult ? opener : std::nullopt);
        }
        if (norm.HasWIP() && between(0, 3) == 0)
            enter(norm, NormValue::OpeningInProgress, 0, between(0, 3) * 10);
    }

    static void type(const TestPlan &plan, std::span<const Typed> entries, double factor = 1)
    {
        plan->command([&] {
            for (const Typed &entry : entries) {
                TVyrItem &row = plan.row(entry.row);
                if (entry.product)
                    TestPlan::normsOf(row)
                        .find(plan.row(*entry.product))
                        ->SetValue(entry.period, entry.code, entry.value * factor);
                else
                    row.SetData(entry.period, entry.code, number(entry.value * factor));
            }
        });
    }

    TestPlan m_plan;
    std::mt19937 m_random;
    std::vector<TVyrItem *> m_resources;
    std::vector<TPlanProductItem *> m_products;
    std::vector<Typed> m_entries;
};

} // namespace

TEST(OrderOfEntry, IsAllTheSame)
{
    for (std::uint32_t seed : seeds(12)) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        PlanOfProducts random(seed);
        const TestPlan first = random.typedInAnyOrder(), second = random.typedInAnyOrder();
        ASSERT_TRUE(PlanValues(*first).areValuesOf(PlanValues(*second), PlanValues::LastDigit));
        std::vector<std::string> problems = first.problems(), others = second.problems();
        std::ranges::sort(problems);
        std::ranges::sort(others);
        EXPECT_EQ(problems, others);
    }
}

TEST(OrderOfEntry, ChoosingWhatIsTypedChangesNothing)
{
    std::size_t checked = 0;
    const auto all = seeds(12);
    for (std::uint32_t seed : all) {
        PlanOfProducts random(seed);
        const TestPlan plan = random.typedInAnyOrder();
        if (std::ranges::count(plan.problemNumbers(), Problem::WipConsumptionNegative.number) > 0)
            continue; // the percentage can't come true
        if (std::ranges::any_of(random.resources(),
                [&plan](auto *row) { return PlanOfProducts::explainsStocksOnlyWhenTyped(plan.same(*row)); }))
            continue;
        ++checked;
        const PlanValues before(*plan);
        for (int times = 1; times <= 3; ++times) {
            for (const TVyrItem *resource : random.resources()) {
                typeTheOther(plan.same(*resource));
                ASSERT_TRUE(before.areValuesOf(PlanValues(*plan), PlanValues::LastDigit))
                    << "seed " << seed << ", " << resource->GetName().toStdString();
            }
        }
    }
    EXPECT_GE(checked, all.size() / 4) << "too many contradict themselves";
}

// Also where they contradict each other, and whatever else is typed meanwhile.
TEST(OrderOfEntry, LookingAtTheOtherFigureLeavesTheTypedOnes)
{
    for (std::uint32_t seed : seeds(12)) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        PlanOfProducts random(seed);
        const TestPlan plan = random.typedInAnyOrder(), same = plan.reopened();
        const auto typeTheOthers = [&] {
            for (const TVyrItem *resource : random.resources())
                typeTheOther(plan.same(*resource));
        };
        typeTheOthers();
        for (const TestPlan *changed : {&plan, &same})
            changed->setOverheads(changed->always(700));
        typeTheOthers();
        ASSERT_TRUE(PlanValues(*same).areValuesOf(PlanValues(*plan), PlanValues::LastDigit));
    }
}
