#include "SheetPages.h"

#include <algorithm>
#include <cmath>
#include <tuple>

namespace {

constexpr double SmallestReadable = 0.6, SmallestPossible = 0.1; // of the full size

struct PageSize {
    double width, height;
};

PageSize printedArea(const PrintSettings &margins, bool landscape)
{
    constexpr double Short = 21.0, Long = 29.7, PointsInCentimetre = 72 / 2.54; // A4
    const double width = (landscape ? Long : Short) - margins.left - margins.right,
                 height = (landscape ? Short : Long) - margins.top - margins.bottom;
    return {width * PointsInCentimetre, height * PointsInCentimetre};
}

SheetPages divided(const SheetSize &sheet, const PageSize &page, int periods, bool oneDown)
{
    SheetPages pages{.periods = periods, .across = (sheet.periods + periods - 1) / periods};
    const double widthScale = page.width / (sheet.names + periods * sheet.period),
                 heightScale = oneDown ? page.height / sheet.height : 1;
    pages.scale = std::clamp(std::min(widthScale, heightScale), SmallestPossible, 1.0);
    const double room = page.height / pages.scale, // of a page, at full size
        left = sheet.height - room, // for the pages below the first
        roomBelow = std::max(room - sheet.header, 1.0);
    pages.down = oneDown || left <= 0 ? 1 : 1 + int(std::ceil(left / roomBelow));
    return pages;
}

} // namespace

SheetPages fewestPages(const SheetSize &sheet, const PrintSettings &margins, const PageWishes &wishes)
{
    const auto cost = [](const SheetPages &pages) {
        return std::tuple(std::max(SmallestReadable - pages.scale, 0.0), pages.across * pages.down, pages.across,
            pages.landscape, -pages.scale);
    };
    std::optional<SheetPages> best;
    for (const bool landscape : {false, true}) {
        if (landscape != wishes.landscape.value_or(landscape))
            continue;
        const int all = std::max(sheet.periods, 1), first = wishes.periods > 0 ? std::min(wishes.periods, all) : 1,
                  last = wishes.periods > 0 ? first : all;
        for (int periods = first; periods <= last; ++periods) {
            SheetPages pages = divided(sheet, printedArea(margins, landscape), periods, wishes.oneDown);
            pages.landscape = landscape;
            if (!best || cost(pages) < cost(*best))
                best = pages;
        }
    }
    return *best;
}
