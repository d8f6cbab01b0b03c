#pragma once

#include <QByteArray>
#include <QString>

#include <optional>

class TagReader;
class TagWriter;

// The document that travels with a variant in a file of the user's own.
struct Attachment {
    QString name; // without a folder, whatever the file says
    QByteArray bytes;

    static std::optional<Attachment> read(TagReader &reader); // nothing attached: none
    static void write(TagWriter &writer, const QString &path); // no path or no such file: nothing attached
};
