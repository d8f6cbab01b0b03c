#pragma once

#include <QString>

// Every file that replaces another is written here: either all of it stands in the file, or the old one is still there.
namespace SafeFile {

QByteArray read(const QString &path); // throws Error; takes a name in other letter case when there is none in this
void replace(const QString &path, const QByteArray &bytes); // throws Error; the old file stays

} // namespace SafeFile
