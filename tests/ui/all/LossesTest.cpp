#include "AllValues.h"

#include "tests/model/TestPlan.h"
#include "tests/ui/EcoWindows.h"

#include "app/AccountingPolicy.h"
#include "model/cashflow/FactInputFlowFamily.h"
#include "model/economy/resources/MaterialCodes.h"
#include "model/names/AssetRows.h"
#include "model/names/Options.h"
#include "model/names/PartnerRows.h"
#include "model/names/StatementRows.h"
#include "model/partners/CustomerRows.h"
#include "model/partners/PartnersFamily.h"
#include "model/partners/SupplierRows.h"
#include "model/plan/assets/FundsFamily.h"
#include "model/plan/assets/InvestItems.h"
#include "model/plan/assets/NewFundsItem.h"
#include "model/plan/services/PlanRevenueItems.h"
#include "model/plan/services/ServiceMaterialItems.h"
#include "model/plan/taxes/MineralTaxItems.h"
#include "model/plan/taxes/TaxCodes.h"
#include "model/plan/trade/PlanGoodsItems.h"
#include "model/session/ViewManager.h"
#include "ui/dialogs/Losses.h"
#include "ui/economy/RowCommands.h"

#include <QAbstractButton>

using namespace Qt::StringLiterals;

// Commands that take more than they say ask first.

namespace {

class Losses : public EcoWindows {
protected:
    // Without anything to lose the command runs at once. After a "no" everything is as it was.
    void expectQuestion(const QString &question, const std::function<void()> &type, const std::function<void()> &undo,
        const std::function<void()> &command)
    {
        TProject &project = manager->CurrentViewManager()->Project();
        shell.texts.clear();
        command();
        EXPECT_EQ(shell.texts, QStringList());
        undo();
        project.command(type);

        const AllValues before = valuesIn(project);
        shell.answers = {Answer::Cancel};
        command();
        EXPECT_TRUE(shell.texts.join(u'\n').contains(question)) << qPrintable(shell.texts.join(u'\n'));
        EXPECT_EQ(valuesThatDiffer(project, before), QStringList());

        shell.answers = {Answer::Ok};
        command();
        EXPECT_NE(valuesThatDiffer(project, before), QStringList());
    }

    static void confirmOrLeave(QDialog &dialog)
    {
        dialog.accept();
        if (dialog.isVisible()) // after a "no" it stays
            dialog.reject();
    }
    static std::function<void(QDialog &)> ticking(const QString &text, const QString &next = {})
    {
        return [=](QDialog &dialog) {
            for (const QString &start : {text, next}) {
                for (QAbstractButton *button : dialog.findChildren<QAbstractButton *>()) {
                    if (!start.isEmpty() && button->text().remove(u'&').startsWith(start))
                        button->click();
                }
            }
            confirmOrLeave(dialog);
        };
    }
    static std::function<void(QDialog &)> picking(const QString &text)
    {
        return [text](QDialog &dialog) {
            for (QComboBox *box : dialog.findChildren<QComboBox *>()) {
                if (box->findText(text) < 0)
                    continue;
                box->setCurrentText(text);
                Q_EMIT box->activated(box->currentIndex());
            }
            confirmOrLeave(dialog);
        };
    }
    TPrimaryGridForm &windowOf(int kind, TVyrItem &item)
    {
        return dynamic_cast<TPrimaryGridForm &>(*manager->CurrentViewManager()->ShowItemView(kind, item));
    }
    static TCustomerItem &partnerOf(const TVyrItem &row, int group) { return *partnerLinksOf(row, group)->only(); }
};

} // namespace

TEST_F(Losses, OfAPlannedAsset)
{
    TProject &project = plan();
    auto &assets = static_cast<TFundsFamily &>(*project.family(Family::FixedAssets));
    TNewFundsItem *press = nullptr;
    project.command([&] {
        press = static_cast<TNewFundsItem *>(
            &assets.addAsset(requireRow(assets, AssetRow::Machinery), AssetOrigin::Planned, u"Пресс"_s));
    });
    TPrimaryGridForm &form = window(View::Investments);
    unfold(form.table());
    form.goTo(*press);
    expectQuestion(
        u"Затраты на объект \"Пресс\""_s,
        [&] { press->investment()->SetData(1, InvestCode::AcquisitionEntry, number(500)); }, [] {},
        [&] { choose(form, u"Удаление данных по статье"_s); });
}

