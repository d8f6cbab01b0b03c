#include "FedHead.h"

#include "model/rows/StdRow.h"

#include <algorithm>

namespace {

[[noreturn]] void refuseFile(const char16_t *reason) { throw Error(QString::fromUtf16(reason)); }

[[noreturn]] void refusePeriodDate() { refuseFile(u"Недопустимое значение даты в разделе \"Период\"!"); }

Fixed readFedVersion(const TFEDFile &file)
{
    const auto lines = file.ReadSection(u"Версия");
    if (lines.empty())
        refuseFile(u"Раздел \"Версия\" пуст или не найден!");
    const Fixed version = ParseFEDNumber(lines.front().text).value_or(Fixed());
    if (version <= Fixed() || version > FedVersion::Latest)
        refuseFile(u"Версия файла, указанная в разделе \"Версия\", не поддерживается данной версией программы!");
    return version;
}

void readEnterpriseCodes(const FedLine &line, Fixed version, ProjectCreateStruct &wishes)
{
    constexpr int LongestInn = 13, LongestOkpo = 9, LongestOkved = 9, LongestOkonh = 7;
    if (line.FieldCount() < 2)
        refuseFile(u"Некорректно заполнена строка с ИНН, ОКПО и ОКОНХ в разделе \"Предприятие\"!");
    wishes.CodeINN = line.text(0).left(LongestInn);
    wishes.CodeOKPO = line.text(1).left(LongestOkpo);
    if (version >= FedVersion::Okved)
        wishes.CodeOKVED = line.text(2).left(LongestOkved);
    else
        wishes.ExtraCode = line.text(2).left(LongestOkonh);
}

int readActivityCode(QStringView text)
{
    using Wishes = ProjectCreateStruct;
    constexpr int OtherActivityToo = 7;
    const int code = text.toInt();
    if (code == OtherActivityToo || code == Wishes::OtherActivity)
        return Wishes::OtherActivity;
    if (code < Wishes::Production || code > Wishes::Agriculture)
        refuseFile(u"Недопустимый код вида деятельности");
    return code;
}

// The old classifier keeps its section 7 for trade.
int activityOfOkonh(const QString &code)
{
    return code.startsWith(u'7') ? ProjectCreateStruct::Trade : ProjectCreateStruct::Production;
}

// The first word of each list that occurs anywhere in the line counts.
void readMoneyUnit(QStringView text, ProjectCreateStruct &wishes)
{
    struct Word {
        QStringView part;
        int meaning;
    };
    constexpr int Dollar = 840, Euro = 978;
    static constexpr Word currencies[] = {
        {u"руб", Currency::Rouble}, {u"долл", Dollar}, {u"евро", Euro}, {u"ст", Currency::Pound}};
    static constexpr Word powersOfTen[] = {{u"тыс", 3}, {u"млн", 6}, {u"млрд", 9}};
    const auto named = [text](std::span<const Word> words) {
        const auto found =
            std::ranges::find_if(words, [text](Word word) { return text.contains(word.part, Qt::CaseInsensitive); });
        return found == words.end() ? 0 : found->meaning;
    };
    wishes.CurrencyID = named(currencies);
    if (wishes.CurrencyID == 0)
        refuseFile(u"Неизвестная валюта в разделе \"Предприятие\"!");
    wishes.ScaleID = named(powersOfTen);
    wishes.ScaleValue = std::ranges::find(Currency::scales(), wishes.ScaleID, &Currency::Scale::id)->value;
}

void readEnterprise(TFEDFile &file, ProjectCreateStruct &wishes)
{
    enum { NameLine, CodesLine, MoneyLine, ActivityLine };
    const auto lines = file.ReadSection(u"Предприятие");
    if (lines.size() <= MoneyLine)
        refuseFile(u"Раздел \"Предприятие\" пуст, не найден или заполнен не полностью!");
    wishes.EntName = storableText(lines[NameLine].text);
    readEnterpriseCodes(FedLine(lines[CodesLine], file.protocol), file.version, wishes);
    const bool namesActivity = file.version >= FedVersion::Activities;
    if (namesActivity && lines.size() <= ActivityLine)
        refuseFile(u"Не указан код вида деятельности");
    wishes.EntType = namesActivity ? readActivityCode(lines[ActivityLine].text) : activityOfOkonh(wishes.ExtraCode);
    wishes.ActivityCode = wishes.EntType;
    readMoneyUnit(lines[MoneyLine].text, wishes);
}

PeriodKind kindOfInterval(QDate start, QDate end)
{
    const int months = monthsBetween(start, end) - (end.day() < start.day() ? 1 : 0);
    for (PeriodKind kind : {PeriodKind::Year, PeriodKind::Quarter, PeriodKind::Month}) {
        if (months == monthsPerPeriod(kind))
            return kind;
    }
    refuseFile(u"Недопустимый временной интервал в разделе \"Период\"!");
}

// `kind` is that of the blocks before; None for the first.
PeriodKind dateBlock(FedBlock &block, PeriodKind kind)
{
    constexpr int FirstYear = 1991, LastYear = 2999;
    const auto lines = block.ReadSection(u"Период");
    if (lines.size() < 2)
        refuseFile(u"Раздел \"Период\" заполнен не полностью!");
    const QDate start = ParseFEDDate(lines[0].text), end = ParseFEDDate(lines[1].text);
    if (!start.isValid() || !end.isValid())
        refuseFile(u"Неверный формат даты в разделе \"Период\"!");
    const PeriodKind own = kindOfInterval(start, end);
    if (kind != PeriodKind::None && own != kind)
        refuseFile(u"Недопустимо для разных периодов указывать разный временной интервал в разделе \"Период\"!");
    const int year = end.addDays(-1).year();
    if (end != startOfPeriod(own, end) || year < FirstYear || year > LastYear)
        refusePeriodDate();
    block.end = end;
    return own;
}

// A period without a block stays empty.
void readFedPeriods(std::vector<FedBlock> &blocks, ProjectCreateStruct &wishes)
{
    if (blocks.empty())
        refuseFile(u"Не найдено ни одного заполненного раздела \"Период\"!");
    for (FedBlock &block : blocks)
        wishes.TimeType = dateBlock(block, wishes.TimeType);
    std::ranges::sort(blocks, {}, &FedBlock::end);
    wishes.FromTime = blocks.front().end;
    wishes.ToTime = blocks.back().end;
    int before = 0;
    for (FedBlock &block : blocks) {
        block.period = 1 + monthsBetween(wishes.FromTime, block.end) / monthsPerPeriod(wishes.TimeType);
        if (std::exchange(before, block.period) == block.period || block.period > TDateManager::MostPeriods)
            refusePeriodDate();
    }
}

} // namespace

ProjectCreateStruct ReadFEDHead(TFEDFile &file)
{
    ProjectCreateStruct wishes{.IsFact = true, .InTotal = int(Entry::Whole)};
    file.version = readFedVersion(file);
    readEnterprise(file, wishes);
    readFedPeriods(file.blocks, wishes);
    return wishes;
}
