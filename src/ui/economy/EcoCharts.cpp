#include "EcoCharts.h"

#include "model/economy/EcoCode.h"
#include "model/economy/ShownValues.h"
#include "model/economy/ValueCaption.h"
#include "model/objects/VariantContext.h"
#include "model/rows/ItemSums.h"
#include "ui/views/GraphicReflexList.h"

using namespace Qt::StringLiterals;

void nameUnits(TGraphicReflexList &chart)
{
    const TVyrItem &first = *chart.series.front().row();
    const Kind kind = chart.series.front().kind;
    if (kind != Kind::Quantity && kind != Kind::Price)
        return;

    const auto hasSameUnit = [&](const TGraphicReflector &line) {
        return line.row()->GetUnitCode() == first.GetUnitCode();
    };
    if (!std::ranges::all_of(chart.series, hasSameUnit)) {
        for (TGraphicReflector &line : chart.series) {
            if (const QString unit = line.row()->GetUnitName(); !unit.isEmpty())
                line.caption += u", "_s + unit;
        }
    } else if (const QString unit = first.GetUnitName(); !unit.isEmpty()) {
        chart.axisCaption = kind == Kind::Price ? first.variant()->GetMoneyUnitCaption() + u" / "_s + unit : unit;
    }
    chart.money = kind == Kind::Price && chart.axisCaption.isEmpty();
}

void chartQuantities(TGraphicReflexList &chart)
{
    chart.title += u". Количество"_s;
    nameUnits(chart);
}

void chartStaff(TGraphicReflexList &chart, int monthsInPeriod)
{
    const int code = chart.series.front().code;
    const Role role = roleOfCode(code == EcoCode::SpentQuantity ? EcoCode::Quantity : code);
    std::vector<const TVyrItem *> rows;
    for (const TGraphicReflector &line : chart.series)
        rows.push_back(line.row());
    chart.title = ValueKindCaption(rows, role);
    chart.money = role != Role::Quantity;
    if (role != Role::Price || monthsInPeriod == 0)
        return;

    chart.title = u"Среднемесячная зарплата"_s;
    for (TGraphicReflector &line : chart.series) {
        line.OnGetData = [&line, months = Fixed::whole(monthsInPeriod)](int period) {
            return line.row() ? GetScaledData(*line.row(), period, EcoCode::Price) / months : Fixed();
        };
    }
}
