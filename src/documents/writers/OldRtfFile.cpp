#include "OldRtfFile.h"

#include "base/text/Cp1251.h"

#include <utility>

namespace {

struct Token {
    enum Kind { Begin, End, Word, Text, Nothing };
    Kind kind = Nothing;
    QByteArray word = {}; // or the character of a text
    int number = 0; // 1 for a word without one
    qsizetype at = 0;

    bool is(const char *controlWord) const { return kind == Word && word == controlWord; }
};

class RtfTokens {
public:
    explicit RtfTokens(const QByteArray &file) : m_file(file) { }

    qsizetype position() const { return m_at; }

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

// Calls `take` with each token of the group that is open and its depth in it, from 0. `take` answers true when it has
// read the rest of an inner group itself. The result is the place of the closing brace; -1: there is none.
template<class Take> qsizetype readGroup(RtfTokens &tokens, Take take)
{
    int depth = 0;
    for (Token token = tokens.next(); token.kind != Token::Nothing; token = tokens.next()) {
        if (token.kind == Token::Begin)
            ++depth;
        else if (token.kind == Token::End && --depth < 0)
            return token.at;
        else if (take(token, depth))
            --depth;
    }
    return -1;
}

qsizetype readFonts(RtfTokens &tokens, bool isCyrillicFile, std::vector<RtfTables::Font> &fonts)
{
    constexpr int FileCharset = 1, CyrillicCharset = 204;
    int number = 0, charset = FileCharset;
    QByteArray name;
    return readGroup(tokens, [&](const Token &token, int depth) {
        if (token.is("f")) {
            number = token.number;
            charset = FileCharset;
        } else if (token.is("fcharset")) {
            charset = token.number;
        } else if (token.kind == Token::Text && depth <= 1) { // other names of the font stand deeper
            if (token.word != ";")
                name += token.word;
            else
                fonts.push_back({number, Cp1251::decode(std::exchange(name, {})).trimmed(),
                    charset == CyrillicCharset || (charset == FileCharset && isCyrillicFile)});
        }
        return false;
    });
}

qsizetype readColors(RtfTokens &tokens, std::vector<quint32> &colors)
{
    quint32 color = 0;
    const qsizetype end = readGroup(tokens, [&](const Token &token, int) {
        if (token.kind == Token::Text && token.word == ";")
            colors.push_back(std::exchange(color, 0));
        else if (const int shift = token.is("red") ? 0 : token.is("green") ? 8 : token.is("blue") ? 16 : -1; shift >= 0)
            color |= quint32(token.number & 0xFF) << shift;
        return false;
    });
    if (!colors.empty())
        colors.erase(colors.begin()); // number 0: automatic
    return end;
}

} // namespace

OldRtfFile::OldRtfFile(const QByteArray &file)
{
    RtfTokens tokens(file);
    Token first = tokens.next();
    while (first.kind != Token::Begin && first.kind != Token::Nothing)
        first = tokens.next();
    if (!tokens.next().is("rtf"))
        return;
    signatureEnd = tokens.position();
    bool isCyrillic = false;
    end = readGroup(tokens, [&](const Token &token, int depth) {
        if (token.is("ansicpg"))
            isCyrillic = token.number == 1251;
        if (depth == 1 && token.is("fonttbl"))
            fontsEnd = readFonts(tokens, isCyrillic, fonts);
        else if (depth == 1 && token.is("colortbl"))
            colorsEnd = readColors(tokens, colors);
        else
            return false;
        return true;
    });
}
