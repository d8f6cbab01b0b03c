#include "TagWriter.h"

#include "RealCodec.h"
#include "base/Error.h"
#include "base/text/Cp1251.h"

#include <bit>
#include <limits>

static_assert(std::endian::native == std::endian::little, "stored numbers are little-endian");

namespace {

constexpr qsizetype DrainedPieceSize = 256 * 1024;

template<class Small> bool fits(std::int32_t value)
{
    return value >= std::numeric_limits<Small>::min() && value <= std::numeric_limits<Small>::max();
}

} // namespace

void TagWriter::writeRaw(const void *bytes, std::size_t size)
{
    m_bytes.append(static_cast<const char *>(bytes), static_cast<qsizetype>(size));
    if (m_drain && m_bytes.size() >= DrainedPieceSize)
        flush();
}

void TagWriter::flush()
{
    m_drain(m_bytes);
    m_bytes.resize(0); // keeps its memory
}

void TagWriter::WriteInteger(std::int32_t value)
{
    if (fits<std::int8_t>(value)) {
        WriteValue(Tag::Int8);
        writeRaw(static_cast<std::int8_t>(value));
    } else if (fits<std::int16_t>(value)) {
        WriteValue(Tag::Int16);
        writeRaw(static_cast<std::int16_t>(value));
    } else {
        WriteValue(Tag::Int32);
        writeRaw(value);
    }
}

void TagWriter::WriteFloat(double value)
{
    const std::optional<RealCodec::Bytes> bytes = RealCodec::encode(value);
    if (!bytes)
        throw Error(QStringLiteral("Недопустимое число"));
    WriteValue(Tag::Real);
    writeRaw(*bytes);
}

void TagWriter::WriteString(QStringView text)
{
    const std::optional<QByteArray> bytes = Cp1251::encode(text);
    if (!bytes)
        throw Error(QStringLiteral("Недопустимый символ в тексте \"%1\"").arg(text));
    writeBytes(*bytes);
}

void TagWriter::WriteString(const char *name) { writeBytes(name); }

void TagWriter::writeBytes(QByteArrayView text)
{
    if (text.size() < 256) {
        WriteValue(Tag::String);
        writeRaw(static_cast<std::uint8_t>(text.size()));
    } else {
        WriteValue(Tag::LongString);
        writeRaw(static_cast<std::int32_t>(text.size()));
    }
    m_bytes.append(text);
}
