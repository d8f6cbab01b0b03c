#include "SeedTables.h"

#include "Names.h"

using namespace Qt::StringLiterals;

SeedTables::SeedTables(const QDir &folder)
{
    for (const QFileInfo &file : folder.entryInfoList({u"*.tsv"_s}, QDir::Files, QDir::Name)) {
        SourceTable table(file.filePath());
        const QString family = table.property(u"FAMILY"_s), templates = table.property(u"TEMPLATES"_s);
        try {
            if (!family.isEmpty())
                m_tables.push_back(
                    {Names::family(family), templates.split(u' ', Qt::SkipEmptyParts), std::move(table)});
        } catch (const Error &error) {
            throw Error(u"%1: %2"_s.arg(file.fileName(), error.text()));
        }
    }
}

const SourceTable *SeedTables::find(int family, const QString &templateName) const
{
    for (const Entry &entry : m_tables) {
        if (entry.family == family && (entry.templates.isEmpty() || entry.templates.contains(templateName)))
            return &entry.table;
    }
    return nullptr;
}

const SourceTable &SeedTables::of(int family) const
{
    if (const SourceTable *table = find(family))
        return *table;
    throw Error(u"no table fills the family %1"_s.arg(family));
}
