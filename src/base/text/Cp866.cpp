#include "Cp866.h"

namespace {

constexpr char16_t upperHalf866[] = u"АБВГДЕЖЗИЙКЛМНОП"
                                    u"РСТУФХЦЧШЩЪЫЬЭЮЯ"
                                    u"абвгдежзийклмноп"
                                    u"░▒▓│┤╡╢╖╕╣║╗╝╜╛┐"
                                    u"└┴┬├─┼╞╟╚╔╩╦╠═╬╧"
                                    u"╨╤╥╙╘╒╓╫╪┘┌█▄▌▐▀"
                                    u"рстуфхцчшщъыьэюя"
                                    u"ЁёЄєЇїЎў°∙·√№¤■\u00a0";
static_assert(std::size(upperHalf866) == 129);

} // namespace

QString Cp866::decode(QByteArrayView bytes)
{
    QString text(bytes.size(), Qt::Uninitialized);
    QChar *out = text.data();
    for (char character : bytes) {
        const auto byte = static_cast<unsigned char>(character);
        *out++ = QChar(byte < 0x80 ? char16_t(byte) : upperHalf866[byte - 0x80]);
    }
    return text;
}
