#include "Currency.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int Pound = 826, OldPound = 846;

constexpr Currency::Entry currencies[] = {
    {810, u"Рубль", u"руб."}, {840, u"Доллар США", u"долл."}, {978, u"ЕВРО", u"ЕВРО"}, {Pound, u"Английский фунт", u"ф.ст."},
    {392, u"Японская йена", u"йен"}, {48, u"Немецкая марка", u"DEM"}, {22, u"Французский франк", u"FRF"},
};
constexpr Currency::Scale allScales[] = {
    {0, 1, u"Единицы", u""}, {3, 1e3, u"Тысячи", u"тыс. "}, {6, 1e6, u"Миллионы", u"млн."}, {9, 1e9, u"Миллиарды", u"млрд."},
};

int present(int code) { return code == OldPound ? Pound : code; }

} // namespace

std::span<const Currency::Entry> Currency::list() { return currencies; }
std::span<const Currency::Scale> Currency::scales() { return allScales; }

const Currency::Entry &Currency::byCode(int code)
{
    const auto found = std::find_if(std::begin(currencies), std::end(currencies), [&](const Entry &c) { return c.code == present(code); });
    return found == std::end(currencies) ? currencies[0] : *found;
}

QString Currency::moneyUnit(int code, double scale)
{
    const auto found = std::find_if(std::begin(allScales), std::end(allScales), [&](const Scale &s) { return std::round(scale * 1e4) == s.value * 1e4; });
    return (found == std::end(allScales) ? QString() : QString::fromUtf16(found->prefix)) + QString::fromUtf16(byCode(code).shortName);
}

int Currency::IsoCurrencyFromOldId(int id, int version)
{
    if (version > 0 && version < 24) { // numbers of the currency guide
        switch (id) {
        case 1: return 840;
        case 2: return 810;
        case 11: return Pound;
        case 33: return 392;
        case 199: return 978;
        }
    }
    return present(id);
}