// Each year has a cadastral value of its own. A plot that is owned later loses those that don't come back when it is
// owned as early as before.
TEST_F(Losses, OfCadastralValues)
{
    TProject &project = create(PeriodKind::Quarter, 2012, 2014, ProjectCreateStruct::Production, false);
    auto &assets = static_cast<TFundsFamily &>(*project.family(Family::FixedAssets));
    TNewFundsItem *plot = nullptr;
    project.command([&] {
        plot = static_cast<TNewFundsItem *>(
            &assets.addAsset(requireRow(assets, AssetRow::Land), AssetOrigin::Planned, u"Поле"_s));
        plot->SetLandPeriod(1);
        plot->SetCadastralValue(number(1000));
        TVyrItem &tax = requireRow(project, plot->id().in(Family::Taxes));
        tax.SetData(5, TaxCode::Base, number(2000));
        tax.SetData(9, TaxCode::Base, number(3000));
    });
    const auto ownFrom = [&](int period) {
        return onRow(*plot, [period](TVyrItem &row) { static_cast<TNewFundsItem &>(row).SetLandPeriod(period); });
    };
    const auto run = [&](const VariantCommand &command) { project.command([&] { command(project); }); };
    int lossy = 0;
    for (int before : {1, 3, 5, 6}) {
        run(ownFrom(before));
        const AllValues typed = valuesIn(project);
        for (int after = 0; after <= 12; ++after) {
            const bool asks = !lossesBy(project, ownFrom(after)).empty();
            run(ownFrom(after));
            run(ownFrom(before));
            EXPECT_EQ(asks, !valuesThatDiffer(project, typed).empty()) << "from " << before << " to " << after;
            lossy += asks;
            putBack(project, typed);
        }
    }
    EXPECT_GT(lossy, 0);
}

TEST_F(Losses, OfExcise)
{
    TProject &project = plan();
    TVyrItem *spirit = nullptr, *malt = nullptr;
    project.command([&] {
        spirit = &insertRow(requireRow(project, RevenueRow::Total), QString::fromLatin1(TPlanProductItem::ClassName),
            {.name = u"Спирт"_s, .flags = EcoSet{EcoFlag::CommonUnit}, .options = ProductOption::Excise});
        malt = &insertRow(requireRow(project, CostRow::RawMaterials), u"TMatResourcesItem"_s,
            {.name = u"Солод"_s,
                .flags = EcoSet{EcoFlag::Leaf, EcoFlag::Material, EcoFlag::CommonUnit},
                .options = MaterialOption::ExciseOffset});
    });
    TPrimaryGridForm &products = window(View::Production), &materials = window(View::Materials);
    products.goTo(*spirit);
    TCustomerItem &customer = partnerOf(*spirit, RowGroup::Customers);
    expectQuestion(
        u"Часть данных контрагента \"Прочие покупатели\" (Спирт) будет удалена."_s,
        [&] {
            customer.SetData(1, CustomerCode::Quantity, number(10));
            customer.SetData(1, CustomerCode::Excise, number(5));
        },
        [&] { static_cast<TPlanProductItem *>(spirit)->SetExcisable(true); },
        [&] { choose(products, u"Изменение характеристик"_s, ticking(u"Облагается акцизами"_s)); });

    unfold(materials.table());
    materials.goTo(*malt);
    expectQuestion(
        u"Данные контрагента \"Прочие поставщики\" (Солод) будут удалены."_s,
        [&] { partnerOf(*malt, RowGroup::Suppliers).SetData(1, SupplierCode::Excise, number(5)); },
        [&] { static_cast<TCustomEcoItem *>(malt)->SetOptions(MaterialOption::ExciseOffset); },
        [&] { choose(materials, u"Изменение характеристик"_s, ticking(u"Акцизами не облагается"_s)); });
}

