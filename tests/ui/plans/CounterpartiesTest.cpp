#include "PlanByKeys.h"

#include "ui/partners/PartnerCommands.h"

// Products, materials and assets with counterparties from the directory, all through the windows.

namespace {

const QString Abroad = u"Совместное предприятие \"Международная торгово-промышленная\""_s, Local = u"Север"_s,
              OtherBuyers = u"Прочие покупатели"_s, OtherSuppliers = u"Прочие поставщики"_s,
              CustomsTotal = u"Ввозные таможенные платежи, всего"_s, Cash = u"Денежные средства"_s;

enum FactorColumn { Sum, Quantity, Price };
constexpr int TaxSumColumn = 2;

class Counterparties : public PlanByKeys {
protected:
    // Both have every role.
    void startWithDirectory(int activity = ProjectCreateStruct::Production)
    {
        startPlan(PeriodKind::Quarter, QDate(2013, 1, 1), 2, activity);
        inDirectory([](QDialog &directory) {
            for (const QString &name : {Abroad, Local}) {
                inNextDialog(andFinishing([&](QDialog &card) {
                    type(name);
                    for (QAbstractButton *role : card.findChildren<QAbstractButton *>()) {
                        if (role->isCheckable())
                            QTest::keyClick(role, Qt::Key_Space);
                    }
                }));
                tick(directory, {u"Добавить"_s});
            }
        });
    }
    void inDirectory(const DialogSteps &steps)
    {
        inNextDialog(andFinishing(steps));
        ShowCustomerInfo(&views(), nullptr);
    }
    bool canBeDeleted(const QString &name)
    {
        bool can = false;
        inDirectory([&](QDialog &directory) {
            type(name);
            can = std::ranges::any_of(directory.findChildren<QPushButton *>(), [](const QPushButton *button) {
                return button->text().remove(u'&').startsWith(u"Удалить") && button->isEnabled();
            });
        });
        return can;
    }

    static Form &withAllPartners(Form &form)
    {
        pick(form, u"Формирование списка"_s, andFinishing(ticking({u"Добавить все"_s})));
        return form;
    }
    static void markAsForeign(Form &form, const QString &box)
    {
        pick(goDownTo(form, Abroad), u"Изменение характеристик"_s, andFinishing(ticking({box})));
    }
    // Nothing may be left of it: no line, no window of its payments, no use in the directory.
    void dropForeignPartner(Form &form, int viewOfPayments)
    {
        EXPECT_FALSE(canBeDeleted(Abroad));
        ASSERT_TRUE(views().FindView(viewOfPayments));
        shell.answers = {Answer::Yes};
        pick(goDownTo(form, Abroad), u"Удаление по"_s);
        EXPECT_FALSE(views().FindView(viewOfPayments));
        for (IView *view : views().views()) {
            if (const auto *table = dynamic_cast<Form *>(view)) {
                EXPECT_EQ(names(*table).filter(Abroad), QStringList()) << "window " << table->ViewKind();
            }
        }
        EXPECT_TRUE(canBeDeleted(Abroad));
        EXPECT_FALSE(canBeDeleted(Local));
    }
};

} // namespace

TEST_F(Counterparties, BuyAProductForExportAndWithExcise)
{
    startWithDirectory();
    const QString wine = u"Вино виноградное столовое сухое красное выдержанное, в бутылках по 0,75 л"_s;
    Form &volumes = window(View::Production), &sales = window(View::Sales);
    add(volumes, {}, wine, ticking({u"Облагается акцизами"_s}));
    typeIn(volumes, {wine}, {100, 100});
    Form &quantities = withAllPartners(open(volumes, wine, u"Реализация продукции покупателям"_s));
    Form &revenue = open(sales, wine, u"Планирование выручки по покупателям"_s);
    for (const auto &[partner, quantity, price] :
        {std::tuple(OtherBuyers, 10, 50), {Local, 20, 40}, {Abroad, 30, 60}}) {
        typeForAll(quantities, {partner}, quantity);
        typeForAll(revenue, {partner, Price}, price);
    }
    markAsForeign(revenue, u"Продажа на экспорт"_s);
    typeIn(open(revenue, Abroad, u"Вывозные"_s), {u"Вывозные"_s}, {90});
    Form &excise = open(sales, wine, u"Акцизы"_s);
    typeIn(excise, {Local}, {200});

    expectShown(volumes, {wine, 1}, {60, 60});
    expectShown(quantities, {u"Остаток на конец периода"_s}, {40, 80});
    expectShown(sales, {wine, Sum}, {3100, 3100});
    expectShown(excise, {wine}, {200, 0});
    Form &taxes = window(View::Taxes);
    expectShown(taxes, {u"НДС по реализованной"_s, TaxSumColumn}, {270, 234}); // 18 % of 1300 and the excise
    // Two thirds of the profit tax are paid at once: it is 602 and 620.
    expectShown(window(View::Forecast), {Cash}, {3100 - 90 - 401.33, 6200 - 90 - 602 - 413.33});
    window(View::PaymentTerms);
    pictureAll(u"customers"_s);

    dropForeignPartner(quantities, View::ProductExportDuties);
    expectShown(sales, {wine, Sum}, {1300, 1300});
}

