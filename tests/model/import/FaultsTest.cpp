#include "Importing.h"

#include "tests/model/Damage.h"

#include <QRegularExpression>

namespace {

constexpr int Production = ProjectCreateStruct::Production, Trade = ProjectCreateStruct::Trade,
              Services = ProjectCreateStruct::Services;

struct FaultyFile : Importing {
    void expectTooLarge(const QByteArray &bytes)
    {
        EXPECT_FALSE(importBytes(bytes));
        EXPECT_TRUE(shell.texts.join(u'|').contains(u"слишком много данных")) << qPrintable(shell.texts.join(u'|'));
        EXPECT_EQ(manager->Count(), 0);
    }
};

struct DamagedFile : Importing, testing::WithParamInterface<std::string> { };

QString numberedLines(const QString &pattern, int count)
{
    QString lines;
    for (int number = 1; number <= count; ++number)
        lines += QString(pattern).replace(u'#', QString::number(number)).replace(u'^', QString::number(number - 1));
    return lines;
}

// Most damage to bytes ends at the head of the file; this keeps the head and confuses the lines below it.
QByteArray confused(const QByteArray &bytes, std::mt19937 &random)
{
    constexpr int HeadLines = 10;
    static const QByteArrayList odd = {"", "0", "-1", "7", "8", "27", "33", "51", "256", "65548", "11.11", "12.11", ".",
        "922337203685", "-922337203685", "922337203685477", "0,0001", "1e99", "\x01\x98"};
    QByteArrayList lines = bytes.split('\n');
    const auto below = [&random](qsizetype end) { return qsizetype(random() % std::uint32_t(end)); };
    const auto anyLine = [&]() -> QByteArray & { return lines[HeadLines + below(lines.size() - HeadLines)]; };
    for (qsizetype change = below(24); change >= 0; --change) {
        QByteArray &target = anyLine();
        QByteArrayList fields = target.trimmed().split(';');
        const QByteArrayList others = anyLine().trimmed().split(';');
        if (fields.size() == 1 && target.count('.') == 2) // a date
            continue;
        fields[below(fields.size())] = below(2) ? odd[below(odd.size())] : others[below(others.size())];
        target = below(8) ? fields.join(';') : anyLine();
    }
    return lines.join('\n');
}

} // namespace

TEST_F(FaultyFile, KeepsWhatIsSound)
{
    imported(head(Services) + u"[Продукция]|7;Стрижка|[Реализация]|9;36;4|7;84;12|[Отчет]|2110;120"_s);
    EXPECT_EQ(protocol, Texts{"Не найдена статья с кодом <9> (строка 14)."});
    EXPECT_EQ(
        std::pair(money(TotalRow::Revenue), money(FactRevenueRow::Difference)), std::pair(Values{84}, Values{-36}));

    imported(head(Services) + u"[Затраты косвенные]|4;Полотенца;0|5;Журналы;прочее|6;Вода;0|[Затраты]|4;13|6;8"_s);
    EXPECT_EQ(protocol, Texts{"Неизвестный тип статьи постоянных затрат (строка 13)."});
    EXPECT_EQ(std::pair(money(u"Полотенца"), money(u"Вода")), std::pair(Values{13}, Values{8}));

    imported(head(Services) + u"[Отчет]|2210;(17)|2340;62"_s);
    EXPECT_EQ(protocol, Texts{"Недопустимое число <(17)> (строка 12)."});
    EXPECT_EQ(std::pair(report(2210), report(2340)), std::pair(Values{0}, Values{62}));

    imported(head(Services)
        + u"[Персонал]|3;Ученики;7|4;Мастера;7|[ФЗП]|3;11;2|4;;3|"
          "[Продукция]|7;Стрижка|[Реализация]|7;84;12|[ФЗП_Нормативы]|7;4;3,5"_s);
    EXPECT_EQ(protocol, Texts{"Не заданы нормативы для статьи с кодом <3> (строка 15)."});
    EXPECT_EQ(std::pair(money(u"Мастера"), money(u"Ученики")), std::pair(Values{42}, Values{0}));

    imported(head(Services) + u"[Баланс]|1150;340|1230;27|1520;305"_s);
    EXPECT_EQ(protocol, Texts());
    ASSERT_EQ(problems().size(), 1u);
    EXPECT_TRUE(QString::fromStdString(problems()[0]).contains(QRegularExpression(u"^10001: .* 62[ ,\u00a0]"_s)))
        << problems()[0];
}

