#include "AnyWindow.h"

#include "app/Command.h"
#include "model/economy/RowEdits.h"
#include "model/economy/resources/MaterialCodes.h"
#include "model/names/CostRows.h"
#include "model/partners/PartnerItem.h"
#include "model/partners/PartnersFamily.h"
#include "model/plan/products/PlanProductItem.h"
#include "model/session/ViewKinds.h"

#include <QTabBar>

using namespace Qt::StringLiterals;

// The windows that no menu lists: a button of another window opens each.

namespace {

enum class Enterprise { Statements, Factory, Exporter, Farm, Shop, Workshop };

struct Way {
    const char *name;
    int kind;
    Enterprise enterprise;
    int first; // a menu opens it
    std::vector<const char16_t *> buttons;
};
void PrintTo(const Way &way, std::ostream *out) { *out << way.name; }

#define TO(view) #view, View::view

using enum Enterprise;
const Way ways[] = {
    {TO(BalanceAdditions), Statements, View::Balance, {u"Доп."}},
    {TO(ReportAdditions), Statements, View::Report, {u"Доп."}},
    {TO(Budget), Statements, View::CashFlow, {u"Бюджет"}},

    {TO(SemiProductNorms), Factory, View::Production, {u"Рп"}},
    {TO(WorkInProgress), Factory, View::Production, {u"%"}},
    {TO(ProductCustomers), Factory, View::Production, {u"Покупатели"}},
    {TO(ProductCustomerSales), Factory, View::Sales, {u"Покупатели"}},
    {TO(CustomerExcise), Factory, View::Sales, {u"Акцизы"}},
    {TO(ProductExportDuties), Exporter, View::Sales, {u"Покупатели", u"Пошлины"}},
    {TO(MaterialNorms), Factory, View::Materials, {u"Нормы"}},
    {TO(MaterialSuppliers), Factory, View::Materials, {u"Поставщики"}},
    {TO(MaterialSupplierPurchases), Factory, View::Materials, {u"Поставщики"}},
    {TO(MaterialExcise), Factory, View::Materials, {u"Акцизы"}},
    {TO(SupplierExcise), Factory, View::Materials, {u"Акцизы", u"Поставщики"}},
    {TO(MaterialCustoms), Exporter, View::Materials, {u"Поставщики", u"Таможня"}},
    {TO(VariableCostNorms), Factory, View::Staff, {u"Нормы"}},
    {TO(AssetSuppliers), Factory, View::Investments, {u"Поставщики"}},
    {TO(AssetCustoms), Exporter, View::Investments, {u"Поставщики", u"Таможня"}},
    {TO(OwnMeans), Factory, View::OwnMeansInvested, {u"На начало"}},
    {TO(Rates), Factory, View::Taxes, {u"Доп."}},
    {TO(TaxesByBudget), Factory, View::Taxes, {u"Бюджеты"}},
    {TO(Contributions), Factory, View::Taxes, {u"Взносы"}},
    {TO(OilSections), Factory, View::Taxes, {u"Нефть"}},
    {TO(VatCorrection), Factory, View::PaymentTerms, {u"НДС"}},
    {TO(Debtors), Factory, View::Receivables, {u"Дебиторы"}},
    {TO(Creditors), Factory, View::Payables, {u"Кредиторы"}},

    {TO(FarmTaxBase), Farm, View::Taxes, {u"ЕСХН"}},
    {TO(AssetWriteOff), Farm, View::Depreciation, {u"ОС"}},

    {TO(GoodsLosses), Shop, View::Goods, {u"Потери"}},
    {TO(GoodsCustomers), Shop, View::Goods, {u"Покупатели"}},
    {TO(GoodsSuppliers), Shop, View::Goods, {u"Поставщики"}},
    {TO(GoodsCustomerSales), Shop, View::GoodsSales, {u"Покупатели"}},
    {TO(GoodsSalePayments), Shop, View::GoodsSales, {u"Покупатели", u"Платежи"}},
    {TO(GoodsSupplierPurchases), Shop, View::GoodsPurchases, {u"Поставщики"}},
    {TO(GoodsCustoms), Shop, View::GoodsPurchases, {u"Поставщики", u"Таможня"}},

    {TO(ServiceCustomers), Workshop, View::ServiceRevenue, {u"Потребители"}},
    {TO(ServiceSuppliers), Workshop, View::ServiceMaterials, {u"Поставщики"}},
};

// Oil with excise and work in progress, a semi-product at another rate of VAT, and a material with excise.
void furnishFactory(TProject &plan)
{
    TVyrItem &products = requireRow(plan, RevenueRow::Total);
    const QString product = QString::fromLatin1(TPlanProductItem::ClassName);
    insertRow(products, product,
        {.name = u"Нефть"_s,
            .flags = EcoSet{EcoFlag::CommonUnit, EcoFlag::WorkInProgress, EcoFlag::WorkInProgressByPercent},
            .options = ProductOption::Oil | ProductOption::Excise,
            .valuation = int(Valuation::DirectCosts),
            .vatRate = Fixed::whole(18)});
    insertRow(products, product,
        {.name = u"Заготовка"_s,
            .flags = EcoSet{EcoFlag::CommonUnit, EcoFlag::SemiProduct},
            .valuation = int(Valuation::DirectCosts),
            .vatRate = Fixed::whole(10)});
    for (TVyrItem *sold : products.branches()) // only then do their rates of VAT count
        sold->SetData(1, EcoCode::Sum, Fixed::whole(1000));
    insertRow(requireRow(plan, CostRow::RawMaterials), u"TMatResourcesItem"_s,
        {.name = u"Спирт"_s,
            .flags = EcoSet{EcoFlag::Leaf, EcoFlag::Material, EcoFlag::CommonUnit},
            .options = MaterialOption::ExciseOffset,
            .vatRate = Fixed::whole(18)});
}

void tradeAbroad(TProject &plan)
{
    for (int group : {RowGroup::Customers, RowGroup::Suppliers, RowGroup::AssetSuppliers}) {
        for (TVyrItem *partner : TPartnersFamily::of(plan).total(group).branches())
            dynamic_cast<TPartnerItem &>(*partner).setForeign(true);
    }
}

class FurtherWindow : public AnyWindow, public testing::WithParamInterface<Way> {
protected:
    TProject &newVariant(Enterprise enterprise)
    {
        switch (enterprise) {
        case Statements: return fact();
        case Shop: return plan(ProjectCreateStruct::Trade);
        case Workshop: return plan(ProjectCreateStruct::Services);
        case Farm: {
            ProjectCreateStruct wishes = wishesFor(
                false, ProjectCreateStruct::Agriculture, PeriodKind::Quarter, QDate(2012, 4, 1), QDate(2013, 1, 1));
            wishes.FlagLetters = QChar::fromLatin1(Option::AgriculturalTax);
            return *manager->CreateProjectFromParams(wishes);
        }
        default:
            TProject &factory = plan();
            factory.command([&] { furnishFactory(factory); });
            return factory;
        }
    }

