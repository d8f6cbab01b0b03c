#include "EcoLetters.h"

#include <span>

namespace {

struct Letter {
    int element;
    char16_t letter;
};

// In the order in which they are written.
constexpr Letter itemLetters[] = {{0, u'G'}, {1, u'1'}, {2, u'2'}, {3, u'L'}, {21, u'N'}, {19, u'I'}, {17, u'S'},
    {20, u'X'}, {22, u'O'}, {23, u'W'}, {18, u'g'}, {16, u't'}, {25, u'w'}, {24, u'l'}, {36, u'm'}, {33, u'n'},
    {34, u'\u043D'}, {7, u'd'}, {8, u'D'}, {4, u'-'}, {35, u'u'}, {40, u'!'}, {37, u'i'}, {5, u'e'}, {38, u'k'},
    {9, u'r'}, {10, u'q'}, {6, u's'}, {39, u'j'}, {12, u'J'}, {13, u'\u0410'}, {26, u'P'}, {27, u'T'}, {28, u'\u0413'},
    {29, u'\u0433'}, {32, u'Y'}, {30, u'p'}, {31, u'f'}, {41, u'h'}, {11, u'+'}, {14, u'v'}, {44, u'y'}, {46, u'z'},
    {47, u'R'}, {48, u'F'}, {49, u'V'}, {50, u'\u041F'}, {51, u'\u0417'}, {52, u'%'}, {53, u'\u042C'}, {54, u'\u0424'},
    {55, u'\u041B'}, {56, u'\u0438'}, {58, u'\u0428'}, {59, u'\u043F'}, {43, u'Z'}, {45, u'K'}, {15, u'^'},
    {60, u'\u043B'}, {14, u'H'}};

constexpr Letter flowLetters[] = {{0, u'G'}, {1, u'1'}, {2, u'2'}, {4, u'-'}, {5, u'e'}, {7, u'd'}, {8, u'D'},
    {43, u'Z'}, {44, u'y'}, {6, u's'}, {45, u'K'}, {15, u'^'}, {60, u'\u043B'}, {14, u'H'}};

constexpr Letter statementLetters[] = {{0, u'M'}, {1, u'N'}, {6, u'H'}, {4, u'E'}, {15, u'F'}, {2, u'Z'}, {3, u'C'},
    {5, u'+'}, {7, u'-'}, {8, u'X'}, {9, u'U'}, {10, u'n'}, {13, u'f'}, {14, u'1'}, {16, u'2'}, {17, u'4'}, {11, u'A'},
    {12, u'P'}, {18, u'p'}};

EcoSet read(QStringView text, std::span<const Letter> alphabet)
{
    EcoSet set;
    for (QChar character : text) {
        for (const Letter &known : alphabet) {
            if (character == known.letter)
                set = set.with({known.element});
        }
    }
    return set;
}

QString written(EcoSet set, std::span<const Letter> alphabet)
{
    QString text;
    for (const Letter &known : alphabet) {
        if (set.has(known.element))
            text += known.letter;
    }
    return text;
}

} // namespace

EcoSet EcoFlagsFromLetters(QStringView text) { return read(text, itemLetters); }
QString EcoFlagsToLetters(EcoSet set) { return written(set, itemLetters); }

EcoSet FlowFlagsFromLetters(QStringView text)
{
    const EcoSet set = read(text, flowLetters);
    return text.contains(u'b') ? set.with({6}) : set; // an older letter of the same flag
}

QString FlowFlagsToLetters(EcoSet set) { return written(set, flowLetters); }

EcoSet FinFlagsFromLetters(QStringView text) { return read(text, statementLetters); }
QString FinFlagsToLetters(EcoSet set) { return written(set, statementLetters); }

std::uint32_t ConvertOldItemFlags(std::uint32_t flags)
{
    static constexpr std::uint32_t newBits[32] = {0x00000001, 0x00000002, 0x00000004, 0x00000008, 0x00020000, 0,
        0x00002000, 0x00010000, 0x00040000, 0x00080000, 0, 0x00000040, 0x00000010, 0x02000000, 0x04000000, 0x08000000,
        0x80000000, 0x00000020, 0x10000000, 0x00000100, 0x00000200, 0x20000000, 0x00004000, 0x00001000, 0x00100000,
        0x00100000, 0x00000400, 0x40000000, 0x00400000, 0x00800000, 0x00000080, 0x80000000};
    std::uint32_t converted = 0;
    for (int bit = 0; bit < 32; ++bit)
        converted |= flags >> bit & 1 ? newBits[bit] : 0;
    return converted;
}
