#include "TagReader.h"

#include "RealCodec.h"
#include "base/Error.h"
#include "base/text/Cp1251.h"

#include <QIODevice>

#include <algorithm>
#include <cstring>

namespace {
constexpr int MostNested = 32;
constexpr qsizetype WindowSize = 64 * 1024;
} // namespace

TagReader::TagReader(QIODevice &file) : m_file(&file), m_size(file.size()) { }

TagReader::Nesting::Nesting(TagReader &reader) : m_reader(reader)
{
    if (reader.m_depth >= MostNested)
        throw EReadError();
    ++reader.m_depth;
}

void TagReader::moveWindow(qsizetype leastSize)
{
    m_windowStart = m_position;
    m_window.resize(std::clamp(WindowSize, leastSize, left()));
    if (m_file->seek(m_position) && m_file->read(m_window.data(), m_window.size()) == m_window.size())
        return;
    m_window.clear();
    throw EReadError();
}

QByteArrayView TagReader::peek(std::int64_t size)
{
    if (size < 0 || size > left())
        throw EReadError();
    if (m_position < m_windowStart || m_position + size > m_windowStart + m_window.size())
        moveWindow(size);
    return QByteArrayView(m_window).sliced(m_position - m_windowStart, size);
}

QByteArrayView TagReader::take(std::int64_t size)
{
    const QByteArrayView bytes = peek(size);
    m_position += size;
    return bytes;
}

void TagReader::readRaw(void *target, std::size_t size)
{
    const QByteArrayView bytes = take(static_cast<std::int64_t>(size));
    if (size > 0)
        std::memcpy(target, bytes.data(), size);
}

Tag TagReader::ReadValue() { return static_cast<Tag>(readRaw<std::uint8_t>()); }

std::int32_t TagReader::ReadInteger()
{
    switch (ReadValue()) {
    case Tag::Int8: return readRaw<std::int8_t>();
    case Tag::Int16: return readRaw<std::int16_t>();
    case Tag::Int32: return readRaw<std::int32_t>();
    default: throw EReadError();
    }
}

bool TagReader::ReadBoolean()
{
    const Tag tag = ReadValue();
    if (tag != Tag::True && tag != Tag::False)
        throw EReadError();
    return tag == Tag::True;
}

double TagReader::ReadFloat()
{
    const qsizetype start = m_position;
    if (ReadValue() != Tag::Real) {
        m_position = start;
        return ReadInteger();
    }
    const std::optional<double> value = RealCodec::decode(readRaw<RealCodec::Bytes>());
    if (!value)
        throw EReadError();
    return *value;
}

QString TagReader::ReadString()
{
    switch (ReadValue()) {
    case Tag::String: return Cp1251::decode(take(readRaw<std::uint8_t>()));
    case Tag::LongString: return Cp1251::decode(take(readRaw<std::int32_t>()));
    default: throw EReadError();
    }
}

bool TagReader::EndOfList() { return static_cast<Tag>(peek(1).front()) == Tag::ListEnd; }

void TagReader::CheckValue(Tag expected)
{
    const qsizetype start = m_position;
    if (ReadValue() == expected)
        return;
    m_position = start;
    SkipValue();
    throw EReadError();
}

void TagReader::SkipValue()
{
    int openLists = 0;
    do {
        switch (static_cast<Tag>(static_cast<std::uint8_t>(ReadValue()) & 0x7F)) {
        case Tag::ListBegin: ++openLists; break;
        case Tag::ListEnd: --openLists; break;
        case Tag::Int8: take(1); break;
        case Tag::Int16: take(2); break;
        case Tag::Int32: take(4); break;
        case Tag::Int64: take(8); break;
        case Tag::Real: take(10); break;
        case Tag::String:
        case Tag::Identifier: take(readRaw<std::uint8_t>()); break;
        case Tag::Binary:
        case Tag::LongString: take(readRaw<std::int32_t>()); break;
        case Tag::Set:
            while (const auto size = readRaw<std::uint8_t>())
                take(size);
            break;
        default: break;
        }
    } while (openLists > 0);
}
