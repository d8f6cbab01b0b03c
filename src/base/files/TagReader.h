#pragma once

#include "TagWriter.h"

#include <QString>

class QIODevice;

// Reads tagged values from memory or from a file. For any input a call returns a value or throws EReadError; it never
// reads past the end.
class TagReader {
public:
    explicit TagReader(const QByteArray &bytes) : m_window(bytes), m_size(bytes.size()) { }
    explicit TagReader(QIODevice &file); // piece by piece, so that a large file never lies in memory as a whole

    Tag ReadValue();
    std::int32_t ReadInteger();
    bool ReadBoolean();
    double ReadFloat(); // takes an integer too
    QString ReadString();
    void ReadListBegin() { CheckValue(Tag::ListBegin); }
    void ReadListEnd() { CheckValue(Tag::ListEnd); }
    bool EndOfList(); // peeks without consuming
    void CheckValue(Tag expected);
    void SkipValue();

    void readRaw(void *target, std::size_t size);
    template<class Value> Value readRaw()
    {
        Value value{};
        readRaw(&value, sizeof value);
        return value;
    }

    qsizetype position() const { return m_position; }
    qsizetype left() const { return m_size - m_position; }
    void goBackTo(qsizetype position) { m_position = position; }

    // Limits the nesting depth, so that a damaged file can't overflow the stack.
    class Nesting {
    public:
        explicit Nesting(TagReader &reader);
        ~Nesting() { --m_reader.m_depth; }
        Nesting(const Nesting &) = delete;
        Nesting &operator=(const Nesting &) = delete;

    private:
        TagReader &m_reader;
    };

private:
    QByteArrayView peek(std::int64_t size); // valid until the next call
    QByteArrayView take(std::int64_t size);
    void moveWindow(qsizetype leastSize);

    QIODevice *m_file = nullptr;
    QByteArray m_window; // a piece of the file; without a file, all bytes
    qsizetype m_size, m_windowStart = 0, m_position = 0;
    int m_depth = 0;
};
