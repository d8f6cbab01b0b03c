#pragma once

#include "StatementVariant.h"

#include "model/economy/RowEdits.h"
#include "model/economy/RowSeries.h"
#include "model/economy/expenses/ExpensesItem.h"
#include "model/economy/resources/MaterialCodes.h"
#include "model/names/CostRows.h"
#include "model/names/Options.h"
#include "model/plan/products/PlanProductItem.h"

using Numbers = std::vector<double>; // of periods 1, 2, ... unless another first period is given

inline Fixed number(double value) { return Fixed::fromReal(value).value(); }

struct PlanShape {
    PeriodKind kind = PeriodKind::Quarter;
    int periods = 4;
    QDate start = QDate(2013, 1, 1);
    int activity = ProjectCreateStruct::Production;
    QString options = {}; // letters, besides those of every new plan
    int scaleId = 0; // of the money unit: 0 for roubles, 3 for thousands

    PlanShape underFarmTax() const // agriculture that pays the single tax in place of the general ones
    {
        PlanShape farm = *this;
        farm.activity = ProjectCreateStruct::Agriculture;
        farm.options += QChar::fromLatin1(Option::AgriculturalTax);
        return farm;
    }

    // Changes only what a shape says.
    void applyTo(ProjectCreateStruct &wishes) const
    {
        const int months = monthsPerPeriod(kind);
        wishes.EntType = wishes.ActivityCode = activity;
        wishes.TimeType = kind;
        wishes.FromTime = start.addMonths(months);
        wishes.ToTime = start.addMonths(months * periods);
        wishes.FlagLetters = options;
        wishes.ScaleID = scaleId;
        wishes.ScaleValue = std::pow(10, scaleId);
    }
};

// A plan from the real templates, entered and read as a user would: each entry is one command, so the plan is
// calculated after it.
class TestPlan {
public:
    explicit TestPlan(const PlanShape &shape = {})
    {
        ProjectCreateStruct wishes{.PlanKind = ProjectCreateStruct::Plan, .PrjName = QStringLiteral("План")};
        shape.applyTo(wishes);
        plan = created(wishes, nullptr);
    }
    explicit TestPlan(Owned<TProject> made) : plan(std::move(made)) { }

    TProject &operator*() const { return *plan; }
    TProject *operator->() const { return plan.get(); }
    TVyrItem &row(RowKey key) const { return requireRow(*plan, key); }
    template<class Row> Row &same(const Row &other) const // as that of another plan
    {
        return dynamic_cast<Row &>(row({other.GetFamily()->GetFamilyNo(), other.GetGroupNo(), other.GetIdentNo()}));
    }

    // Values

    static void enter(TVyrItem &target, int code, const Numbers &values, int firstPeriod = 1)
    {
        dynamic_cast<TProject &>(*target.variant()).command([&] {
            for (int period = firstPeriod; double value : values)
                target.SetData(period++, code, number(value));
        });
    }
    void enter(RowKey key, int code, const Numbers &values, int firstPeriod = 1) const
    {
        enter(row(key), code, values, firstPeriod);
    }
    Numbers always(double value) const { return Numbers(std::size_t(plan->periods().lastIndex()), value); }

    static Numbers amounts(const TVyrItem &source, int code = 0)
    {
        Numbers values;
        for (int period = 1; period <= source.lastPeriod(); ++period)
            values.push_back(double(source.GetData(period, code).toReal()));
        return values;
    }
    Numbers amounts(RowKey key, int code = 0) const { return amounts(row(key), code); }

    // Rows

    template<class Row = TVyrItem> Row &add(TVyrItem &parent, const char *className, const ItemParams &params) const
    {
        TVyrItem *added = nullptr;
        plan->command([&] { added = &insertRow(parent, QString::fromLatin1(className), params); });
        return dynamic_cast<Row &>(*added);
    }
    template<class Row = TVyrItem> Row &add(RowKey parent, const char *className, const ItemParams &params) const
    {
        return add<Row>(row(parent), className, params);
    }
    TPlanProductItem &addProduct(const char *name, EcoSet flags = {}, Valuation valuation = Valuation::None,
        TVyrItem *group = nullptr, std::uint32_t options = 0) const
    {
        return add<TPlanProductItem>(group ? *group : row(RevenueRow::Total), TPlanProductItem::ClassName,
            {.name = QString::fromUtf8(name),
                .flags = flags.with({EcoFlag::CommonUnit}),
                .options = options,
                .valuation = int(valuation),
                .vatRate = Fixed::whole(18)});
    }
    TVyrItem &addMaterial(const char *name, RowKey group = CostRow::RawMaterials) const
    {
        return add(group, "TMatResourcesItem",
            {.name = QString::fromUtf8(name),
                .flags = EcoSet{EcoFlag::Leaf, EcoFlag::Material, EcoFlag::CommonUnit},
                .vatRate = Fixed::whole(18)});
    }
    TVyrItem &addStaff(RowKey group = CostRow::DirectWages) const
    {
        return add(group, group == CostRow::DirectWages ? "TVarExpenseItem" : "TExpensesItem",
            {.name = QStringLiteral("Работники"),
                .flags = EcoSet{EcoFlag::Leaf, EcoFlag::Staff, EcoFlag::OutsideVatBase, EcoFlag::AtEndOfInterval,
                    EcoFlag::CommonUnit}});
    }

    // Production

