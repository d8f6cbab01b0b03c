#include "Cp1251.h"

#include <array>

namespace {

// Characters of the bytes 0x80 to 0xBF; 0xC0 to 0xFF are the letters А to я.
constexpr char16_t upperHalf[] = u"ЂЃ‚ѓ„…†‡€‰Љ‹ЊЌЋЏ"
                                 u"ђ‘’“”•–—\u0098™љ›њќћџ"
                                 u"\u00a0ЎўЈ¤Ґ¦§Ё©Є«¬\u00ad®Ї"
                                 u"°±Ііґµ¶·ё№є»јЅѕї";
static_assert(std::size(upperHalf) == 65);

constexpr std::array<char16_t, 256> characters = [] {
    std::array<char16_t, 256> table{};
    for (char16_t byte = 0; byte < 256; ++byte)
        table[byte] = byte < 0x80 ? byte : byte < 0xC0 ? upperHalf[byte - 0x80] : char16_t(u'А' + byte - 0xC0);
    return table;
}();

std::optional<char> toByte(char16_t character)
{
    if (character < 0x80)
        return static_cast<char>(character);
    if (character >= u'А' && character <= u'я')
        return static_cast<char>(character - u'А' + 0xC0);
    for (int byte = 0x80; byte < 0xC0; ++byte) {
        if (characters[std::size_t(byte)] == character)
            return static_cast<char>(byte);
    }
    return std::nullopt;
}

} // namespace

QString Cp1251::decode(QByteArrayView bytes)
{
    QString text(bytes.size(), Qt::Uninitialized);
    QChar *out = text.data();
    for (char byte : bytes)
        *out++ = QChar(characters[static_cast<unsigned char>(byte)]);
    return text;
}

bool Cp1251::contains(QChar character) { return toByte(character.unicode()).has_value(); }

std::optional<QByteArray> Cp1251::encode(QStringView text)
{
    QByteArray bytes(text.size(), Qt::Uninitialized);
    char *out = bytes.data();
    for (QChar character : text) {
        const std::optional<char> byte = toByte(character.unicode());
        if (!byte)
            return std::nullopt;
        *out++ = *byte;
    }
    return bytes;
}
