#pragma once

#include <QByteArray>
#include <QStringView>

#include <cstdint>
#include <functional>

// Every stored value is one byte that tells its kind, then its bytes, little-endian.
enum class Tag : std::uint8_t {
    ListEnd = 0,
    ListBegin = 1,
    Int8 = 2,
    Int16 = 3,
    Int32 = 4,
    Real = 5,
    String = 6,
    Identifier = 7,
    False = 8,
    True = 9,
    Binary = 10,
    Set = 11,
    LongString = 12,
    Int64 = 19,
};

// Writes tagged values one after the other.
class TagWriter {
public:
    using Drain = std::function<void(QByteArrayView piece)>;

    TagWriter() = default; // into memory
    explicit TagWriter(Drain drain) : m_drain(std::move(drain)) { } // so that a large file never lies there as a whole
    void flush(); // the last piece into the drain

    void WriteValue(Tag tag) { m_bytes.append(static_cast<char>(tag)); }
    void WriteInteger(std::int32_t value);
    void WriteBoolean(bool value) { WriteValue(value ? Tag::True : Tag::False); }
    void WriteFloat(double value); // throws for NaN and infinity
    void WriteString(QStringView text); // throws for a character outside code page 1251
    void WriteString(const char *name); // for class names, which are plain ASCII
    void WriteListBegin() { WriteValue(Tag::ListBegin); }
    void WriteListEnd() { WriteValue(Tag::ListEnd); }

    void writeRaw(const void *bytes, std::size_t size);
    template<class Value> void writeRaw(const Value &value) { writeRaw(&value, sizeof value); }

    const QByteArray &bytes() const { return m_bytes; }

private:
    void writeBytes(QByteArrayView text);

    QByteArray m_bytes;
    Drain m_drain;
};