    static void sell(TPlanProductItem &product, const Numbers &made, const Numbers &sold, const Numbers &prices)
    {
        enter(product, ProductCode::Produced, made);
        enter(product, ProductCode::OnlyCustomerQuantity, sold);
        enter(product, ProductCode::OnlyCustomerPrice, prices);
    }
    static void buy(TVyrItem &material, const Numbers &quantities, const Numbers &prices)
    {
        enter(material, Material::OnlySupplierQuantity, quantities);
        enter(material, Material::OnlySupplierPrice, prices);
    }
    void setOverheads(const Numbers &values) const { enter(CostRow::ThirdPartyServices, EcoCode::Sum, values); }
    static void setOpeningStock(TVyrItem &stock, double quantity, double value)
    {
        const auto *product = dynamic_cast<const TPlanProductItem *>(&stock);
        enter(stock, product ? int(ProductCode::Stock) : int(Material::StockQuantity), {quantity}, 0);
        enter(stock,
            !product                       ? int(Material::StockSum)
                : product->IsSemiProduct() ? ProductCode::SemiCost
                                           : ProductCode::StockValue,
            {value}, 0);
    }

    // Of a material, of wages or of a product that goes into others.
    static NormList &normsOf(TVyrItem &resource)
    {
        auto *product = dynamic_cast<TPlanProductItem *>(&resource);
        return product ? *product->consumers() : *dynamic_cast<TExpensesItem &>(resource).MasterList();
    }
    Norm &enterNorms(TVyrItem &resource, TVyrItem &product, const Numbers &values) const
    {
        Norm *norm = nullptr;
        plan->command([&] {
            norm = &normsOf(resource).ensure(product);
            for (int period = 0; double value : values)
                norm->SetValue(++period, NormValue::Entered, value);
        });
        return *norm;
    }
    Norm &setNorm(TVyrItem &resource, TVyrItem &product, double value) const // for all periods
    {
        return enterNorms(resource, product, always(value));
    }
    void setConsumption(Norm &norm, int period, double amount) const
    {
        plan->command([&] { norm.SetValue(period, NormValue::UsedQuantity, amount); });
    }

    // Errors and warnings of all families, as "number period: text".
    std::vector<std::string> problems() const { return problems(*plan); }
    static std::vector<std::string> problems(const TProject &project)
    {
        std::vector<std::string> texts;
        for (const TFamily *family : project.families()) {
            for (const TErrorList *list : {&family->errors, &family->warnings}) {
                for (const TErrorItem &problem : *list)
                    texts.push_back(QStringLiteral("%1 %2: %3")
                            .arg(problem.MessageID)
                            .arg(problem.DateIndex)
                            .arg(problem.Text)
                            .toStdString());
            }
        }
        return texts;
    }
    std::vector<int> problemNumbers(std::initializer_list<int> families = {Family::Revenue, Family::Costs}) const
    {
        std::vector<int> numbers;
        for (int family : families) {
            for (const TErrorList *list : {&plan->family(family)->errors, &plan->family(family)->warnings})
                std::ranges::transform(*list, std::back_inserter(numbers), &TErrorItem::MessageID);
        }
        std::ranges::sort(numbers);
        return numbers;
    }

    // Other variants

    TestPlan reopened() const { return TestPlan(savedAndOpened(*plan)); }

    // As the command that changes a variant's characteristics makes it. The plan keeps its options, but whether it pays
    // the farm tax, and how that writes off assets, is what the shape says.
    TestPlan changedTo(const PlanShape &shape) const
    {
        ProjectCreateStruct wishes;
        plan->AskParam(wishes);
        shape.applyTo(wishes);
        OptionLetters letters = plan->options;
        letters.reset(Option::AgriculturalTax).reset(Option::AutomaticWriteOff);
        wishes.FlagLetters = textOf(letters | lettersOf(shape.options));
        return TestPlan(created(wishes, plan.get()));
    }

protected:
    static Owned<TProject> created(const ProjectCreateStruct &wishes, const TProject *changed)
    {
        return createVariant({.templateName = QStringLiteral(TEMPLATES "/") + templateFor(wishes), .changed = changed},
            wishes, &statementHost());
    }

    Owned<TProject> plan;
};

// A row's values of all planned periods, to the kopeck; those that are not given are 0.
inline testing::AssertionResult holds(const TVyrItem &row, int code, const Numbers &expected, int firstPeriod = 1)
{
    for (int period = 1; period <= row.lastPeriod(); ++period) {
        const std::size_t place = std::size_t(period - firstPeriod);
        const double wanted = place < expected.size() ? expected[place] : 0;
        const double found = double(row.GetData(period, code).toReal());
        if (std::abs(found - wanted) > 0.00501)
            return testing::AssertionFailure()
                << "period " << period << ": " << std::to_string(found) << ", not " << std::to_string(wanted);
    }
    return testing::AssertionSuccess();
}

// For figures that were worked out by hand and rounded.
inline testing::AssertionResult areNear(const Numbers &actual, const Numbers &expected, double tolerance = 0.01)
{
    const auto near = [tolerance](double a, double b) { return std::abs(a - b) <= tolerance; };
    if (std::ranges::equal(actual, expected, near))
        return testing::AssertionSuccess();
    return testing::AssertionFailure() << testing::PrintToString(actual) << " instead of "
                                       << testing::PrintToString(expected);
}
