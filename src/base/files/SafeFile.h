#pragma once

#include <QString>

class QSaveFile;

// Every file that replaces another is written here: either all of it stands in the file, or the old one is still there.
namespace SafeFile {

QByteArray read(const QString &path); // throws Error; takes a name in other letter case when there is none in this
void replace(const QString &path, const QByteArray &bytes); // throws Error; the old file stays

// Puts a file that was written unbuffered in the old one's place, once it is on the disk. false: the old one stays.
bool commit(QSaveFile &file);

// For the user: the file is read-only, or another program has it open. Empty when it can be replaced.
QString whyNotReplaceable(const QString &path);

} // namespace SafeFile
