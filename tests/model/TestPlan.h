#pragma once

#include "StatementVariant.h"

#include "model/economy/RowEdits.h"
#include "model/economy/RowSeries.h"

#include <QTemporaryDir>

using Amounts = std::vector<double>; // of periods 1, 2, ...

// A plan from the real templates, entered and read as a user would: each entry is one command, so the plan is
// calculated after it.
class TestPlan {
public:
    struct Shape {
        int activity = ProjectCreateStruct::Production;
        PeriodKind kind = PeriodKind::Quarter;
        QDate start = QDate(2013, 1, 1);
        int periods = 4;
        QString options = {}; // letters, besides those of every new plan

        ProjectCreateStruct wishes() const
        {
            const int months = monthsPerPeriod(kind);
            ProjectCreateStruct wanted =
                wishesFor(false, activity, kind, start.addMonths(months), start.addMonths(months * periods));
            wanted.FlagLetters = options;
            return wanted;
        }
    };

    TestPlan();
    explicit TestPlan(const Shape &shape) : m_project(created(shape.wishes(), nullptr)) { }

    TProject &operator*() const { return *m_project; }
    TProject *operator->() const { return m_project.get(); }
    TVyrItem &row(RowKey key) const { return requireRow(*m_project, key); }

    TVyrItem &add(TVyrItem &parent, const char *className, const ItemParams &params) const
    {
        TVyrItem *added = nullptr;
        m_project->command([&] { added = &insertRow(parent, QString::fromLatin1(className), params); });
        return *added;
    }
    TVyrItem &add(RowKey parent, const char *className, const ItemParams &params) const
    {
        return add(row(parent), className, params);
    }

    void enter(TVyrItem &target, int code, const Amounts &amounts, int firstPeriod = 1) const
    {
        m_project->command([&] {
            for (int period = firstPeriod; double amount : amounts)
                target.SetData(period++, code, Fixed::fromReal(amount).value());
        });
    }
    void enter(RowKey key, int code, const Amounts &amounts, int firstPeriod = 1) const
    {
        enter(row(key), code, amounts, firstPeriod);
    }
    Amounts always(double amount) const { return Amounts(std::size_t(m_project->periods().lastIndex()), amount); }

    static Amounts amounts(const TVyrItem &source, int code = 0)
    {
        Amounts values;
        for (int period = 1; period <= source.lastPeriod(); ++period)
            values.push_back(double(source.GetData(period, code).toReal()));
        return values;
    }
    Amounts amounts(RowKey key, int code = 0) const { return amounts(row(key), code); }

    // Errors and warnings of all families, as "number period: text".
    std::vector<std::string> problems() const { return problems(*m_project); }
    static std::vector<std::string> problems(const TProject &project)
    {
        std::vector<std::string> texts;
        for (const TFamily *family : project.families()) {
            for (const TErrorList *list : {&family->errors, &family->warnings}) {
                for (const TErrorItem &problem : *list)
                    texts.push_back(QStringLiteral("%1 %2: %3")
                            .arg(problem.MessageID)
                            .arg(problem.DateIndex)
                            .arg(problem.Text)
                            .toStdString());
            }
        }
        return texts;
    }

    TestPlan reopened() const
    {
        const QTemporaryDir folder;
        const QString fileName = folder.filePath(QStringLiteral("000001.var"));
        m_project->SaveToFile(fileName);
        return TestPlan(openVariant(fileName, &statementHost()));
    }

    // As the command that changes a variant's characteristics makes it. The plan keeps its options, but for the farm
    // tax.
    TestPlan changedTo(const Shape &shape) const
    {
        ProjectCreateStruct wishes = shape.wishes();
        OptionLetters letters = m_project->options;
        letters.reset(Option::AgriculturalTax);
        wishes.FlagLetters = textOf(letters | lettersOf(shape.options));
        return TestPlan(created(wishes, m_project.get()));
    }

private:
    explicit TestPlan(Owned<TProject> project) : m_project(std::move(project)) { }

    static Owned<TProject> created(const ProjectCreateStruct &wishes, const TProject *changed)
    {
        return createVariant({.templateName = QStringLiteral(TEMPLATES "/") + templateFor(wishes), .changed = changed},
            wishes, &statementHost());
    }

    Owned<TProject> m_project;
};

inline TestPlan::TestPlan() : TestPlan(Shape{}) { }

// For figures that were worked out by hand and rounded.
inline testing::AssertionResult areNear(const Amounts &actual, const Amounts &expected, double tolerance = 0.01)
{
    const auto near = [tolerance](double a, double b) { return std::abs(a - b) <= tolerance; };
    if (std::ranges::equal(actual, expected, near))
        return testing::AssertionSuccess();
    return testing::AssertionFailure() << testing::PrintToString(actual) << " instead of "
                                       << testing::PrintToString(expected);
}
