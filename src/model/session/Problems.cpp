#include "Problems.h"

#include "model/variant/Project.h"

#include "base/problems/ProblemsFilter.h"

#include <algorithm>

int GetProblemCount(const TProject &project)
{
    const ProblemsFilter &filter = problemsFilter();
    const auto isShown = [&](const TErrorItem &problem) {
        return !project.isFact || filter.showsMessage(problem.MessageID);
    };
    std::ptrdiff_t count = 0;
    for (const TFamily *family : project.families()) {
        if (!family->showsProblems())
            continue;
        for (const TErrorList *list : {&family->errors, &family->warnings})
            count += std::count_if(list->begin(), list->end(), isShown);
    }
    return int(count);
}