    // Tries the button on every page and row, until the way leads to its end.
    TPrimaryGridForm *follow(TPrimaryGridForm &form, std::span<const char16_t *const> buttons)
    {
        if (buttons.empty())
            return form.ViewKind() == GetParam().kind ? &form : nullptr;
        const QTabBar *tabs = form.findChild<QTabBar *>();
        for (int page = 0; page < std::max(tabs ? tabs->count() : 0, 1); ++page) {
            form.showPage(page);
            unfold(form.table());
            for (int row = form.table().fixedRows(); row < form.table().rowCount(); ++row) {
                form.grid().setCurrent({form.current().column, row});
                TPrimaryGridForm *const next = press(form, QString::fromUtf16(buttons.front()));
                if (TPrimaryGridForm *end = next ? follow(*next, buttons.subspan(1)) : nullptr)
                    return end;
            }
        }
        return nullptr;
    }

private:
    // The window that it opened.
    TPrimaryGridForm *press(TPrimaryGridForm &form, const QString &text)
    {
        const TViewManager &link = *manager->CurrentViewManager();
        const std::size_t before = link.views().size();
        for (const ViewButton &button : QList(form.table().spec().buttons)) {
            if (button.text == text && button.run && (!button.enabled || button.enabled(form)))
                button.run(form);
        }
        return link.views().size() > before ? dynamic_cast<TPrimaryGridForm *>(link.views().back()) : nullptr;
    }
};

TEST_P(FurtherWindow, OpensByItsButtonExportsAndSurvivesRandomUse)
{
    const Way &way = GetParam();
    TPrimaryGridForm *form = nullptr;
    {
        const auto user = agreeToEverything();
        TProject &variant = newVariant(way.enterprise);
        if (way.enterprise == Shop || way.enterprise == Farm)
            addRow(window(way.enterprise == Shop ? View::Goods : View::OpeningAssets));
        TPrimaryGridForm &first = window(way.first);
        addRow(first);
        if (way.enterprise == Exporter || way.enterprise == Shop)
            variant.command([&] { tradeAbroad(variant); });
        form = follow(first, way.buttons);
        ASSERT_TRUE(form);
        fill(*form);
        expectKnownCodes(*form);
        expectWholeExport(*form);
    }
    picture(*form, QString::fromLatin1(way.name));
    useAtRandom(*form);
}

INSTANTIATE_TEST_SUITE_P(Of, FurtherWindow, testing::ValuesIn(ways), [](const auto &way) { return way.param.name; });

using AllWindows = Windows;

// The list of problems has a command and tests of its own. Of charts there is only the tests' stand-in.
TEST_F(AllWindows, HaveAClassAndAreReachedByAMenuOrAButton)
{
    for (int kind = View::Base + 1; kind <= View::AnalysisConclusion; ++kind) {
        const bool isReached = kind == View::Problems || kind == View::Chart
            || std::ranges::count(viewCommands(), kind, &ViewCommand::kind) > 0
            || std::ranges::count(ways, kind, &Way::kind) > 0;
        EXPECT_EQ(hasViewClass(kind), isReached) << "window " << kind;
        EXPECT_TRUE(isReached || viewCaption(kind).isEmpty()) << "window " << kind;
    }
}

} // namespace
