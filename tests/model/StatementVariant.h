#pragma once

#include "NewVariants.h"
#include "StatementHost.h"

#include "model/statements/FinBalanceInputFamily.h"
#include "model/statements/FinReportFamilies.h"
#include "model/statements/Statements.h"
#include "model/variant/VariantLife.h"

#include <gtest/gtest.h>

#include <QTemporaryDir>

// Variants with the statement rows that the program is delivered with.

// `first` and `last` are the days after the first and after the last period.
inline Owned<TProject> newVariant(bool isFact, int activity, PeriodKind kind, QDate first, QDate last)
{
    PlainHost &host = statementHost();
    const ProjectCreateStruct wishes = wishesFor(isFact, activity, kind, first, last);
    return createVariant({QStringLiteral(TEMPLATES "/") + templateFor(wishes)}, wishes, &host);
}

inline Owned<TProject> factVariant(PeriodKind kind, QDate first, QDate last)
{
    return newVariant(true, ProjectCreateStruct::Production, kind, first, last);
}

inline Owned<TProject> savedAndOpened(TProject &variant)
{
    const QTemporaryDir folder;
    const QString file = folder.filePath(QStringLiteral("000001.var"));
    variant.SaveToFile(file);
    return openVariant(file, &statementHost());
}

template<class Wanted> Wanted &familyOf(const TProject &variant, int number)
{
    return dynamic_cast<Wanted &>(*variant.family(number));
}

// The row that the period's form prints with that line code. Group 0: the balance sheet, 1: the report.
inline TFinLocalInpItem &line(const TProject &variant, int group, int code, int period)
{
    TFinLocalInpItem *row =
        familyOf<TFinLocalInFamily>(variant, GroupToFamilyID(group)).FindFamilyItemEx(group, code, period);
    if (!row)
        throw std::runtime_error("no line " + std::to_string(code));
    return *row;
}

inline TFinLocalInpItem &balanceRow(const TProject &variant, int ident)
{
    return static_cast<TFinLocalInpItem &>(requireRow(variant, {104, 0, ident}));
}