TEST_F(FaultyFile, NamesTheLineOfEachFault)
{
    const QString rows = u"[Продукция]|1;Двери|1.2;Дубовые|[Персонал]|3;Сборщики;7|"
                         "[Материальные ресурсы]|4;Лес;1|4.5;Доска;1|[Затраты прямые]|6;Взносы;27|"_s;
    const struct {
        int activity;
        QString lines; // the last one is faulty
        const char *complaint;
    } cases[] = {
        {Production, u"[Продукция]|1"_s, "Описание статьи продукции содержит недостаточно информации"},
        {Production, u"[Товары]|1.;Двери"_s, "Не задан код продукции"},
        {Trade, u"[Продукция]|;;"_s, "Не задано название товара"},
        {Services, u"[Персонал]|1;Мастера;5"_s, "Задана недопустимая категория группы работников"},
        {Services, u"[Персонал]|1;Мастера;7|1.2;Контора;33"_s, "Не найдена статья с кодом <2>"},
        {Production, u"[Материальные ресурсы]|1;Доска;7"_s, "Недопустимый тип статьи материальных ресурсов"},
        {Production, u"[Персонал]|1;Мастера;7|[Материальные ресурсы]|1.2;Доска;1"_s, "Не найдена статья с кодом <2>"},
        {Production, u"[Затраты прямые]|1;Тара;91"_s, "Недопустимый тип статьи переменных затрат"},
        {Services, u"[Затраты прямые]|1;;3"_s, "Не задано название статьи переменных затрат"},
        {Services, u"[Затраты прямые]|1;Тара;3|2;Вывоз;51|[Ресурсы]|2;5"_s, "Не найдена статья с кодом <2>"},
        {Trade, u"[Затраты косвенные]|1;Взносы;27"_s, "Неизвестный тип статьи издержек обращения"},
        {Services, u"[Затраты косвенные]|1;Износ;65548"_s, "Неизвестный тип статьи постоянных затрат"},
        {Services, u"[Затраты косвенные]|1;Износ;12|2;Износ;12"_s,
            "Недопустимо наличие нескольких статей постоянных затрат одного типа"},
        {Production, u"[Персонал]|1;Мастера;8|2;Наладчики;8|[ФЗП]|2;5|1;5"_s, "Не найдена статья с кодом <1>"},
        {Production, rows + u"[ФЗП]|5;10"_s, "Не найдена статья с кодом <5>"},
        {Production, rows + u"[Затраты]|;10"_s, "Не задан код статьи"},
        {Production, rows + u"[Нормативы]|1;5;1"_s, "Не найдена статья с кодом <1>"},
        {Production, rows + u"[Нормативы]|2;4;1"_s, "Не найдена статья с кодом <4>"},
        {Production, rows + u"[Нормативы]|2;6;1"_s, "Не найдена статья с кодом <6>"},
        {Production, rows + u"[ФЗП_Нормативы]|1.2;5;1"_s, "Не найдена группа рабочих с кодом <5>"},
        {Production, rows + u"[Нормативы]|2;5;1|[Период]|01.04.2012|30.06.2012|[Ресурсы]|5;10;3"_s,
            "Не заданы нормативы для статьи с кодом <5>"},
        {Services, u"[ФЗП_Нормативы]|;1;1"_s, "Не задан код услуги"},
        {Services, u"[Использование прибыли]|50;1"_s, "Неизвестный тип статьи"},
        {Services, u"[Отчет]|2110;922337203686"_s, "Недопустимое число <922337203686>"},
    };
    for (const auto &[activity, lines, complaint] : cases) {
        const QString text = head(activity) + lines;
        imported(text);
        EXPECT_EQ(protocol, Texts{complaint + (" (строка " + std::to_string(text.count(u'|') + 1) + ").")});
    }
    imported(head(Services) + u"[Затраты]|1;2;3"_s);
    EXPECT_EQ(protocol, Texts{"Строка 12 содержит недопустимое число полей"});
}

TEST_F(FaultyFile, IsDroppedWhenTheUserSaysSo)
{
    TProject &other = create("План");
    const QByteArray faulty = bytesOf(head(Services) + u"[Отчет]|2110;много"_s);
    keepsVariant = false;
    EXPECT_FALSE(importBytes(faulty));
    namesVariant = false;
    EXPECT_FALSE(importBytes(faulty));
    EXPECT_EQ(protocol, Texts());
    EXPECT_EQ(shell.texts, QStringList());
    EXPECT_EQ(std::pair(manager->Count(), manager->GetCurrentProject()), std::pair(1, &other));
}