// They start afresh once nothing is bought from a counterparty, or sold to it, any more.
TEST_F(Losses, OfPaymentTerms)
{
    const struct {
        int activity, view, role;
        RowKey parent;
        const char *rowClass;
        EcoSet flags = {};
    } cases[] = {
        {ProjectCreateStruct::Production, View::Production, TPartnerRecord::Buyer, RevenueRow::Total,
            TPlanProductItem::ClassName},
        {ProjectCreateStruct::Production, View::Materials, TPartnerRecord::ResourceSupplier, CostRow::RawMaterials,
            "TMatResourcesItem", {EcoFlag::Leaf, EcoFlag::Material}},
        {ProjectCreateStruct::Production, View::Investments, TPartnerRecord::AssetSupplier, AssetRow::Machinery,
            nullptr},
        {ProjectCreateStruct::Trade, View::Goods, TPartnerRecord::Buyer, GoodsRow::Total, TGoodsItem::ClassName},
        {ProjectCreateStruct::Trade, View::Goods, TPartnerRecord::ResourceSupplier, GoodsRow::Total,
            TGoodsItem::ClassName},
        {ProjectCreateStruct::Services, View::ServiceRevenue, TPartnerRecord::Buyer, RevenueRow::Total,
            TPlanServiceItem::ClassName},
        {ProjectCreateStruct::Services, View::ServiceMaterials, TPartnerRecord::ResourceSupplier, CostRow::Materials,
            TServiceMatExpenseItem::ClassName, {EcoFlag::Leaf, EcoFlag::Material}},
        {ProjectCreateStruct::OtherActivity, View::OtherRevenue, TPartnerRecord::Buyer, RevenueRow::Total,
            TPlanSimpleGainItem::ClassName},
        {ProjectCreateStruct::OtherActivity, View::ServiceCosts, TPartnerRecord::ResourceSupplier, CostRow::Materials,
            TPlanMatExpenseItem::ClassName},
    };
    for (const auto &test : cases) {
        SCOPED_TRACE(test.view);
        TProject &project = plan(test.activity);
        TPartnersFamily &partners = TPartnersFamily::of(project);
        project.command(
            [&] { partners.AddPartnerRecord({.ID = 1, .Name = u"Север"_s, .Status = std::uint16_t(1 << test.role)}); });
        TPartnerItem &north = *partners.FindPartnerRow(1, test.role);
        const auto add = [&](bool fromNorth) {
            TVyrItem *added = nullptr;
            project.command([&] {
                TVyrItem &parent = requireRow(project, test.parent);
                added = test.rowClass
                    ? &insertRow(parent, QString::fromLatin1(test.rowClass), {.name = u"Х"_s, .flags = test.flags})
                    : &static_cast<TFundsFamily &>(*parent.GetFamily()).addAsset(parent, AssetOrigin::Planned, u"Х"_s);
                const TVyrItem *traded = added;
                if (auto *asset = dynamic_cast<TNewFundsItem *>(added))
                    traded = asset->investment();
                if (fromNorth)
                    partnerLinksOf(*traded, groupOfRole(test.role))->add(north);
            });
            return added;
        };
        add(false);
        TVyrItem *const first = add(true), *const last = add(true);
        const auto setShares = [&](int atOnce) {
            project.command([&] {
                north.SetData(1, TermsCode::percent(Term::AtOnce), Fixed::whole(atOnce));
                north.SetData(1, TermsCode::percent(Term::LongDebt), Fixed::whole(100 - atOnce));
            });
        };
        TPrimaryGridForm &form = window(test.view);
        unfold(form.table());
        const auto remove = [&](TVyrItem &row, Answer answer) {
            form.goTo(row);
            shell.texts.clear();
            shell.answers = {answer};
            DeleteCurrentItem(form);
            return shell.texts.join(u'\n').contains(u"Условия оплаты контрагента \"Север\" будут удалены.");
        };
        setShares(60);
        EXPECT_FALSE(remove(*first, Answer::Yes)) << "something else is still traded";
        setShares(100);
        EXPECT_FALSE(remove(*last, Answer::No)) << "these are the usual terms";
        setShares(60);
        EXPECT_TRUE(remove(*last, Answer::No));
        EXPECT_EQ(north.GetData(1, TermsCode::percent(Term::AtOnce)), Fixed::whole(60));
        EXPECT_TRUE(remove(*last, Answer::Yes));
        EXPECT_EQ(north.GetData(1, TermsCode::percent(Term::AtOnce)), Fixed::whole(100));
    }
}

TEST_F(Losses, OfCustomsPayments)
{
    TProject &project = plan();
    TVyrItem *table = nullptr;
    project.command([&] {
        table = &insertRow(requireRow(project, RevenueRow::Total), QString::fromLatin1(TPlanProductItem::ClassName),
            {.name = u"Стол"_s, .flags = EcoSet{EcoFlag::CommonUnit}});
    });
    TCustomerItem &customer = partnerOf(*table, RowGroup::Customers);
    project.command([&] { customer.setForeign(true); });
    TPrimaryGridForm &form = windowOf(View::ProductCustomers, *table);
    expectQuestion(
        u"Данные контрагента \"Прочие покупатели\" (Стол) будут удалены."_s,
        [&] { customer.SetData(1, CustomerCode::ExportDuty, number(5)); }, [&] { customer.setForeign(true); },
        [&] { choose(form, u"Изменение характеристик"_s, ticking(u"Продажа на экспорт"_s)); });
}

