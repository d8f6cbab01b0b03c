#include "ProblemText.h"

#include "base/money/NumberText.h"

QString ProblemText::shown(Fixed argument)
{
    return argument == Fixed() ? QStringLiteral("0") : NumberText::whole(argument);
}

QString ProblemText::filled(std::initializer_list<QString> arguments) const
{
    QString result;
    for (const char16_t *rest = text; *rest; ++rest) {
        if (*rest != u'{') {
            if (*rest != u'.' || !result.endsWith(u'.')) // "руб." may end the sentence
                result += QChar(*rest);
            continue;
        }
        result += arguments.begin()[rest[1] - u'1'];
        while (*rest != u'}')
            ++rest;
    }
    return result;
}
