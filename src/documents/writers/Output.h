#pragma once

#include <QByteArray>

#include <charconv>
#include <cstring>
#include <functional>

using Sink = std::function<void(const QByteArray &)>; // takes the next bytes of a file

// The bytes of a document as it grows: literal markup, numbers, and text that a format has made safe.
// They are kept, or handed on to a sink: a document can be many times larger in its file than in memory.
class Output {
public:
    Output() = default;
    explicit Output(Sink sink) : m_sink(std::move(sink)) { }

    QByteArray bytes; // not handed on yet

    Output &operator<<(const char *markup) { return append(markup, std::strlen(markup)); }
    Output &operator<<(const QByteArray &text) { return append(text.constData(), std::size_t(text.size())); }
    Output &operator<<(char character) { return append(&character, 1); }
    Output &operator<<(int number)
    {
        char digits[12];
        return append(digits, std::size_t(std::to_chars(digits, std::end(digits), number).ptr - digits));
    }
    void finish()
    {
        m_sink(bytes);
        bytes.resize(0);
    }

private:
    Output &append(const char *text, std::size_t size)
    {
        constexpr qsizetype Enough = 1 << 16;
        if (m_sink && bytes.size() >= Enough)
            finish();
        bytes.append(text, qsizetype(size));
        return *this;
    }

    Sink m_sink;
};
