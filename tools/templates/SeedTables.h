#pragma once

#include "tools/SourceTable.h"

#include <QDir>

// The tables of a folder that fill families with rows. Each says at its top which family it fills, and in which
// templates if not in all of them: "FAMILY: Costs", "TEMPLATES: Plan PlanAgro".
class SeedTables {
public:
    explicit SeedTables(const QDir &folder); // throws Error

    const SourceTable *find(int family, const QString &templateName = {}) const; // none: the family has no table
    const SourceTable &of(int family) const; // throws Error

private:
    struct Entry {
        int family;
        QStringList templates; // none: all
        SourceTable table;
    };
    std::vector<Entry> m_tables;
};
