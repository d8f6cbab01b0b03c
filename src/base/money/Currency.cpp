#include "Currency.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int Dollar = 840, Euro = 978, Yen = 392; // ISO 4217

constexpr Currency::Entry currencies[] = {
    {Currency::Rouble, u"Рубль", u"руб.", u"рубль"},
    {Dollar, u"Доллар США", u"долл.", u"доллар США"},
    {Euro, u"ЕВРО", u"ЕВРО", u"ЕВРО"},
    {Currency::Pound, u"Английский фунт", u"ф.ст.", u"фунт стерлингов"},
    {Yen, u"Японская иена", u"иен", u"японская иена"},
    {48, u"Немецкая марка", u"DEM", u"немецкая марка", true},
    {22, u"Французский франк", u"FRF", u"французский франк", true},
};
constexpr Currency::Scale allScales[] = {
    {0, 1, u"Единицы", u""},
    {3, 1e3, u"Тысячи", u"тыс. "},
    {6, 1e6, u"Миллионы", u"млн. "},
    {9, 1e9, u"Миллиарды", u"млрд. "},
};

int present(int code)
{
    constexpr int OldPound = 846;
    return code == OldPound ? int(Currency::Pound) : code;
}

} // namespace

std::span<const Currency::Entry> Currency::list() { return currencies; }
std::span<const Currency::Scale> Currency::scales() { return allScales; }

const Currency::Entry &Currency::byCode(int code)
{
    const auto found = std::find_if(
        std::begin(currencies), std::end(currencies), [&](const Entry &c) { return c.code == present(code); });
    return found == std::end(currencies) ? currencies[0] : *found;
}

QString Currency::moneyUnit(int code, double scale)
{
    const auto found = std::find_if(std::begin(allScales), std::end(allScales),
        [&](const Scale &s) { return std::round(scale * 1e4) == s.value * 1e4; });
    return (found == std::end(allScales) ? QString() : QString::fromUtf16(found->prefix))
        + QString::fromUtf16(byCode(code).shortName);
}

int Currency::IsoCurrencyFromOldId(int id, int version)
{
    constexpr int IsoCodesAdded = 24; // format version; older files hold the numbers of the currency guide
    constexpr std::pair<int, int> guide[] = {{1, Dollar}, {2, Rouble}, {11, Pound}, {33, Yen}, {199, Euro}};
    for (const auto &[number, code] : guide) {
        if (number == id && version > 0 && version < IsoCodesAdded)
            return code;
    }
    return present(id);
}
