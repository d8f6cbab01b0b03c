#include "Attachment.h"

#include "base/Error.h"
#include "base/files/SafeFile.h"
#include "base/files/TagReader.h"
#include "base/text/Cp1251.h"

#include <QFileInfo>

#include <algorithm>

std::optional<Attachment> Attachment::read(TagReader &reader)
{
    if (reader.left() == 0 || reader.EndOfList())
        return std::nullopt;
    const QString stored = reader.ReadString();
    const int size = reader.ReadInteger();
    if (size < 0 || size > reader.left())
        throw EReadError();
    const QString name = stored.mid(std::max(stored.lastIndexOf(u'/'), stored.lastIndexOf(u'\\')) + 1).trimmed();
    if (name.isEmpty() || name == QStringLiteral(".") || name == QStringLiteral("..") || name.contains(QChar(0)))
        throw EReadError();
    QByteArray bytes(size, Qt::Uninitialized);
    reader.readRaw(bytes.data(), std::size_t(size));
    return Attachment{name, std::move(bytes)};
}

void Attachment::write(TagWriter &writer, const QString &path)
{
    const QFileInfo file(path);
    if (path.isEmpty() || !file.isFile())
        return writer.WriteListEnd();
    if (file.size() > INT32_MAX)
        throw Error(QStringLiteral("Прикрепленный файл слишком велик: %1").arg(path));
    const QByteArray bytes = SafeFile::read(path);
    QString name = file.fileName();
    std::replace_if(name.begin(), name.end(), [](QChar c) { return !Cp1251::contains(c); }, u'_');
    writer.WriteString(name);
    writer.WriteInteger(int(bytes.size()));
    writer.writeRaw(bytes.constData(), std::size_t(bytes.size()));
}