TEST_F(Counterparties, DeliverAMaterialByImportAndWithExcise)
{
    startWithDirectory();
    const QString spirit = u"Спирт"_s;
    add(window(View::Materials), u"Сырье и материалы"_s, spirit, ticking({u"Акцизы к зачету"_s}));
    Form &quantities = withAllPartners(open(page(View::Materials, 0), spirit, u"Поставщики"_s));
    Form &purchases = open(page(View::Materials, 1), spirit, u"Поставщики"_s);
    for (const auto &[partner, quantity, price] : {std::tuple(Local, 20, 40), {Abroad, 10, 100}}) {
        typeIn(quantities, {partner}, {double(quantity)});
        typeIn(purchases, {partner, Price}, {double(price)});
    }
    markAsForeign(purchases, u"Закупка по импорту"_s);
    Form &customs = open(purchases, Abroad, u"Ввозные"_s);
    typeIn(customs, {u"Ввозные сборы"_s}, {10});
    typeIn(customs, {u"Ввозные таможенные пошлины"_s}, {100});
    typeIn(customs, {u"Акцизы"_s}, {50});
    Form &excise = open(page(View::Materials, 1), spirit, u"Акцизы"_s);
    typeIn(open(excise, {}, u"Акцизы по поставщикам"_s), {Local}, {200});

    expectShown(customs, {CustomsTotal}, {367, 0});
    expectShown(page(View::Materials, 1), {spirit + u"/Приобретено"_s, Sum}, {1800, 0});
    expectShown(quantities, {u"Остаток на конец периода"_s}, {30, 30});
    const QString exciseInStock = u"Сумма акцизов, приходящаяся на остаток ресурса на конец периода"_s;
    expectShown(excise, {exciseInStock}, {250, 250});
    expectShown(window(View::Taxes), {u"НДС по приобретенным"_s, TaxSumColumn}, {180, 0});
    page(View::PaymentTerms, 1);
    pictureAll(u"suppliers"_s);

    dropForeignPartner(quantities, View::MaterialCustoms);
    expectShown(excise, {exciseInStock}, {200, 200});
}

TEST_F(Counterparties, DeliverAnAssetByImport)
{
    startWithDirectory();
    const QString press = u"Пресс"_s;
    Form &investments = window(View::Investments);
    add(investments, u"Машины и оборудование"_s, press);
    Form &suppliers = withAllPartners(open(investments, press, u"Приобретение ОС у поставщиков"_s));
    typeIn(suppliers, {Abroad, 0}, {1000, 500});
    typeIn(suppliers, {Local, 1}, {200});
    markAsForeign(suppliers, u"Закупка по импорту"_s);
    Form &customs = open(suppliers, Abroad, u"Ввозные"_s);
    typeIn(customs, {u"Ввозные таможенные пошлины"_s}, {100});

    expectShown(investments, {press, 0}, {1000, 500});
    expectShown(investments, {press, 1}, {200, 0});
    EXPECT_FALSE(canEnter(investments, press)) << "each supplier has its own costs";
    expectShown(window(View::Forecast), {u"Незавершенные"_s}, {1300, 1800});
    page(View::PaymentTerms, 2);
    pictureAll(u"asset suppliers"_s);

    dropForeignPartner(suppliers, View::AssetCustoms);
    expectShown(window(View::Forecast), {u"Незавершенные"_s}, {200, 200});
}

