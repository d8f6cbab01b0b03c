#pragma once

#include <QString>

// The flag word of a partner row, as letters in files. Latin and Cyrillic letters that look alike are different flags.
std::uint32_t LettersToItemFlags(QStringView text); // letters that name no flag are skipped
QString ItemFlagsToLetters(std::uint32_t flags);
