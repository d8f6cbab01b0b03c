#include "Importing.h"

#include "model/import/FedHead.h"

namespace {

using FedFile = Importing;

std::optional<Fixed> fixed(long double value) { return Fixed::fromReal(value); }

} // namespace

TEST_F(FedFile, ReadsNumbersAsAccountantsWriteThem)
{
    const std::pair<QStringView, std::optional<Fixed>> cases[] = {{u"1 234,56", fixed(1234.56L)},
        {u"1.234,56", fixed(1234.56L)}, {u"1,234.56", fixed(1234.56L)}, {u"1.234.567,89", fixed(1234567.89L)},
        {u"1.234.567", fixed(1234567)}, {u"1,234,567", fixed(1234567)}, {u"1.000", fixed(1)},
        {u"-1\u00a0000,5", fixed(-1000.5)}, {u"+7", fixed(7)}, {u",5", fixed(0.5)}, {u"0,00016", fixed(0.0002L)},
        {u"abc", {}}, {u"(5)", {}}, {u"-", {}}, {u"", {}}, {u"1-2", {}}, {u"99999999999999999999", {}}};
    for (const auto &[text, expected] : cases)
        EXPECT_EQ(ParseFEDNumber(text), expected) << text.toString().toStdString();
    EXPECT_EQ(ParseFEDNumber(u"922 337,2036", 1e9), Fixed::fromRaw(9'223'372'036'000'000'000));
    EXPECT_EQ(ParseFEDNumber(u"922 337,2037", 1e9), std::nullopt);
}

TEST_F(FedFile, ReadsTheEndOfAMonthAsTheStartOfTheNext)
{
    const std::pair<QStringView, QDate> cases[] = {{u"1.1.2005", {2005, 1, 1}}, {u"31 . 3 . 2005", {2005, 4, 1}},
        {u"28.03.2005", {2005, 3, 29}}, {u"30.02.2005", {}}, {u"2005-01-01", {}}, {u"1.1.1.2005", {}}};
    for (const auto &[text, expected] : cases)
        EXPECT_EQ(ParseFEDDate(text), expected) << text.toString().toStdString();
}

TEST_F(FedFile, SplitsSectionsAndFields)
{
    TFEDFile file(
        bytesOf(u"[Баланс]|0;0|[Период]\n [БАЛАНС] \r|// note|\t10;;5 |10;5;|;|[Отчет|1;1|[Баланс]|2;2|\x1A"_s));
    ASSERT_EQ(file.blocks.size(), 1u);
    Texts seen;
    file.forLines(file.blocks[0], u"Баланс", [&](const FedLine &line) {
        seen.push_back(std::to_string(line.FieldCount()) + ':' + line.text(1).toStdString());
        line.log(u"Здесь");
    });
    EXPECT_EQ(seen, (Texts{"3:", "2:5", "1:"}));
    EXPECT_EQ(file.protocol.Errors().join(u' '), u"Здесь (строка 7). Здесь (строка 8). Здесь (строка 9)."_s);
}

TEST_F(FedFile, DescribesItsVariant)
{
    TFEDFile file(bytesOf(u"[ВЕРСИЯ]|2,2|[Предприятие]|Завод|77;;20.30|МЛРД ЕВРО|7|"
                          "[Период]|01.10.2005|31.12.2005|[Период]|01.01.2005|31.03.2005"_s));
    const ProjectCreateStruct wishes = ReadFEDHead(file);
    EXPECT_EQ(std::tuple(wishes.EntName, wishes.CodeINN, wishes.CodeOKPO, wishes.CodeOKVED),
        std::tuple(u"Завод"_s, u"77"_s, QString(), u"20.30"_s));
    EXPECT_EQ(
        std::tuple(wishes.EntType, wishes.CurrencyID, wishes.ScaleID, wishes.ScaleValue), std::tuple(100, 978, 9, 1e9));
    EXPECT_EQ(std::tuple(wishes.TimeType, wishes.FromTime, wishes.ToTime),
        std::tuple(PeriodKind::Quarter, QDate(2005, 4, 1), QDate(2006, 1, 1)));
    EXPECT_EQ(std::pair(file.blocks[0].period, file.blocks[1].period), std::pair(1, 4));
}

