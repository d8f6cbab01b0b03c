#pragma once

#include <QLockFile>
#include <QString>

#include <functional>
#include <memory>

class QSaveFile;

// Atomic file replacement: after a write either the whole new file is there or the old one.
namespace SafeFile {

QByteArray read(const QString &path); // throws Error; falls back to a name that differs only in case
void replace(const QString &path, const QByteArray &bytes); // throws Error; the old file stays

// The same, piece by piece.
using Append = std::function<void(QByteArrayView piece)>;
void replaceInPieces(const QString &path, const std::function<void(const Append &)> &writeAll);

// Puts a file that was written unbuffered in the old one's place, once it is on the disk. false: the old one stays.
bool commit(QSaveFile &file);

// Held from reading a file to writing it, so that no other program changes it in between. Throws Error when one of them
// doesn't let go of it.
std::unique_ptr<QLockFile> lock(const QString &path);

// For the user: the file is read-only, or another program has it open. Empty when it can be replaced.
QString whyNotReplaceable(const QString &path);

} // namespace SafeFile
