#pragma once

#include "base/files/TextTable.h"

#include <map>

// The file of the register of enterprises. The program and the library of the register both read and write it.
namespace EnterpriseFile {

inline const QString Number = QStringLiteral("ID_PERSON");

// Throws Error for a damaged file, so that nothing writes over it. An empty one has no enterprises, and no columns.
TextTable read(const QString &path);

std::map<int, std::size_t> rowsByNumber(const TextTable &table); // of two with one number, the first

} // namespace EnterpriseFile
