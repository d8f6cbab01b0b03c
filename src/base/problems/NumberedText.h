#pragma once

#include "base/money/Fixed.h"

#include <QString>

#include <array>
#include <initializer_list>
#include <type_traits>

// The numbered texts of data/messages.inc. A number is checked against its arguments when the program is compiled:
// numberedText(11391, name, period).
namespace NumberedTexts {

struct Entry {
    int id;
    const char16_t *text;
};
inline constexpr Entry table[] = {
#include "../../../data/messages.inc"
};

enum class Argument : std::uint8_t { Text, Amount };

constexpr const char16_t *find(int id)
{
    for (const Entry &entry : table) {
        if (entry.id == id)
            return entry.text;
    }
    return nullptr;
}

// True when the text has a place for each argument and nothing else.
constexpr bool takes(int id, std::initializer_list<Argument> arguments)
{
    const char16_t *text = find(id);
    std::array<bool, 10> used{};
    for (; text && *text; ++text) {
        if (*text != u'{')
            continue;
        const auto place = std::size_t(text[1] - u'1');
        const Argument kind = text[2] == u'#' ? Argument::Amount : Argument::Text;
        if (place >= arguments.size() || arguments.begin()[place] != kind)
            return false;
        used[place] = true;
    }
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        if (!used[i])
            return false;
    }
    return text != nullptr;
}

QString fill(int id, std::initializer_list<QString> arguments);

inline QString shown(QStringView text) { return text.toString(); }
QString shown(Fixed amount);

template<class Value> using Plain = std::conditional_t<std::is_same_v<std::decay_t<Value>, Fixed>, Fixed, QString>;

} // namespace NumberedTexts

// A message number, checked at compile time against these argument types.
template<class... Arguments> class MessageId {
public:
    consteval MessageId(int id) : m_id(id)
    {
        using NumberedTexts::Argument;
        if (!NumberedTexts::takes(id, {std::is_same_v<Arguments, Fixed> ? Argument::Amount : Argument::Text...}))
            throw "no numbered text takes these arguments";
    }
    constexpr operator int() const { return m_id; }

private:
    int m_id;
};

template<class... Arguments>
QString numberedText(MessageId<NumberedTexts::Plain<Arguments>...> id, const Arguments &...arguments)
{
    return NumberedTexts::fill(id, {NumberedTexts::shown(arguments)...});
}
