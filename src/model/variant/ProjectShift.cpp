#include "Project.h"

#include "model/families/DatedFamily.h"

void TProject::ShiftByMonths(int months)
{
    const TDateManager before = m_periods;
    for (QDate *date : {&fromTime, &toTime, &importDate})
        *date = date->addMonths(months);
    InitPeriods();
    Init();
    secondary = true;
    bulk([&] {
        for (TFamily *family : m_families) {
            if (auto *dated = dynamic_cast<DatedFamily *>(family))
                dated->ShiftByMonths(months);
            family->Parse();
        }
        for (TFamily *family : m_families)
            family->periodsMoved(before);
    });
    SetDataChanged(true);
}
