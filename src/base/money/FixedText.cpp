#include "FixedText.h"

#include "base/Error.h"
#include "base/text/Cp1251.h"

void FixedText::write(TagWriter &writer, const QString &text, int size)
{
    std::optional<QByteArray> bytes = Cp1251::encode(text.left(size - 1));
    if (!bytes)
        throw Error(QStringLiteral("Недопустимый символ в тексте \"%1\"").arg(text));
    bytes->resize(size, '\0');
    writer.writeRaw(bytes->constData(), std::size_t(size));
}

QString FixedText::read(TagReader &reader, int size)
{
    QByteArray bytes(size, Qt::Uninitialized);
    reader.readRaw(bytes.data(), std::size_t(size));
    return Cp1251::decode(bytes.left(qstrnlen(bytes.constData(), std::size_t(size))));
}
