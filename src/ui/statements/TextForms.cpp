#include "TextForms.h"

#include "FormFrames.h"

#include "model/names/StatementRows.h"
#include "model/statements/FinLocalItems.h"
#include "model/variant/OrgInfo.h"
#include "model/variant/Project.h"
#include "ui/views/TableModel.h"

using namespace Qt::StringLiterals;

namespace {

enum Side { AssetSide, LiabilitySide, OffBalance };

Side sideOf(const TVyrItem &row, int edition)
{
    using namespace BalanceLine;
    const TVyrItem *line = &row;
    while (line->GetIdentNo() >= TFinGlobalInpItem::FirstUserIdent && line->parent())
        line = line->parent();
    const int ident = line->GetIdentNo();
    if (ident >= FirstOffBalance)
        return OffBalance;
    return ident >= FirstLiability || (ident == OwnShares && edition >= FormEdition::Form2004) ? LiabilitySide
                                                                                               : AssetSide;
}

void setCaptions(PrintTable &table, const QString &name, const QString &code, const QStringList &columns = {})
{
    table.fixed[0].caption = name;
    table.fixed[1].caption = code;
    table.periods = QStringList(1);
    for (qsizetype i = 0; i < std::min(columns.size(), qsizetype(table.columns.size())); ++i)
        table.columns[std::size_t(i)].caption = columns[i];
}

// Before 2011 each side is a table of its own.
std::vector<PrintTable> balanceTables(PrintTable all, const TableModel &window, int edition)
{
    const bool isOneTable = edition >= FormEdition::Form2011;
    const std::vector<PrintRow> rows = std::exchange(all.rows, {});
    std::vector<PrintTable> tables(isOneTable ? 1 : 2, all);
    if (isOneTable) {
        setCaptions(tables[0], u"Наименование\nпоказателя"_s, u"Код"_s);
    } else {
        const QStringList columns{u"На начало\nотчетного\nпериода"_s, u"На конец\nотчетного\nпериода"_s};
        setCaptions(tables[AssetSide], u"АКТИВ"_s, u"Код\nстр."_s, columns);
        setCaptions(tables[LiabilitySide], u"ПАССИВ"_s, u"Код\nстр."_s, columns);
    }
    int at = window.fixedRows();
    for (const PrintRow &row : rows) {
        if (const Side side = sideOf(*window.rowAt(at++), edition); side != OffBalance)
            tables[isOneTable ? 0 : side].rows.push_back(row);
    }
    return tables;
}

PrintTable reportTable(PrintTable table, int edition)
{
    if (edition >= FormEdition::Form2011)
        setCaptions(table, u"Наименование показателя"_s, u"Код"_s);
    else
        setCaptions(table, u"Наименование показателя"_s, u"Код\nстр."_s,
            {u"За отчетный\nпериод"_s, u"За аналогич-\nный период\nпрошлого года"_s});
    return table;
}

QString textFormTitle(bool isBalance, int edition, QDate end)
{
    const QString name = isBalance ? u"БУХГАЛТЕРСКИЙ БАЛАНС"_s : u"Отчет о прибылях и убытках"_s;
    if (edition < FormEdition::Form2000)
        return name;
    if (isBalance)
        return name + u"\nна %1 г."_s.arg(LongDateText(end));
    if (edition >= FormEdition::Form2011)
        return name + u"\nза %1 г."_s.arg(PeriodLengthText(end));
    return name + u"\nза период с 1 января по %1 г."_s.arg(LongDateText(end));
}

} // namespace

Printout asTextForm(Printout printout, const TProject &project, const TableModel &window)
{
    const int period = window.periodAt(0), edition = project.editionAt(period);
    const bool isBalance = window.spec().family == Family::Balance;
    const int formNumber = isBalance ? 1 : 2;
    printout.title = textFormTitle(isBalance, edition, project.periods().GetDate(period));
    const TProjectDescription enterprise = describedForForms(project);
    printout.fields = {{u"Форма № %1 по ОКУД 071000%1"_s.arg(formNumber)}, {u"Организация"_s, enterprise.entName},
        {u"ИНН"_s, enterprise.inn}, {u"ОКПО"_s, enterprise.okpo},
        {u"Единица измерения"_s, project.GetMoneyUnitCaption()}};
    PrintTable shown = std::move(printout.tables.front());
    printout.tables = isBalance ? balanceTables(std::move(shown), window, edition)
                                : std::vector{reportTable(std::move(shown), edition)};
    const QString signature(20, u'_');
    printout.paragraphs = {u"Руководитель      %1 %2"_s.arg(signature, SurnameOf(project.orgRecord().boss)), {},
        u"Главный бухгалтер %1 %2"_s.arg(signature, SurnameOf(project.orgRecord().accountant))};
    if (isBalance && edition < FormEdition::Form2011)
        printout.paragraphs << u"(квалификационный аттестат профессионального"_s
                            << u" бухгалтера от \"___\" __________ г. № ______)"_s;
    return printout;
}
