#include "NumberedText.h"

#include "base/money/NumberText.h"

QString NumberedTexts::shown(Fixed amount)
{
    return amount == Fixed() ? QStringLiteral("0") : NumberText::whole(amount);
}

QString NumberedTexts::fill(int id, std::initializer_list<QString> arguments)
{
    QString result;
    for (const char16_t *text = find(id); *text; ++text) {
        if (*text != u'{') {
            if (*text != u'.' || !result.endsWith(u'.')) // "руб." may end the sentence
                result += QChar(*text);
            continue;
        }
        result += arguments.begin()[text[1] - u'1'];
        while (*text != u'}')
            ++text;
    }
    return result;
}
