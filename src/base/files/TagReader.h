#pragma once

#include "TagWriter.h"

#include <QString>

// Reads tagged values from memory. For any input a call returns a value or throws EReadError; it never reads past the
// end.
class TagReader {
public:
    explicit TagReader(const QByteArray &bytes) : m_bytes(bytes) { }
    explicit TagReader(QByteArray &&) = delete; // the reader does not own the bytes

    Tag ReadValue();
    std::int32_t ReadInteger();
    bool ReadBoolean();
    double ReadFloat(); // takes an integer too
    QString ReadString();
    void ReadListBegin() { CheckValue(Tag::ListBegin); }
    void ReadListEnd() { CheckValue(Tag::ListEnd); }
    bool EndOfList() const; // peeks without consuming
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
    qsizetype left() const { return m_bytes.size() - m_position; }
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
    QByteArrayView take(std::int64_t size);

    QByteArrayView m_bytes;
    qsizetype m_position = 0;
    int m_depth = 0;
};
