#pragma once

#include <QHash>
#include <QString>

#include <vector>

struct TUnitDef {
    int code = -1;
    QString title = {}, shortTitle = {};
    int group = 0; // in the list of groups
    int basicUnit = -1; // the unit that the conversion factor refers to
    double factor = 0;
};

// The units of measure in which quantities are planned.
class TUnitsGuideDrv {
public:
    explicit TUnitsGuideDrv(const QString &folder); // reads the tables from the folder; throws Error

    const std::vector<QString> &groups() const { return m_groups; }
    const std::vector<TUnitDef> &units() const { return m_units; }

    const TUnitDef *FindUnitByCode(int code) const; // nothing for an unknown unit
    QString GetUnitShortTitle(int code) const;
    int GetBasicUnitID(int code) const; // -1 for an unknown unit
    double GetConversionFactor(int from, int to) const; // 0 when there is none
    QString describe(int code) const; // "Килограмм (кг)"

private:
    std::vector<QString> m_groups;
    std::vector<TUnitDef> m_units;
    QHash<int, std::size_t> m_byCode;
};

const TUnitsGuideDrv &unitsGuide(); // loaded on first use; throws Error
