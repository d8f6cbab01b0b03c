#pragma once

#include "model/objects/VariantContext.h"

// What may still be repaid, set off or returned. An excess is answered once: later periods are not blamed for it again.
class Claim {
public:
    explicit Claim(Fixed opening = {}) : m_left(opening) { }

    void add(Fixed amount) { m_left += amount; }
    Fixed excessOf(Fixed amount)
    {
        m_left = m_left - amount;
        const Fixed excess = std::clamp(Fixed() - m_left, Fixed(), std::max(amount, Fixed()));
        m_left += excess;
        return excess;
    }

private:
    Fixed m_left;
};

// Not just left by rounding.
inline bool isNoticeable(Fixed excess, const VariantContext &variant)
{
    return excess > Fixed::whole(1) && excess.inUnits(variant.GetScaleValue()) >= Fixed::fromRaw(10);
}
