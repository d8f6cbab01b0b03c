#pragma once

#include <cstddef>
#include <span>

// A large plan does not fit the processor's cache, and a loop over 60 periods is over before the processor has guessed
// what it reads. Asking for all of it beforehand takes the time of one miss in place of dozens. It changes no result.
template<class T> void prefetch(std::span<T> values)
{
    constexpr std::size_t CacheLine = 64; // bytes
    const std::span<const std::byte> bytes = std::as_bytes(values);
    for (std::size_t at = 0; at < bytes.size(); at += CacheLine) {
        __builtin_prefetch(&bytes[at]);
        asm volatile(""); // or the compiler drops the loop, which has no effect that it knows of
    }
}

template<class T> void prefetchObject(const T &object) { prefetch(std::span(&object, 1)); }
