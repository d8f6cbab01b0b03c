#include "ReportAddView.h"

#include "FinRows.h"

#include "model/variant/Project.h"

using namespace Qt::StringLiterals;

TableSpec TReportAddForm::describe(const ViewContext &c) const
{
    TableSpec t = statement();
    t.columns = {{.caption = u"На конец отчетного периода"_s, .editable = finEnteredByHand}};
    t.exported.period = u"на %1 г."_s.arg(c.project.periods().GetDate(c.period).toString(u"d.MM.yyyy"));
    return t;
}