TEST_F(FedFile, OfTheFirstVersionBringsOnlyTheStatementsOfATrader)
{
    imported(u"[Версия]|1.0|[Предприятие]|Лавка|77;00;71100|руб.|[Период]|01.02.2004|29.02.2004|"
             "[Отчет]|010;5|[Товары]|1;Чай|[Использование прибыли]|10;1"_s);
    EXPECT_EQ(std::pair(variant->entType, variant->extraCode), std::pair(int(Activity::Trade), u"71100"_s));
    EXPECT_EQ(report(10), Values{5});
    EXPECT_TRUE(rowsNamed(u"Чай").empty());
    EXPECT_EQ(money(FactProfitUseRow::Total), Values{0});
}

TEST_F(FedFile, IsRefusedWithItsReason)
{
    const QString good = head(ProjectCreateStruct::Services), dates = u"01.01.2012|31.03.2012"_s;
    const auto with = [&good](const QString &old, const char16_t *text) {
        return bytesOf(QString(good).replace(old, QString::fromUtf16(text)));
    };
    const QStringView version =
                          u"Версия файла, указанная в разделе \"Версия\", не поддерживается данной версией программы!",
                      activity = u"Недопустимый код вида деятельности",
                      interval = u"Недопустимый временной интервал в разделе \"Период\"!",
                      date = u"Недопустимое значение даты в разделе \"Период\"!";
    const std::pair<QByteArray, QStringView> cases[] = {
        {{}, u"Раздел \"Версия\" пуст или не найден!"},
        {good.toUtf8(), u"Раздел \"Версия\" пуст или не найден!"},
        {with(u"2.2"_s, u"2.21"), version},
        {with(u"2.2"_s, u"-1"), version},
        {with(u"2.2"_s, u"две"), version},
        {with(u"|тыс. руб.|3"_s, u""), u"Раздел \"Предприятие\" пуст, не найден или заполнен не полностью!"},
        {with(u";00000000;20.30"_s, u";"),
            u"Некорректно заполнена строка с ИНН, ОКПО и ОКОНХ в разделе \"Предприятие\"!"},
        {with(u"|3|"_s, u"|"), u"Не указан код вида деятельности"},
        {with(u"|3|"_s, u"|5|"), activity},
        {with(u"|3|"_s, u"|101|"), activity},
        {with(u"|3|"_s, u"|услуги|"), activity},
        {with(u"руб"_s, u"иен"), u"Неизвестная валюта в разделе \"Предприятие\"!"},
        {with(u"[Период]"_s, u"[Год]"), u"Не найдено ни одного заполненного раздела \"Период\"!"},
        {with(dates, u"01.01.2012"), u"Раздел \"Период\" заполнен не полностью!"},
        {with(dates, u"01.01.2012|31.04.2012"), u"Неверный формат даты в разделе \"Период\"!"},
        {with(dates, u"01.07.2013|31.12.2013"), interval},
        {bytesOf(good + u"[Период]|01.04.2012|30.09.2012"_s), interval},
        {with(dates, u"31.03.2012|01.01.2012"), interval},
        {with(dates, u"15.01.2005|14.04.2005"), interval},
        {with(dates, u"01.03.2005|31.05.2005"), date},
        {with(dates, u"01.01.12|31.03.12"), date},
        {bytesOf(good + u"[Период]|"_s + dates), date},
        {bytesOf(good + u"[Период]|01.01.2912|31.03.2912"_s), date},
        {bytesOf(good + u"[Период]|01.01.2013|31.12.2013"_s),
            u"Недопустимо для разных периодов указывать разный временной интервал в разделе \"Период\"!"},
    };
    for (const auto &[bytes, reason] : cases) {
        EXPECT_FALSE(importBytes(bytes));
        EXPECT_EQ(shell.texts.join(u'|'), reason.toString()) << Cp1251::decode(bytes).toStdString();
    }
    shell.texts.clear();
    for (const QString &name : {path("none.fed"), folder.path()}) {
        EXPECT_FALSE(ImportFromFedFile(*manager, name, *this));
        EXPECT_EQ(shell.texts.value(shell.texts.size() - 1), u"Ошибка чтения из файла %1!"_s.arg(name));
    }
    EXPECT_EQ(manager->Count(), 0);
}
