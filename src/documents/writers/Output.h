#pragma once

#include <QByteArray>

#include <charconv>
#include <cstring>

// The bytes of a document as it grows: literal markup, numbers, and text that a format has made safe.
class Output {
public:
    QByteArray bytes;

    Output &operator<<(const char *markup) { return append(markup, std::strlen(markup)); }
    Output &operator<<(const QByteArray &text) { return append(text.constData(), std::size_t(text.size())); }
    Output &operator<<(char character) { return append(&character, 1); }
    Output &operator<<(int number)
    {
        char digits[12];
        return append(digits, std::size_t(std::to_chars(digits, std::end(digits), number).ptr - digits));
    }

private:
    Output &append(const char *text, std::size_t size)
    {
        bytes.append(text, qsizetype(size));
        return *this;
    }
};