TEST_F(Losses, OfTheCostsOfAMineral)
{
    TProject &project = plan();
    TPlanProductItem *sand = nullptr;
    const auto makeMineral = [&] { sand->SetOptions(ProductOption::Mineral); };
    project.command([&] {
        sand = static_cast<TPlanProductItem *>(
            &insertRow(requireRow(project, RevenueRow::Total), QString::fromLatin1(TPlanProductItem::ClassName),
                {.name = u"Песок"_s, .flags = EcoSet{EcoFlag::CommonUnit}, .options = ProductOption::Mineral}));
    });
    TPrimaryGridForm &form = window(View::Production);
    form.goTo(*sand);
    expectQuestion(
        u"Расходы по доставке"_s, [&] { sand->deliveryCosts()->SetData(1, EcoCode::Sum, number(70)); }, makeMineral,
        [&] { choose(form, u"Изменение характеристик"_s, picking(u"Прочие виды продукции"_s)); });

    project.command(makeMineral);
    expectQuestion(
        u"Данные по статье \"Налог на добычу полезных ископаемых. Песок\" будут удалены."_s,
        [&] { sand->mineralTax()->SetData(1, TaxCode::Rate, number(5)); }, makeMineral,
        [&] { choose(form, u"Изменение характеристик"_s, picking(u"Количество"_s)); });
}

TEST_F(Losses, OfNormsThatFollowFromConsumption)
{
    TProject &project = plan();
    TVyrItem *table = nullptr, *steel = nullptr;
    Norm *norm = nullptr;
    project.command([&] {
        table = &insertRow(requireRow(project, RevenueRow::Total), QString::fromLatin1(TPlanProductItem::ClassName),
            {.name = u"Стол"_s, .flags = EcoSet{EcoFlag::CommonUnit}});
        steel = &insertRow(requireRow(project, CostRow::RawMaterials), u"TMatResourcesItem"_s,
            {.name = u"Сталь"_s, .flags = EcoSet{EcoFlag::Leaf, EcoFlag::Material, EcoFlag::CommonUnit}});
        norm = &dynamic_cast<TExpensesItem &>(*steel).MasterList()->ensure(*table);
        norm->SetValue(1, NormValue::Entered, 2);
        table->SetData(1, ProductCode::Produced, Fixed::whole(100));
    });
    TPrimaryGridForm &form = window(View::Production);
    form.goTo(*table);
    const auto planWork = [&] {
        choose(form, u"Изменение характеристик"_s,
            ticking(u"Планирование незавершенного производства"_s, u"в процентах от затрат периода"_s));
    };
    planWork(); // the norms are still entered
    planWork();
    EXPECT_EQ(norm->GetValue(1, NormValue::Entered), 2);

    project.command([&] { steel->SetEcoFlags({EcoFlag::EntersWorkInProgress}, true); });
    planWork(); // the consumption begins as the norms ask for
    EXPECT_EQ(norm->GetValue(1, NormValue::UsedQuantity), 200);
    EXPECT_EQ(norm->GetValue(1, NormValue::Entered), 2);
    planWork();
    EXPECT_EQ(norm->GetValue(1, NormValue::Entered), 2);

    norm->consumed.set(1, 7, steel->lastPeriod()); // entered while there was work in progress before
    shell.answers = {Answer::Cancel};
    planWork();
    EXPECT_TRUE(shell.texts.join(u'\n').contains(u"Данные по статье \"Сталь\" будут рассчитаны заново."));
    EXPECT_EQ(norm->GetValue(1, NormValue::Entered), 2);
}