TEST_F(Counterparties, DeliverAndBuyGoods)
{
    startWithDirectory(ProjectCreateStruct::Trade);
    const QString tea = u"Чай"_s, suppliers = u"Приобретение товаров у"_s, customers = u"Реализация товаров по"_s;
    Form &goods = window(View::Goods);
    add(goods, {}, tea, ticking({u"Облагается акцизами"_s}));
    Form &bought = withAllPartners(open(goods, tea, suppliers)), &sold = withAllPartners(open(goods, tea, customers));
    Form &costs = open(window(View::GoodsPurchases), tea, suppliers);
    Form &revenue = open(window(View::GoodsSales), tea, customers);
    for (const auto &[partner, quantity] : {std::pair(Local, 20.0), {Abroad, 10.0}}) {
        typeIn(bought, {partner}, {quantity});
        typeIn(costs, {partner, Price}, {100});
        typeIn(sold, {partner}, {0, quantity});
        typeIn(revenue, {partner, Price}, {0, 150});
    }
    markAsForeign(costs, u"Закупка по импорту"_s);
    markAsForeign(revenue, u"Продажа на экспорт"_s);
    Form &customs = open(costs, Abroad, u"Ввозные"_s);
    typeIn(customs, {u"Ввозные"_s}, {100});
    typeIn(customs, {u"Акцизы"_s}, {50});
    typeIn(open(revenue, Abroad, u"Платежи"_s), {u"Вывозные"_s}, {0, 30});

    expectShown(customs, {u"НДС"_s}, {207, 0});
    expectShown(window(View::GoodsPurchases), {tea, Sum}, {3000, 0});
    expectShown(window(View::GoodsSales), {tea, Sum}, {0, 4500});
    expectShown(window(View::Forecast), {u"Запасы"_s}, {3150, 0});
    pictureAll(u"goods"_s);

    shell.answers = {Answer::Yes};
    pick(goDownTo(sold, Abroad), u"Удаление покупателей"_s);
    EXPECT_FALSE(views().FindView(View::GoodsSalePayments));
    dropForeignPartner(bought, View::GoodsCustoms);
    expectShown(window(View::Forecast), {u"Запасы"_s}, {2000, 0});
}

TEST_F(Counterparties, OrderAServiceAndDeliverItsMaterials)
{
    startWithDirectory(ProjectCreateStruct::Services);
    const QString repairs = u"Ремонт"_s, paint = u"Краска"_s;
    Form &services = window(View::ServiceRevenue), &materials = window(View::ServiceMaterials);
    add(services, {}, repairs);
    add(materials, {}, paint);
    Form &consumers = withAllPartners(open(services, repairs, u"Планирование выручки"_s));
    Form &suppliers = withAllPartners(open(materials, paint, u"Поставщики"_s));
    for (const auto &[partner, number] : {std::pair(Local, 2.0), {Abroad, 3.0}}) {
        typeIn(consumers, {partner, Quantity}, {number});
        typeIn(consumers, {partner, Price}, {100});
        typeIn(suppliers, {partner}, {number * 10});
    }

    expectShown(services, {repairs, Sum}, {500, 0});
    expectShown(materials, {paint, 1}, {50, 0});
    pictureAll(u"services"_s);
}

TEST_F(Counterparties, RepayTheDebtsOfTheOpeningBalance)
{
    startWithDirectory();
    Form &balance = window(View::Balance);
    pick(balance, u"Расширенный вид с дополнительными"_s);
    typeOpening(balance, Cash, {1000});
    typeOpening(balance, u"поставщики и"_s, {1000});
    Form &creditors = withAllPartners(open(window(View::Payables), u"за сырье"_s, u"Кредиторы"_s));
    const auto owe = [&](const QString &partner, const QString &amount) {
        key(goDownTo(creditors, partner), Qt::Key_Return, Qt::ControlModifier);
        QTest::keyClicks(&creditors.grid(), amount);
        key(creditors, Qt::Key_Return);
    };
    owe(Local, u"700"_s);
    EXPECT_TRUE(problems().contains(u"700")) << qPrintable(problems());
    owe(Abroad, u"300"_s);
    typeIn(creditors, {Local}, {400, 300});
    typeIn(creditors, {Abroad}, {0, 300});

    EXPECT_EQ(problems(), NoProblems);
    expectShown(window(View::Payables), {u"за сырье"_s}, {400, 600});
    expectShown(window(View::Forecast), {Cash}, {600, 0});
    open(window(View::Receivables), u"Краткосрочная/по контрагентам"_s, u"Дебиторы"_s);
    pictureAll(u"debts"_s);
}
