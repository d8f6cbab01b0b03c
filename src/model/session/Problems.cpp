#include "Problems.h"

#include "model/problems/ProblemsFilter.h"
#include "model/variant/Project.h"

using namespace Qt::StringLiterals;

namespace {

bool isShown(const TProject &project, const TErrorItem &problem)
{
    return !project.isFact || problemsFilter().showsMessage(problem.MessageID);
}

// Family after family, and within each by period and row.
QStringList numberedProblems(const TProject &project, TErrorList TFamily::*kind, PeriodRange periods)
{
    QStringList lines;
    const int last = project.periods().lastIndex();
    for (const TFamily *family : project.families()) {
        if (!family->showsProblems())
            continue;
        for (const TErrorItem &problem : (family->*kind).sorted()) {
            const int begin = std::clamp(problem.DateIndex, 0, last), end = std::min(problem.LastDateIndex, last);
            if (isShown(project, problem) && begin <= periods.to && std::max(begin, end) >= periods.from)
                lines += u"     %1. %2"_s.arg(QString::number(lines.size() + 1), problem.Text);
        }
    }
    return lines;
}

} // namespace

int GetProblemCount(const TProject &project)
{
    int count = 0;
    for (const TFamily *family : project.families()) {
        for (const TErrorList *problems : {&family->errors, &family->warnings}) {
            if (family->showsProblems())
                count += int(std::ranges::count_if(*problems, std::bind_front(isShown, std::cref(project))));
        }
    }
    return count;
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
