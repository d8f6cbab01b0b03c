#include "OldRtfFile.h"

#include "base/text/Cp1251.h"

namespace {

struct Token {
    enum Kind { Begin, End, Word, Text, Nothing };
    Kind kind = Nothing;
    QByteArray word = {}; // or the character of a text
    int number = 0; // 1 for a word without one
    qsizetype at = 0;
};

class RtfTokens {
public:
    explicit RtfTokens(const QByteArray &file) : m_file(file) { }

    Token next()
    {
        while (has() && (peek() == '\r' || peek() == '\n'))
            ++m_at;
        if (!has())
            return {};
        const qsizetype at = m_at;
        const char character = m_file[m_at++];
        if (character == '{' || character == '}')
            return {.kind = character == '{' ? Token::Begin : Token::End, .at = at};
        if (character != '\\' || !has())
            return {.kind = Token::Text, .word = QByteArray(1, character), .at = at};
        if (!isLetter(peek()))
            return symbol(at);
        Token token{.kind = Token::Word, .at = at};
        while (has() && isLetter(peek()))
            token.word += m_file[m_at++];
        const qsizetype digits = m_at;
        if (has() && peek() == '-')
            ++m_at;
        while (has() && peek() >= '0' && peek() <= '9')
            ++m_at;
        token.number = m_at > digits ? m_file.mid(digits, m_at - digits).toInt() : 1;
        if (has() && peek() == ' ')
            ++m_at;
        if (token.word == "bin")
            m_at = qMin(m_at + qMax(token.number, 0), m_file.size());
        return token;
    }

private:
    Token symbol(qsizetype at)
    {
        const char character = m_file[m_at++];
        if (character != '\'')
            return {.kind = Token::Text, .word = QByteArray(1, character), .at = at};
        const int code = m_file.mid(m_at, 2).toInt(nullptr, 16);
        m_at = qMin(m_at + 2, m_file.size());
        return {.kind = Token::Text, .word = QByteArray(1, char(code)), .at = at};
    }
    static bool isLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
    bool has() const { return m_at < m_file.size(); }
    char peek() const { return m_file[m_at]; }

    const QByteArray &m_file;
    qsizetype m_at = 0;
};

} // namespace

OldRtfFile::OldRtfFile(const QByteArray &file)
{
    enum { Elsewhere, Fonts, Colors } table = Elsewhere;
    RtfTokens tokens(file);
    int depth = 0, tableDepth = 0, font = 0;
    QByteArray name;
    quint32 color = 0;
    bool started = false;
    for (Token token = tokens.next(); token.kind != Token::Nothing && end < 0; token = tokens.next()) {
        if (!started && depth == 1 && (token.kind != Token::Word || token.word != "rtf"))
            break;
        started |= depth == 1;
        switch (token.kind) {
        case Token::Begin: ++depth; break;
        case Token::End:
            if (--depth == 0)
                end = token.at;
            if (table != Elsewhere && depth < tableDepth) {
                (table == Fonts ? fontsEnd : colorsEnd) = token.at;
                table = Elsewhere;
            }
            break;
        case Token::Word:
            if (token.word == "fonttbl" || token.word == "colortbl") {
                table = token.word == "fonttbl" ? Fonts : Colors;
                tableDepth = depth;
            } else if (table == Fonts && token.word == "f") {
                font = token.number;
            } else if (table == Colors) {
                const int shift = token.word == "red" ? 0 : token.word == "green" ? 8 : token.word == "blue" ? 16 : -1;
                if (shift >= 0)
                    color |= quint32(token.number & 0xFF) << shift;
            }
            break;
        case Token::Text:
            if (table == Colors && token.word == ";") {
                colors.push_back(color);
                color = 0;
            } else if (table == Fonts && depth <= tableDepth + 1) { // deeper stand other names
                if (token.word == ";")
                    fonts.push_back({font, Cp1251::decode(std::exchange(name, {})).trimmed()});
                else
                    name += token.word;
            }
            break;
        case Token::Nothing: break;
        }
    }
    if (!colors.empty())
        colors.erase(colors.begin()); // number 0: automatic
}
