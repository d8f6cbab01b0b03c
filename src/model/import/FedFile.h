#pragma once

#include "FedLine.h"

#include <QHash>

#include <span>
#include <vector>

// The versions of the format, each named after what it brought.
namespace FedVersion {
inline constexpr Fixed Activities = Fixed::whole(2); // the kind of activity, staff, trade, cash flows, use of profit
inline constexpr Fixed Materials = Fixed::fromRaw(21000); // their own section; cash flows by the codes of the forms
inline constexpr Fixed Okved = Fixed::fromRaw(22000); // in place of the older classifier of activities
inline constexpr Fixed Latest = Okved;
} // namespace FedVersion

// The sections from one "[Период]" to the next.
struct FedBlock {
    bool has(QStringView section) const { return sections.contains(section.toString().toLower()); }
    std::span<const SourceLine> ReadSection(QStringView section) const;

    QHash<QString, std::vector<SourceLine>> sections; // by their names in lower case
    QDate end; // the day after its last one
    int period = 0; // of the variant
};

// A financial-economic data file (.fed), as accounting systems write it: a text of sections "[Name]", whose lines hold
// fields between semicolons. The version and the enterprise come first, then a block of sections for each period.
class TFEDFile {
public:
    static constexpr qint64 MostBytes = 64 << 20;

    explicit TFEDFile(QByteArrayView bytes); // in code page 1251 or 866; throws Error if it is too large

    std::span<const SourceLine> ReadSection(QStringView section) const; // the first of that name in the whole file

    // Calls back with each line of a section, split into fields.
    template<class Read> void forLines(const FedBlock &block, QStringView section, Read read)
    {
        for (const SourceLine &source : block.ReadSection(section))
            read(FedLine(source, protocol));
    }

    Fixed version; // ReadFEDHead sets it, dates the blocks and sorts them
    std::vector<FedBlock> blocks;
    ImportProtocol protocol;

private:
    std::vector<SourceLine> *openSection(QStringView header); // nothing: its lines are not read

    const QString m_text; // all lines point into it
    FedBlock m_head; // what stands before the first block
};

TFEDFile LoadFEDFile(const QString &fileName); // throws Error

[[noreturn]] void refuseAsTooLarge();
