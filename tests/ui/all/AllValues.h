#pragma once

#include "base/money/NumberText.h"
#include "model/variant/Project.h"

#include <QStringList>

#include <map>

// Every value of every row by its key: rows that come and go are told apart from those that stay.
using AllValues = std::map<std::tuple<int, int, int>, std::vector<Fixed>>;
inline AllValues valuesIn(const TProject &project)
{
    AllValues values;
    for (const TFamily *family : project.families()) {
        for (TVyrItem *row : family->rows()) {
            std::vector<Fixed> &held = values[{family->GetFamilyNo(), row->GetGroupNo(), row->GetIdentNo()}];
            held.resize(std::size_t(row->rowClass().columnCount() * (row->lastPeriod() + 1)));
            row->ExchangeData(held, TVyrItem::Exchange::FromItem);
        }
    }
    return values;
}

// Some amounts are worked out anew, and may end in another digit.
inline QStringList valuesThatDiffer(const TProject &project, const AllValues &before)
{
    constexpr std::int64_t Rounding = 200;
    QStringList found;
    const AllValues after = valuesIn(project);
    for (const auto &[key, held] : before) {
        const auto &[family, group, ident] = key;
        const TVyrItem *row = project.findRow({family, group, ident});
        const auto now = after.find(key);
        if (!row || now == after.end()) {
            found += QStringLiteral("(%1, %2, %3) is gone").arg(family).arg(group).arg(ident);
            continue;
        }
        for (const ValueColumn &column : row->rowClass().columns) {
            for (int period = column.firstPeriod; !column.real && period <= row->lastPeriod(); ++period) {
                const std::size_t cell = std::size_t(column.column * (row->lastPeriod() + 1) + period);
                if (std::abs(held[cell].raw() - now->second[cell].raw()) > Rounding)
                    found += QStringLiteral("%1 (%2, %3, %4), code %5, period %6: %7 became %8")
                                 .arg(row->GetName())
                                 .arg(family)
                                 .arg(group)
                                 .arg(ident)
                                 .arg(column.code)
                                 .arg(period)
                                 .arg(NumberText::edited(held[cell]), NumberText::edited(now->second[cell]));
            }
        }
    }
    return found;
}

inline void putBack(TProject &project, AllValues values)
{
    project.bulk([&] {
        for (auto &[key, held] : values) {
            const auto &[family, group, ident] = key;
            requireRow(project, {family, group, ident}).ExchangeData(held, TVyrItem::Exchange::ToItem);
        }
    });
}