TEST_F(FaultyFile, LosesNoAmountToMissingParentsOrLongCodes)
{
    imported(head(Services)
        + u"[Продукция]|2.1;Ремонт|1.2;Мой\001ка|код-длиннее-А;А|код-длиннее-Б;Б|[Реализация]|2;5|код-длиннее-Б;7"_s);
    EXPECT_EQ(protocol, Texts{"Не найдена статья с кодом <2> (строка 12)."});
    EXPECT_EQ(row(u"Мой?ка").parent(), &row(u"Ремонт"));
    EXPECT_EQ(std::pair(money(u"Б"), row(u"Б").GetCode()), std::pair(Values{7}, u"код-длиннее"_s));
    EXPECT_EQ(money(TotalRow::Revenue), Values{12});
}

TEST_F(FaultyFile, WithTenThousandLevelsKeepsItsTotals)
{
    const TProject &first = imported(head(Production) + u"[Продукция]|0;П|"_s + numberedLines(u"^.#;П|"_s, 10000)
        + u"[Реализация]|10000;5|[Материальные ресурсы]|0;М;1|"_s + numberedLines(u"^.#;М;1|"_s, 100)
        + u"[Ресурсы]|26;3"_s);
    EXPECT_EQ(std::pair(money(TotalRow::Revenue), money(CostRow::Total)), std::pair(Values{5}, Values{3}));
    variant->SaveToFile(path("deep.var"));
    const Owned<TProject> reopened = openVariant(path("deep.var"), manager.get());
    EXPECT_EQ(Books::of(*reopened->GainTotalItem()), Books::of(*first.GainTotalItem()));
    EXPECT_EQ(Books::of(*reopened->ExpensesTotalItem()), Books::of(*first.ExpensesTotalItem()));
}

TEST_F(FaultyFile, ThatIsHugeIsRefused)
{
    expectTooLarge(QByteArray(TFEDFile::MostBytes + 1, ' '));
    expectTooLarge(bytesOf(head(Services)) + QByteArray(4'000'000, '\n'));
    expectTooLarge(bytesOf(head(Services) + u"[Период]|"_s.repeated(2000)));
    expectTooLarge(bytesOf(head(Services) + u"[Продукция]|x|"_s + numberedLines(u"#;П|"_s, 33000)));
    EXPECT_EQ(protocol.size(), 1u);
    expectTooLarge(bytesOf(head(Production) + u"[Продукция]|"_s + numberedLines(u"#;П|"_s, 3000)
        + u"[Нормативы]|1;1;1|"_s + u"[Материальные ресурсы]|"_s + numberedLines(u"#;М;1|"_s, 3000)));
}

TEST_F(FaultyFile, CountsTheFaultsThatItCannotList)
{
    imported(head(Services) + u"[Затраты]|"_s + u"x|"_s.repeated(ImportProtocol::MostEntries + 7));
    EXPECT_EQ(protocol.size(), ImportProtocol::MostEntries + 1u);
    EXPECT_EQ(protocol.back(), "Остальные ошибки (7) не показаны.");
}

// TARVIK_DAMAGES sets the number of attempts.
TEST_P(DamagedFile, EndsInAVariantThatCanBeSavedOrInARefusal)
{
    const QByteArray codePages[] = {sample(GetParam()), sampleIn866(GetParam())};
    const TProject &other = imported(codePages[0]);
    const Texts before = allFigures(other);
    const int attempts = std::max(qEnvironmentVariableIntValue("TARVIK_DAMAGES"), 100);
    int made = 0;
    for (int seed = 0; seed < attempts && !HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        std::mt19937 random(static_cast<unsigned>(seed));
        const QByteArray &sound = codePages[seed / 2 % 2];
        if (importBytes(seed % 2 ? damaged(sound, random) : confused(sound, random))) {
            ++made;
            ASSERT_TRUE(manager->SaveProject(*variant));
            EXPECT_TRUE(
                sameFigures(*variant, *openVariant(manager->Variants().fileName(*variant->varNum), manager.get())));
            manager->DeleteVariant(*variant->varNum);
        }
        EXPECT_EQ(shell.texts.size(), variant ? 0 : 1);
        EXPECT_FALSE(shell.texts.join(u' ').contains(u"при создании")) << qPrintable(shell.texts.join(u' '));
        EXPECT_EQ(std::pair(manager->Count(), shell.waiting), std::pair(1, 0));
    }
    EXPECT_GT(made, attempts / 3);
    EXPECT_EQ(allFigures(other), before);
}

INSTANTIATE_TEST_SUITE_P(
    Import, DamagedFile, testing::Values("bakery", "poultry-farm", "stationer", "laundry", "wharf", "tannery"));
