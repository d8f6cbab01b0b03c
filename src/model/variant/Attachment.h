#pragma once

#include <QByteArray>
#include <QString>

#include <optional>

class TagReader;
class TagWriter;

// The document attached to a variant, embedded in .fct and .pln files.
struct Attachment {
    QString name; // never contains a folder, even if the file's entry does
    QByteArray bytes;

    static std::optional<Attachment> read(TagReader &reader); // nothing attached: none
    static void write(TagWriter &writer, const QString &path); // no path or no such file: nothing attached
};
