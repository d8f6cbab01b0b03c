#include "UnitsGuide.h"

#include "Error.h"
#include "base/files/DataFolder.h"
#include "base/files/TextTable.h"

TUnitsGuideDrv::TUnitsGuideDrv(const QString &folder)
{
    const TextTable groups = TextTable::read(folder + QStringLiteral("/UNITSGROUP.dat"));
    QHash<QString, int> groupOf;
    for (const QStringList &row : groups.rows) {
        groupOf.insert(row.value(groups.column(u"ID")), int(m_groups.size()));
        m_groups.push_back(row.value(groups.column(u"TITLE")));
    }

    const QString path = folder + QStringLiteral("/UNITS.dat");
    const TextTable units = TextTable::read(path);
    for (const QStringList &row : units.rows) {
        const auto value = [&](QStringView column) { return row.value(units.column(column)); };
        const TUnitDef unit{value(u"CODE").toInt(), value(u"TITLE"), value(u"SHORT"),
            groupOf.value(value(u"GROUPID"), -1), value(u"BASIC").toInt(), value(u"KOEF").toDouble()};
        if (unit.code <= 0 || unit.group < 0 || !(unit.factor > 0))
            throw Error(QStringLiteral("Файл поврежден: %1").arg(path));
        m_byCode.insert(unit.code, m_units.size());
        m_units.push_back(unit);
    }
}

const TUnitDef *TUnitsGuideDrv::FindUnitByCode(int code) const
{
    const auto found = m_byCode.find(code);
    return found == m_byCode.end() ? nullptr : &m_units[*found];
}

QString TUnitsGuideDrv::GetUnitShortTitle(int code) const
{
    const TUnitDef *unit = FindUnitByCode(code);
    return unit ? unit->shortTitle : QString();
}

int TUnitsGuideDrv::GetBasicUnitID(int code) const
{
    const TUnitDef *unit = FindUnitByCode(code);
    return unit ? unit->basicUnit : -1;
}

double TUnitsGuideDrv::GetConversionFactor(int from, int to) const
{
    const TUnitDef *source = FindUnitByCode(from), *target = FindUnitByCode(to);
    return source && target && source->basicUnit == target->basicUnit ? source->factor / target->factor : 0;
}

QString TUnitsGuideDrv::describe(int code) const
{
    const TUnitDef *unit = FindUnitByCode(code);
    return unit ? QStringLiteral("%1 (%2)").arg(unit->title, unit->shortTitle) : QStringLiteral("не определена");
}

const TUnitsGuideDrv &unitsGuide()
{
    static const TUnitsGuideDrv guide(dataFolder(QStringLiteral("Templates")));
    return guide;
}
