#include "ByItself.h"

#include "base/libraries/EntryPoint.h"
#include "base/libraries/VariantWizard.h"

using namespace Qt::StringLiterals;

// wizard_window [ENTERPRISE] [change] [plan] [farm] [dark]

namespace {

void show(QMainWindow &window, const QStringList &wishes, QTextStream &out)
{
    ProjectCreateStruct params;
    if (const int number = wishes.value(0).toInt())
        params.EntNum = number;
    if (wishes.contains(u"change"_s)) {
        params.IsFact = !wishes.contains(u"plan"_s);
        params.PlanKind =
            params.IsFact ? ProjectCreateStruct::FactVariant : ProjectCreateStruct::OperatingEnterpriseProject;
        params.EntType = wishes.contains(u"farm"_s) ? ProjectCreateStruct::Agriculture : ProjectCreateStruct::Services;
        params.PrjName = u"Отчетность за два года"_s;
        params.TimeType = PeriodKind::Quarter;
        params.FromTime = QDate(2008, 4, 1);
        params.ToTime = QDate(2010, 1, 1);
        params.CurrencyID = 48;
        params.ScaleID = 6;
        params.FlagLetters = u"DEj"_s;
        params.BeginningWorkDate = QDate(2008, 2, 1);
    }

    const TTeskProjectInfoStruct program{&window};
    entryPoint<decltype(InitDLL)>(u"Quillon"_s, "InitDLL")(&program);
    const int answer = entryPoint<decltype(CreateAndShowWizard)>(u"Quillon"_s, "CreateAndShowWizard")(
        &params, wishes.contains(u"change"_s));
    entryPoint<decltype(DestroyWizard)>(u"Quillon"_s, "DestroyWizard")();
    out << answer << u' ' << params.EntName << u" / "_s << params.PrjName << u", вид "_s << params.PlanKind
        << u", деятельность "_s << params.EntType << u", "_s << params.FromTime.toString(Qt::ISODate) << u" - "_s
        << params.ToTime.toString(Qt::ISODate) << u", валюта "_s << params.CurrencyID << u" x "_s << params.ScaleValue
        << u", "_s << params.FlagLetters << u'\n';
}

} // namespace

int main(int argc, char **argv) { return showByItself(argc, argv, show); }
