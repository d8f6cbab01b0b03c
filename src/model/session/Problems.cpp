#include "Problems.h"

#include "base/problems/ProblemsFilter.h"
#include "model/variant/Project.h"

using namespace Qt::StringLiterals;

namespace {

// Family after family, and within each by period and row.
std::vector<TErrorItem> shownProblems(const TProject &project, TErrorList TFamily::*kind)
{
    std::vector<TErrorItem> shown;
    for (const TFamily *family : project.families()) {
        if (!family->showsProblems())
            continue;
        TErrorList sorted = family->*kind;
        sorted.Sort();
        std::copy_if(sorted.begin(), sorted.end(), std::back_inserter(shown), [&](const TErrorItem &problem) {
            return !project.isFact || problemsFilter().showsMessage(problem.MessageID);
        });
    }
    return shown;
}

QStringList numberedProblems(const TProject &project, TErrorList TFamily::*kind, PeriodRange periods)
{
    QStringList lines;
    for (const TErrorItem &problem : shownProblems(project, kind)) {
        const int period = std::clamp(problem.DateIndex, 0, project.periods().lastIndex());
        if (periods.contains(period))
            lines += u"     %1. %2"_s.arg(QString::number(lines.size() + 1), problem.Text);
    }
    return lines;
}

} // namespace

int GetProblemCount(const TProject &project)
{
    return int(shownProblems(project, &TFamily::errors).size() + shownProblems(project, &TFamily::warnings).size());
}

QStringList problemLines(const TProject &project, PeriodRange periods)
{
    QStringList lines;
    if (const QStringList errors = numberedProblems(project, &TFamily::errors, periods); !errors.isEmpty())
        lines << (project.isFact ? u"      ОШИБКИ:"_s : u"      В Бизнес-Плане имеются следующие ОШИБКИ:"_s)
              << QString() << errors;
    if (const QStringList warnings = numberedProblems(project, &TFamily::warnings, periods); !warnings.isEmpty())
        lines << QString()
              << (project.isFact ? u"      НЕДОЧЕТЫ:"_s : u"      В Бизнес-Плане имеются следующие НЕДОЧЕТЫ:"_s)
              << QString() << warnings;
    if (lines.isEmpty())
        lines << (GetProblemCount(project) > 0 ? u"За выбранный период ошибки и недочеты отсутствуют"_s
                                               : u"Нет проблем"_s);
    return lines;
}