// The command is tried on a copy, which must not speak; after a "yes" it runs on the plan itself.
TEST_F(Losses, AreAskedForBeforeACommandTellsWhatElseItDoes)
{
    TProject &project = plan();
    TVyrItem &wages = requireRow(project, CostRow::DirectWages);
    project.command([&] {
        TVyrItem &table =
            insertRow(requireRow(project, RevenueRow::Total), QString::fromLatin1(TPlanProductItem::ClassName),
                {.name = u"Стол"_s, .flags = EcoSet{EcoFlag::CommonUnit}});
        TVyrItem &joiner = insertRow(wages, u"TVarExpenseItem"_s,
            {.name = u"Столяр"_s, .flags = EcoSet{EcoFlag::Leaf, EcoFlag::Staff, EcoFlag::CommonUnit}});
        table.SetData(1, ProductCode::Produced, Fixed::whole(100));
        dynamic_cast<TExpensesItem &>(joiner).MasterList()->ensure(table).SetValue(1, NormValue::Entered, 2);
    });
    project.SetCostSharing(CostSharing::Wages);
    TPrimaryGridForm &form = window(View::Staff);
    form.goTo(wages);
    const auto enterAsWhole = [&](Answer answer) {
        shell.texts.clear();
        shell.answers = {answer};
        choose(form, u"Изменение характеристик группы"_s, ticking(u"По номенклатуре"_s));
    };
    enterAsWhole(Answer::Cancel);
    EXPECT_EQ(shell.texts.size(), 1);
    EXPECT_EQ(project.GetCostSharing(), CostSharing::Wages);
    enterAsWhole(Answer::Ok);
    ASSERT_EQ(shell.texts.size(), 2) << qPrintable(shell.texts.join(u'\n'));
    EXPECT_TRUE(shell.texts.back().startsWith(u"Невозможно дальнейшее использование"));
    EXPECT_EQ(project.GetCostSharing(), CostSharing::Revenue);
}

TEST_F(Losses, OfTypedStocks)
{
    fact();
    TPrimaryGridForm &form = window(View::FactProducts);
    TVyrItem &product = *form.table().items().front();
    const auto switchStocks = [&] { choose(form, u"Автоматический пересчет"_s); };
    expectQuestion(
        u"Введенные остатки всех периодов будут рассчитаны заново."_s,
        [&] { product.SetData(2, ProductCode::Stock, number(99)); }, [&] { switchStocks(); }, switchStocks);
    EXPECT_EQ(product.GetData(2, ProductCode::Stock), Fixed());
}

TEST_F(Losses, OfTaxesThatAreNoCosts)
{
    TProject &project = fact();
    project.command([&] { project.SetOption199(true); });
    AccountingPolicy policy(project, nullptr);
    for (QAbstractButton *button : policy.findChildren<QAbstractButton *>()) {
        if (button->text().contains(u"земельный налог"))
            button->click();
    }
    policy.accept();
    const auto losses = [&] { return textOf(lossesBy(project, [&](TProject &copy) { policy.store(copy); })); };
    EXPECT_EQ(losses(), QString());
    TVyrItem &tax = requireRow(project, CostRow::LandTax);
    TestPlan::enter(tax, EcoCode::Sum, {40});
    EXPECT_EQ(losses(), u"Данные по статье \"%1\" будут удалены."_s.arg(tax.GetName()));
}

TEST_F(Losses, OfFiguresBesideTheReport)
{
    TProject &project = fact();
    const auto &flows = static_cast<const TFactInputFlowFamily &>(*project.family(Family::CashFlow));
    project.command([&] { flows.dataRow(FlowLine::FromCustomers)->SetData(1, FlowCode::Reported, number(60)); });
    TPrimaryGridForm &form = window(View::ReportAdditions);
    const std::vector<TVyrItem *> rows = form.table().items();
    const QString question = u"Ранее введенные данные будут заменены."_s;
    expectQuestion(
        question, [&] { rows.at(3)->SetData(1, 0, number(99)); }, [] {}, [&] { click(form, u"Импорт данных"_s); });
    const auto depreciate = [&] { click(form, u"Автоматическая загрузка амортизации из экономического анализа"_s); };
    expectQuestion(question, [&] { rows.back()->SetData(1, 0, number(8)); }, depreciate, depreciate);
}

TEST_F(Losses, OfARowWithTheSameName)
{
    fact();
    TPrimaryGridForm &form = window(View::Report);
    select(form, u"Выручка"_s);
    choose(form, u"Добавление"_s, naming(u"Опт"_s));
    unfold(form.table());
    const std::vector<TVyrItem *> rows = form.table().items();
    const auto isTwin = [&](const TVyrItem *row) { return row->GetName() == u"Опт" && row != form.currentRow(); };
    TestPlan::enter(**std::ranges::find_if(rows, isTwin), 0, {30});
    shell.answers = {Answer::No};
    choose(form, u"Удаление статьи"_s);
    EXPECT_TRUE(shell.texts.back().contains(u"Одноименная статья"_s)) << qPrintable(shell.texts.back());
}
