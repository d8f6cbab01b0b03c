#pragma once

#include "base/money/Fixed.h"

#include <QString>

#include <array>
#include <initializer_list>
#include <type_traits>

// A problem that checks can find: its number, which never changes, and its text with places for arguments.
// ProblemTable.h has them all.
struct ProblemText {
    int number;
    const char16_t *text;

    enum class Argument : std::uint8_t { Text, Amount };
    // True when the text has a place for each argument and nothing else.
    constexpr bool takes(std::initializer_list<Argument> arguments) const
    {
        std::array<bool, 10> used{};
        for (const char16_t *rest = text; *rest; ++rest) {
            if (*rest != u'{')
                continue;
            const auto place = std::size_t(rest[1] - u'1');
            const Argument kind = rest[2] == u'#' ? Argument::Amount : Argument::Text;
            if (place >= arguments.size() || arguments.begin()[place] != kind)
                return false;
            used[place] = true;
        }
        for (std::size_t i = 0; i < arguments.size(); ++i) {
            if (!used[i])
                return false;
        }
        return true;
    }

    QString filled(std::initializer_list<QString> arguments) const;
    static QString shown(QStringView argument) { return argument.toString(); }
    static QString shown(Fixed argument);
};

// A problem whose text takes arguments of these types, QString or Fixed. The compiler refuses any other.
template<class... Arguments> struct ProblemWith : ProblemText {
    consteval ProblemWith(const ProblemText &problem) : ProblemText(problem)
    {
        if (!takes({std::is_same_v<Arguments, Fixed> ? Argument::Amount : Argument::Text...}))
            throw "the text of this problem doesn't take these arguments";
    }
};

// The problem that a call with these arguments may name: whatever is no amount is a text.
template<class... Arguments>
using ProblemFor = ProblemWith<std::conditional_t<std::is_same_v<std::decay_t<Arguments>, Fixed>, Fixed, QString>...>;

template<class... Arguments> QString problemText(ProblemFor<Arguments...> problem, const Arguments &...arguments)
{
    return problem.filled({ProblemText::shown(arguments)...});
}
