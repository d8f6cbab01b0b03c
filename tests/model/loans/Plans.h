#pragma once

#include "tests/model/StatementVariant.h"

#include "base/money/NumberText.h"
#include "model/names/Options.h"

#include <QTemporaryDir>

// Plans for the tests of agreements and assets, and their rows as lists of numbers.

struct PlanShape {
    PeriodKind kind;
    int periods;
    QDate start = QDate(2010, 1, 1);
    int scaleId = 0;
    bool farmTax = false; // agriculture under its single tax; else production
};

inline Owned<TProject> newPlan(const PlanShape &shape, const TProject *changed = nullptr)
{
    const int months = monthsPerPeriod(shape.kind);
    ProjectCreateStruct wishes =
        wishesFor(false, shape.farmTax ? ProjectCreateStruct::Agriculture : ProjectCreateStruct::Production, shape.kind,
            shape.start.addMonths(months), shape.start.addMonths(months * shape.periods));
    if (shape.farmTax)
        wishes.FlagLetters = QChar::fromLatin1(Option::AgriculturalTax);
    wishes.ScaleID = shape.scaleId;
    wishes.ScaleValue = std::pow(10, shape.scaleId);
    PlainHost &host = statementHost();
    return createVariant(
        {.templateName = QStringLiteral(TEMPLATES "/") + templateFor(wishes), .changed = changed}, wishes, &host);
}

inline Owned<TProject> savedAndOpened(TProject &plan)
{
    const QTemporaryDir folder;
    const QString file = folder.filePath(QStringLiteral("000001.var"));
    plan.SaveToFile(file);
    return openVariant(file, &statementHost());
}

using Numbers = std::vector<double>;

inline Fixed number(double value) { return *Fixed::fromReal(value); }

// From period `first` on.
inline void enter(TProject &plan, TVyrItem &row, int code, const Numbers &values, int first = 1)
{
    plan.command([&] {
        for (double value : values)
            row.SetData(first++, code, number(value));
    });
}

// All its planned periods, to the kopeck; those that are not given hold 0.
inline testing::AssertionResult holds(const TVyrItem &row, int code, const Numbers &expected, int first = 1)
{
    for (int period = 1; period <= row.lastPeriod(); ++period) {
        const std::size_t place = std::size_t(period - first);
        const double wanted = place < expected.size() ? expected[place] : 0;
        const double found = double(row.GetData(period, code).toReal());
        if (std::abs(found - wanted) > 0.00501)
            return testing::AssertionFailure()
                << "period " << period << ": " << std::to_string(found) << ", not " << std::to_string(wanted);
    }
    return testing::AssertionSuccess();
}

inline Numbers valuesOf(const TVyrItem &row, int code = 0)
{
    Numbers values;
    for (int period = 1; period <= row.lastPeriod(); ++period)
        values.push_back(double(row.GetData(period, code).toReal()));
    return values;
}
