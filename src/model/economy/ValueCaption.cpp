#include "ValueCaption.h"

namespace {

struct TripleCaptions {
    EcoSet flags;
    const char16_t *sum, *quantity, *price;

    QString of(Role role) const
    {
        return QString::fromUtf16(role == Role::Sum ? sum : role == Role::Quantity ? quantity : price);
    }
};

constexpr TripleCaptions generalCaptions = {{}, u"Стоимость", u"Количество", u"Цена"};
constexpr TripleCaptions specialCaptions[] = {
    {{EcoFlag::Tax}, u"Сумма налога", u"Налогооблагаемая база", u"Ставка"},
    {{EcoFlag::Staff}, u"Фонд оплаты труда", u"Численность", u"Средняя заработная плата"},
    {{EcoFlag::Depreciation}, u"Сумма амортизационных отчислений", u"Первоначальная стоимость", u"Ставка"},
};

QString captionOfValue(const TVyrItem &row, Role role)
{
    for (const TripleCaptions &captions : specialCaptions) {
        if (row.HasAnyEcoFlag(captions.flags))
            return captions.of(role);
    }
    return generalCaptions.of(role);
}

} // namespace

QString ValueKindCaption(std::span<const TVyrItem *const> rows, Role role)
{
    if (rows.empty() || role == Role::Other)
        return {};
    const QString first = captionOfValue(*rows.front(), role);
    const auto agrees = [&](const TVyrItem *row) { return captionOfValue(*row, role) == first; };
    return std::ranges::all_of(rows, agrees) ? first : generalCaptions.of(role);
}
