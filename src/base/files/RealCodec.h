#pragma once

#include <array>
#include <cstdint>
#include <optional>

// Converts between double and the 80-bit real of stored files: 64 mantissa bits with an explicit leading one, then
// exponent and sign.
namespace RealCodec {

using Bytes = std::array<std::uint8_t, 10>;

std::optional<Bytes> encode(double value); // nothing for NaN and infinity
std::optional<double> decode(const Bytes &bytes); // nothing if the value is not a finite double

} // namespace RealCodec
