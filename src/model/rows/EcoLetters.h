#pragma once

#include "EcoSet.h"

#include <QString>

// Files hold the flags of a row as letters. Latin and Cyrillic letters that look alike are different flags.
EcoSet EcoFlagsFromLetters(QStringView text); // letters that name no flag are skipped
QString EcoFlagsToLetters(EcoSet set);

// The shorter alphabet of the rows of the fact cash flows.
EcoSet FlowFlagsFromLetters(QStringView text);
QString FlowFlagsToLetters(EcoSet set);

// That of the rows of statements.
EcoSet FinFlagsFromLetters(QStringView text);
QString FinFlagsToLetters(EcoSet set);

constexpr int FlagWordRearranged = 16; // format version
std::uint32_t ConvertOldItemFlags(std::uint32_t flags); // the word of an older file
