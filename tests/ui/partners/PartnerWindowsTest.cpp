#include "tests/model/partners/PartnerPlan.h"
#include "tests/ui/EcoWindows.h"

#include "model/economy/RowEdits.h"
#include "model/economy/resources/MaterialCodes.h"
#include "model/names/CostRows.h"
#include "model/names/TaxRows.h"
#include "model/names/Views.h"
#include "model/partners/DebtItems.h"
#include "model/plan/services/PlanRevenueItems.h"
#include "model/plan/taxes/PaymentItems.h"
#include "ui/partners/CustInOutDrv.h"
#include "ui/partners/PartnerCommands.h"
#include "widgets/ListView.h"

#include <QCheckBox>
#include <QRadioButton>

using namespace Qt::StringLiterals;

namespace {

const QString Others = u"Прочие покупатели"_s, North = u"Север"_s;

void tick(QDialog &dialog, const QString &text)
{
    for (QAbstractButton *box : dialog.findChildren<QAbstractButton *>()) {
        if (box->text().remove(u'&').startsWith(text))
            return box->click();
    }
    ADD_FAILURE() << "no such box: " << qPrintable(text);
}

class PartnerWindows : public EcoWindows {
protected:
    TViewManager &views() const { return *manager->CurrentViewManager(); }
    TPrimaryGridForm &windowOf(int kind, TVyrItem &item)
    {
        return dynamic_cast<TPrimaryGridForm &>(*views().ShowItemView(kind, item));
    }
    static void paste(TPrimaryGridForm &form, const QString &name, const std::vector<std::pair<int, QString>> &cells)
    {
        std::vector<CellText> block;
        for (const auto &[column, text] : cells)
            block.push_back({cellOf(form, name, column), text});
        EXPECT_FALSE(form.grid().store(block));
    }
    // A real one, for commands that are tried on a copy of the plan.
    static TVyrItem &addProduct(TProject &project, const QString &name, std::uint32_t options = 0)
    {
        TVyrItem *product = nullptr;
        project.command([&] {
            product = &insertRow(requireRow(project, RevenueRow::Total),
                QString::fromLatin1(TPlanProductItem::ClassName),
                {.name = name, .flags = EcoSet{EcoFlag::CommonUnit}, .options = options, .vatRate = Fixed::whole(20)});
        });
        return *product;
    }
};

TEST_F(PartnerWindows, CustomersAreChosenFromTheDirectoryAndLeaveNothingBehind)
{
    TProject &project = plan();
    TradedItem &item = addSold(project, 18);
    const TPartnerItem &north = addPartner(project, 1, TPartnerRecord::Buyer);
    TPrimaryGridForm &form = windowOf(View::ProductCustomers, item);
    select(form, Others, 3);

    choose(form, u"Формирование списка покупателей"_s, [](QDialog &dialog) {
        ::click(u"Добавить все"_s);
        confirm(dialog);
    });
    ASSERT_EQ(names(form), (QStringList{Others, North}));
    EXPECT_EQ(form.current(), cellOf(form, North)) << "what is typed next is its first quarter";
    enter(form, North, 0, 5);
    EXPECT_EQ(item.links.GetData(1, CustomerCode::Quantity), number(5));
    picture(form, u"customers"_s);

    form.table().move(cellOf(form, North).row, cellOf(form, Others).row);
    EXPECT_EQ(names(form), (QStringList{North, Others}));

    item.row().setForeign(true);
    windowOf(View::ProductExportDuties, item.row());
    select(form, North);
    shell.answers = {Answer::Yes};
    choose(form, u"Удаление покупателей"_s);
    EXPECT_EQ(names(form), QStringList{Others});
    EXPECT_FALSE(views().FindView(View::ProductExportDuties));
    EXPECT_TRUE(north.linkedRows().empty());
    EXPECT_FALSE(commandOf(form, u"Удаление покупателей"_s)); // the last one stays
}

TEST_F(PartnerWindows, AnExcludedCustomerTakesItsSalesOnlyOnceTheUserAgrees)
{
    TProject &project = plan();
    TradedItem &item = addSold(project, 18);
    item.links.add(addPartner(project, 1, TPartnerRecord::Buyer));
    TPrimaryGridForm &form = windowOf(View::ProductCustomers, item);
    const auto excludeOne = [&] {
        choose(form, u"Формирование списка покупателей"_s, [](QDialog &dialog) {
            for (ListView *list : dialog.findChildren<ListView *>())
                list->setCurrent(0);
            ::click(u"Исключить"_s);
            confirm(dialog);
        });
    };
    enter(form, Others, 0, 40);
    enter(form, North, 0, 40);
    shell.answers = {Answer::No, Answer::Yes};
    excludeOne();
    EXPECT_EQ(item.links.GetData(1, CustomerCode::Quantity), number(80));
    excludeOne();
    EXPECT_EQ(item.links.GetData(1, CustomerCode::Quantity), number(40));
    EXPECT_TRUE(shell.texts.back().startsWith(u"Удалить контрагента \""_s));
    EXPECT_TRUE(shell.texts.back().endsWith(u"Введенные данные всех периодов будут удалены."_s));

    item.links.add(addPartner(project, 2, TPartnerRecord::Buyer));
    enter(form, names(form).front(), 0, 0);
    excludeOne(); // nothing is lost, nothing is asked
    EXPECT_EQ(names(form).size(), 1);
}

TEST_F(PartnerWindows, ACustomerInThousandsOfDollarsIsEnteredInThose)
{
    TProject &project = plan();
    TradedItem &item = addSold(project, 18);
    item.row().setMoneyUnit({840, 1000});
    TPrimaryGridForm &form = windowOf(View::ProductCustomerSales, item);
    const QString own = u"б) выручка в "_s + item.row().moneyUnit().caption(), converted = u"а) выручка в руб."_s;
    ASSERT_EQ(names(form), (QStringList{Others, converted, own}));
    for (const QString &above : {Others, converted})
        EXPECT_EQ(form.table().whyLocked(cellOf(form, above, 2)), u"Заполняется в строках ниже"_s);
    EXPECT_TRUE(form.table().whyLocked(cellOf(form, own, 1)).startsWith(u"Заполняется в окне"_s)) << "quantities";

    TestPlan::enter(item.row(), CustomerCode::Quantity, {2});
    enter(form, own, 2, 5);
    EXPECT_EQ(valueAt(form, own, 0), 10);
    EXPECT_EQ(valueAt(form, converted, 0), 10000);
    EXPECT_FALSE(canEnter(form, converted, 2) || canEnter(form, own, 1));
    picture(form, u"sales"_s);

    for (const QString &line : {own, converted, Others})
        form.table().toggleMark(cellOf(form, line).row);
    const auto chart = form.GetGraphicReflectors();
    ASSERT_EQ(chart->series.size(), 1u); // one axis can't show two money units
    EXPECT_EQ(chart->series.front().caption, Others);
    EXPECT_EQ(chart->series.front().GetData(1), number(10));
    EXPECT_EQ(chart->title, u"По продукции \"Сталь\""_s);
    EXPECT_EQ(chart->axisCaption, u"Стоимость, тыс. долл."_s);
}

TEST_F(PartnerWindows, AnImportMarkThatReachesOtherRowsIsConfirmedAndClosesTheirCustoms)
{
    TProject &project = plan();
    const auto addMaterial = [&](const QString &name) -> TVyrItem & {
        TVyrItem *added = nullptr;
        project.command([&] {
            added = &insertRow(requireRow(project, CostRow::RawMaterials), u"TMatResourcesItem"_s,
                {.name = name,
                    .flags = EcoSet{EcoFlag::Leaf, EcoFlag::Material, EcoFlag::CommonUnit},
                    .vatRate = Fixed::whole(20)});
        });
        return *added;
    };
    const auto supplierOf = [](const TVyrItem &row) -> TCustomerItem & {
        return *partnerLinksOf(row, RowGroup::Suppliers)->only();
    };
    TVyrItem &steel = addMaterial(u"Сталь"_s), &coal = addMaterial(u"Уголь"_s);
    TPrimaryGridForm &form = windowOf(View::MaterialSupplierPurchases, steel);
    const auto switchImport = [&](Answer answer) {
        shell.answers = {answer};
        choose(form, u"Изменение характеристик поставщика"_s, [](QDialog &dialog) {
            tick(dialog, u"Закупка по импорту"_s);
            confirm(dialog);
        });
    };
    switchImport(Answer::Cancel);
    EXPECT_FALSE(supplierOf(steel).isForeign());
    switchImport(Answer::Ok);
    EXPECT_TRUE(supplierOf(coal).isForeign());

    TPrimaryGridForm &customs = windowOf(View::MaterialCustoms, supplierOf(coal));
    EXPECT_EQ(customs.GetViewName(), u"Уголь. Ввозные таможенные платежи"_s);
    enter(customs, u"Ввозные таможенные пошлины"_s, 0, 50);
    EXPECT_EQ(valueAt(customs, u"Ввозные таможенные платежи, всего"_s), 60);
    picture(customs, u"customs"_s);

    switchImport(Answer::Ok);
    EXPECT_TRUE(shell.texts.last().contains(u"сброшен для всех видов материальных ресурсов"_s));
    EXPECT_FALSE(views().FindView(View::MaterialCustoms));
}

TEST_F(PartnerWindows, AllValuesMoveToAnotherCustomerOfTheSameCurrency)
{
    TProject &project = plan();
    TVyrItem &steel = addProduct(project, u"Сталь"_s);
    TPartnerLinksObject &customers = *partnerLinksOf(steel, RowGroup::Customers);
    TCustomerItem &others = *customers.only(), &north = customers.add(addPartner(project, 1, TPartnerRecord::Buyer));
    TestPlan::enter(others, CustomerCode::Quantity, {2, 3});
    TestPlan::enter(others, CustomerCode::Price, {10, 10});
    TPrimaryGridForm &form = windowOf(View::ProductCustomers, steel);
    const auto copyAll = [&](bool clears, bool comesBack) {
        choose(form, u"Копирование из статьи в статью"_s, [=](QDialog &dialog) {
            tick(dialog, u"Копирование всех данных"_s);
            if (clears)
                tick(dialog, u"Очистить"_s);
            if (comesBack)
                inNextDialog([](QDialog &again) { again.reject(); });
            confirm(dialog);
        });
    };
    copyAll(true, false); // whoever has the row cleared knows that it will be empty
    EXPECT_TRUE(holds(north, CustomerCode::Sum, {20, 30}));
    EXPECT_TRUE(holds(otherPartners(project), TermsCode::Turnover, {}));

    shell.answers = {Answer::Cancel, Answer::Ok};
    copyAll(false, true);
    EXPECT_EQ(shell.texts, QStringList(u"Данные контрагента \"Север\" (Сталь) будут удалены."_s));
    EXPECT_TRUE(holds(north, CustomerCode::Sum, {20, 30}));
    copyAll(false, false);
    EXPECT_TRUE(holds(north, CustomerCode::Sum, {}));

    north.setMoneyUnit({840, 1});
    TPrimaryGridForm &sales = windowOf(View::ProductCustomerSales, steel);
    select(sales, Others, 2);
    choose(sales, u"Копирование из статьи в статью"_s, [](QDialog &dialog) {
        ::click(u"OK"_s);
        EXPECT_TRUE(dialog.isVisible());
        dialog.reject();
    });
}

TEST_F(PartnerWindows, ConsumersOfAServiceHaveQuantitiesButNoExport)
{
    TProject &project = plan(ProjectCreateStruct::Services);
    TVyrItem *repair = nullptr;
    project.command([&] {
        repair = &insertRow(requireRow(project, RevenueRow::Total), QString::fromLatin1(TPlanServiceItem::ClassName),
            {.name = u"Ремонт"_s});
    });
    TPrimaryGridForm &form = windowOf(View::ServiceCustomers, *repair);
    enter(form, u"Прочие потребители"_s, 1, 4);
    choose(form, u"Изменение характеристик потребителя"_s, [](QDialog &dialog) {
        EXPECT_FALSE(dialog.findChild<QCheckBox *>());
        confirm(dialog);
    });
}

TEST_F(PartnerWindows, WindowsOfGoodsAndServicesEnterTheirRowsValues)
{
    const struct {
        const char *rowClass;
        int view;
        bool ofPartner; // bound to the partner's row
        int line, column, code;
    } cases[] = {
        {"TGoodsCustomerItem", View::GoodsCustomers, false, 0, 0, CustomerCode::Quantity},
        {"TGoodsCustomerItem", View::GoodsCustomerSales, false, 0, 2, CustomerCode::Price},
        {"TGoodsCustomerItem", View::GoodsSalePayments, true, 0, 0, CustomerCode::ExportDuty},
        {"TGoodsSupplierItem", View::GoodsSuppliers, false, 0, 0, SupplierCode::Quantity},
        {"TGoodsSupplierItem", View::GoodsSupplierPurchases, false, 0, 2, SupplierCode::Price},
        {"TGoodsSupplierItem", View::GoodsCustoms, true, 1, 0, SupplierCode::ImportExcise},
        {"TExpenseSupplierItem", View::ServiceSuppliers, false, 0, 0, SupplierCode::Sum},
    };
    TProject &project = plan();
    for (const auto &test : cases) {
        TradedItem &item = addTraded(project, test.rowClass, 18);
        item.setExcisable(true);
        item.row().setForeign(true);
        TPrimaryGridForm &form = windowOf(test.view, test.ofPartner ? static_cast<TVyrItem &>(item.row()) : item);
        enter(form, names(form).value(test.line), test.column, 7);
        EXPECT_TRUE(holds(item.row(), test.code, {7})) << "window " << test.view;
    }
}

TEST_F(PartnerWindows, TheChartOfTheSuppliersOfAServiceNamesItsMoney)
{
    TPrimaryGridForm &form = windowOf(View::ServiceSuppliers, addTraded(plan(), "TExpenseSupplierItem", 18));
    form.table().toggleMark(cellOf(form, u"Прочие поставщики"_s).row);
    EXPECT_EQ(form.GetGraphicReflectors()->axisCaption, u"Стоимость в руб."_s);
}

TEST_F(PartnerWindows, ExciseIsEnteredForThoseWhoPayItWithThePrice)
{
    TProject &project = plan();
    TradedItem &spirit = addBought(project, 18);
    spirit.setExcisable(true);
    spirit.links.add(addPartner(project, 1, TPartnerRecord::ResourceSupplier)).setForeign(true);
    TPrimaryGridForm &form = windowOf(View::SupplierExcise, spirit);
    EXPECT_EQ(form.GetViewName(), u"Планируемые к уплате суммы акцизов по ресурсу \"Сталь\""_s);
    EXPECT_FALSE(canEnter(form, u"Север (т)"_s));
    enter(form, u"Прочие поставщики"_s, 0, 100);
    EXPECT_TRUE(holds(requireRow(project, PartnerRow::Purchases), CashLine::Paid, {118}));
}

TEST_F(PartnerWindows, TheExciseOfAResourceIsEnteredForItsOnlySupplier)
{
    TProject &project = plan();
    TVyrItem *spirit = nullptr;
    project.command([&] {
        spirit = &insertRow(requireRow(project, CostRow::RawMaterials), u"TMatResourcesItem"_s,
            {.name = u"Спирт"_s,
                .flags = EcoSet{EcoFlag::Leaf, EcoFlag::Material, EcoFlag::CommonUnit},
                .options = MaterialOption::ExciseOffset});
    });
    TPrimaryGridForm &form = windowOf(View::MaterialExcise, *spirit);
    const QString opening = names(form).at(0), paid = names(form).at(1);
    EXPECT_FALSE(canEnter(form, opening));
    TestPlan::enter(*spirit, Material::StockQuantity, {10}, 0);
    TestPlan::enter(*spirit, Material::StockSum, {1000}, 0);
    enter(form, opening, 0, 30);
    enter(form, paid, 0, -100);
    EXPECT_EQ(valueAt(form, opening, 1), 130);
    EXPECT_FALSE(canEnter(form, opening, 1));

    TPartnerLinksObject &suppliers = *partnerLinksOf(*spirit, RowGroup::Suppliers);
    TestPlan::enter(*suppliers.only(), SupplierCode::Quantity, {-5}, 2);
    TestPlan::enter(*suppliers.only(), SupplierCode::Price, {100}, 2);
    enter(form, paid, 1, -20);
    EXPECT_EQ(valueAt(form, paid, 1), -20) << "of what goes back to the supplier";

    suppliers.add(addPartner(project, 1, TPartnerRecord::ResourceSupplier));
    form.describeAnew();
    EXPECT_EQ(valueAt(form, paid), 100);
    EXPECT_FALSE(canEnter(form, paid));
}

TEST_F(PartnerWindows, CreditorsShowWhatTheyLeaveOfTheBalanceSheet)
{
    TProject &project = plan();
    TestPlan::enter(*requireRow(project, DebtRow::Suppliers).GetImportItem(), 0, {200}, 0);
    TPrimaryGridForm &payables = window(View::Payables);
    select(payables, u"за сырье и материалы"_s);
    click(payables, u"Кредиторы"_s);
    auto &form = dynamic_cast<TPrimaryGridForm &>(*views().FindView(View::Creditors));

    constexpr int Opening = -2, Rest = -1;
    const QString others = u"Прочие поставщики"_s, suppliers = u"поставщикам и подрядчикам"_s;
    const auto isRed = [](const TPrimaryGridForm &table, const QString &name) {
        return table.table().look(cellOf(table, name, Opening)).ink == CellLook::Ink::Fault;
    };
    EXPECT_TRUE(isRed(payables, suppliers) && isRed(form, u"Разница"_s)) << "also while none holds anything";
    EXPECT_EQ(project.family(Family::OpeningDebts)->warnings.GetCount(), 0) << "it need not be split";
    enter(form, others, Opening, 180);
    enter(form, others, 0, 30);
    EXPECT_EQ(valueAt(form, others, Rest), 150);
    EXPECT_EQ(valueAt(form, u"Задолженность перед поставщиками, всего"_s, Opening), 200);
    EXPECT_EQ(valueAt(form, u"Разница"_s, Opening), 20);
    EXPECT_EQ(valueAt(payables, suppliers, Rest), 170);
    EXPECT_TRUE(isRed(payables, suppliers) && isRed(form, u"Разница"_s));
    EXPECT_FALSE(canEnter(payables, u"персоналу"_s, Opening));
    picture(form, u"creditors"_s);
    picture(payables, u"payables"_s);
    picture(window(View::Receivables), u"receivables"_s);

    enter(form, others, Opening, 200);
    EXPECT_FALSE(isRed(payables, suppliers));
    EXPECT_EQ(windowOf(View::Debtors, requireRow(project, DebtRow::AdvancesByPartner)).GetViewName(),
        u"Погашение авансов, выданных поставщикам"_s);
}

TEST_F(PartnerWindows, SplitDebtsTellThatTheyAreEnteredByCounterparty)
{
    const QString creditors = u"Заполняется по каждому контрагенту: нажмите \"Кредиторы\""_s,
                  debtors = u"Заполняется по каждому контрагенту: нажмите \"Дебиторы\""_s;
    const struct {
        int kind;
        RowKey debt;
        QString opening, repayment;
    } cases[] = {{View::Payables, DebtRow::ForMaterials, creditors, creditors},
        {View::Payables, DebtRow::Suppliers, {}, {}}, // the balance sheet, and the sum of the rows below
        {View::Receivables, DebtRow::LongByPartner, {}, debtors},
        {View::Receivables, DebtRow::AdvancesByPartner, debtors, debtors}};
    TProject &project = plan();
    const TPartnerItem &north = addPartner(project, 1, TPartnerRecord::ResourceSupplier);
    for (const auto &[kind, debt, opening, repayment] : cases) {
        TVyrItem &row = requireRow(project, debt);
        if (auto *partners = partnerLinksOf(row, RowGroup::Debts))
            partners->add(north);
        const TableModel &table = window(kind).table();
        const auto answer = [&](int column) { return table.whyLocked({column, *table.indexOf(row)}); };
        EXPECT_EQ(answer(1), opening) << qPrintable(row.GetName());
        EXPECT_EQ(answer(2), QString()) << "what remains is worked out";
        EXPECT_EQ(answer(3), repayment) << qPrintable(row.GetName());
    }
}

TEST_F(PartnerWindows, TermsAreEnteredInPerCentOrAsAmounts)
{
    TProject &project = plan();
    TCustomerItem &customer = *partnerLinksOf(addProduct(project, u"Стол"_s), RowGroup::Customers)->only();
    project.command([&] {
        customer.SetData(1, CustomerCode::Quantity, number(10));
        customer.SetData(1, CustomerCode::Price, number(100));
    });
    TPrimaryGridForm &form = window(View::PaymentTerms);
    const QString atOnce = u"оплачено в периоде"_s, repaid = u"краткосрочной"_s;
    const QString debt = u"Остаток краткосрочной дебит. задолженности"_s;

    EXPECT_FALSE(canEnter(form, atOnce, 1) || canEnter(form, atOnce, 2) || canEnter(form, repaid, 0));
    EXPECT_TRUE(canEnter(form, u"Авансы полученные"_s, 1));
    for (const QAction *tool : form.findChildren<QAction *>())
        EXPECT_FALSE(tool->isVisible() && tool->text() == u"Режим ввода данных по периоду");
    const CellText tooMuch{cellOf(form, atOnce), u"100,0001"_s};
    EXPECT_EQ(
        form.table().store({&tooMuch, 1}).value_or(Refusal()).why, u"Значение в процентах не может быть больше 100!"_s);
    enter(form, atOnce, 0, 60);
    enter(form, u"краткосрочная задолженность"_s, 0, 40);
    EXPECT_EQ(valueAt(form, debt, 1), 400);
    EXPECT_EQ(valueAt(form, debt, 2), 80);

    choose(form, u"Сменить расчетный показатель"_s);
    paste(form, repaid, {{4, u"50"_s}, {7, u"100"_s}});
    paste(form, repaid, {{4, u"100"_s}, {7, u"100"_s}}); // the second amount must not follow the smaller debt
    EXPECT_EQ(valueAt(form, debt, 7), 200);
    picture(form, u"terms"_s);

    shell.answers = {Answer::Cancel, Answer::Ok};
    click(form, u"Автопрогноз"_s);
    EXPECT_EQ(valueAt(form, debt, 1), 400);
    click(form, u"Автопрогноз"_s);
    EXPECT_EQ(valueAt(form, debt, 1), 0);

    shell.texts.clear();
    for (int page : {0, 1, 2, 3, 4}) {
        form.showPage(page);
        shell.answers = {Answer::Ok};
        click(form, u"Автопрогноз"_s);
    }
    EXPECT_EQ(shell.texts, QStringList(5, u"Все данные, занесенные ранее пользователем, будут потеряны."_s))
        << "also where all terms are the usual ones";
}

TEST_F(PartnerWindows, ACopiedPeriodLeavesTheRepaymentsOfItsOwnDebts)
{
    plan();
    TPrimaryGridForm &form = window(View::PaymentTerms);
    const int second = int(form.table().spec().columns.size()), third = 2 * second;
    const QString atOnce = u"оплачено в периоде"_s, later = u"краткосрочная задолженность"_s;
    enter(form, atOnce, second, 60), enter(form, later, second, 40);
    enter(form, u"краткосрочной"_s, third, 100);
    select(form, atOnce, second);
    choose(form, u"Копирование по периоду"_s);
    EXPECT_EQ(valueAt(form, later, third), 40);
    EXPECT_EQ(valueAt(form, u"краткосрочной"_s, third), 100);
}

TEST_F(PartnerWindows, ACopiedMonthLeavesTheTermsOfTaxesThatItDoesNotCharge)
{
    const TProject &project = create(PeriodKind::Month, 2012, 2012, ProjectCreateStruct::Production, false);
    TPrimaryGridForm &form = window(View::PaymentTerms);
    form.showPage(4);
    unfold(form.table());
    select(form, u"- начислено и выплачено"_s, 2);
    choose(form, u"Копирование по периоду"_s);
    const TVyrItem &landTax = requireRow(project, TaxRow::LandTax.in(Family::Payments));
    EXPECT_EQ(landTax.GetData(3, Payment::LaterShare), Fixed::whole(100));
}

TEST_F(PartnerWindows, TermsListThePartnersInUseAndTheirExcise)
{
    TProject &project = plan();
    TVyrItem &wine = addProduct(project, u"Вино"_s, ProductOption::Excise);
    addPartner(project, 2, TPartnerRecord::Buyer, u"Юг"_s);
    TPartnerItem &north = addPartner(project, 1, TPartnerRecord::Buyer);
    project.command([&] {
        TCustomerItem &sold = partnerLinksOf(wine, RowGroup::Customers)->add(north);
        sold.SetData(1, CustomerCode::Sum, number(100));
        sold.SetData(1, CustomerCode::Excise, number(50));
    });
    TPrimaryGridForm &form = window(View::PaymentTerms);
    EXPECT_EQ(names(form), (QStringList{North, Others, u"В целом по продукции"_s}));
    EXPECT_EQ(valueAt(form, North, 2), 50);
    EXPECT_EQ(valueAt(form, North, 3), 30);

    const QString byHand = u"Ввод акцизов вручную"_s;
    const auto isPressed = [&] {
        const auto buttons = form.findChildren<QToolButton *>();
        return (*std::ranges::find(buttons, byHand, &QToolButton::text))->isChecked();
    };
    enterShares(project, north, 1, {60, 0, 40, 0});
    for (int press = 0; press < 3; ++press)
        click(form, byHand); // nothing has been typed yet
    EXPECT_TRUE(isPressed());
    TestPlan::enter(north, TermsCode::excise(Term::ShortDebt), {5});
    shell.answers = {Answer::Cancel, Answer::Ok};
    click(form, byHand);
    EXPECT_TRUE(isPressed());
    EXPECT_TRUE(holds(north, TermsCode::excise(Term::ShortDebt), {5}));
    picture(form, u"terms-excise"_s);
    click(form, byHand);
    EXPECT_FALSE(isPressed());
    EXPECT_TRUE(holds(north, TermsCode::excise(Term::ShortDebt), {20}));
    EXPECT_EQ(shell.texts, QStringList(2, u"Акцизы, введенные вручную, будут рассчитаны заново."_s));

    form.showPage(3);
    EXPECT_EQ(names(form).size(), 7);
    EXPECT_FALSE(canEnter(form, names(form).last(), 0)); // nothing is owed yet
    EXPECT_TRUE(canEnter(form, names(form).last(), 2));
    picture(form, u"terms-wages"_s);
    form.showPage(4);
    form.table().toggle(form.current().row);
    picture(form, u"terms-taxes"_s);
}

TEST_F(PartnerWindows, TheDirectoryRemovesOnlyACounterpartyThatIsNotInUse)
{
    TProject &project = plan();
    project.entNum = 1;
    addSold(project, 18).links.add(addPartner(project, 1, TPartnerRecord::Buyer));
    addPartner(project, 2, TPartnerRecord::Buyer, u"Юг"_s);
    inNextDialog([](QDialog &dialog) {
        for (const QString &name : {North, u"Юг"_s}) {
            dialog.findChild<QLineEdit *>()->setText(name);
            const auto buttons = dialog.findChildren<QPushButton *>();
            QPushButton *remove =
                *std::ranges::find_if(buttons, [](auto *b) { return b->text().remove(u'&').startsWith(u"Удалить"); });
            EXPECT_EQ(remove->isEnabled(), name != North);
            if (remove->isEnabled()) {
                inNextDialog([](QDialog &) { ::click(u"&Да"_s); });
                remove->click();
            }
        }
        confirm(dialog);
    });
    ShowCustomerInfo(&views(), nullptr);
    EXPECT_TRUE(TPartnersFamily::of(project).record(1));
    EXPECT_FALSE(TPartnersFamily::of(project).FindPartnerRow(2, TPartnerRecord::Buyer));
}

TEST_F(PartnerWindows, TheDirectoryKeepsNoGeneralList)
{
    TSelectCustomers record = directoryRecord(&plan());
    EXPECT_FALSE(CallLinkPartnersToDB(record, nullptr));
}

} // namespace
