#include "OrgRecord.h"

#include "base/Cp1251.h"
#include "base/Error.h"
#include "base/TagReader.h"

#include <cstring>

namespace {

struct Field {
    QString TOrgExtInfo::*text;
    int offset, width; // the last byte ends the text
};
constexpr Field fields[] = {
    {&TOrgExtInfo::fullTitle, 8, 256}, {&TOrgExtInfo::factAddress, 264, 256}, {&TOrgExtInfo::legalAddress, 520, 256},
    {&TOrgExtInfo::postAddress, 776, 256}, {&TOrgExtInfo::boss, 1032, 80}, {&TOrgExtInfo::accountant, 1112, 80},
    {&TOrgExtInfo::bossPhone, 1192, 16}, {&TOrgExtInfo::accountantPhone, 1208, 16}, {&TOrgExtInfo::email, 1224, 80},
    {&TOrgExtInfo::okato, 1304, 16}, {&TOrgExtInfo::okved, 1320, 16}, {&TOrgExtInfo::webSite, 1336, 80},
};
constexpr std::int32_t Version = 1, Size = 1416, SizeWithoutWebSite = 1336;

} // namespace

TOrgExtInfo OrgRecord::read(TagReader &reader)
{
    const qsizetype start = reader.position();
    const auto version = reader.readRaw<std::int32_t>(), size = reader.readRaw<std::int32_t>();
    if (version != Version || (size != Size && size != SizeWithoutWebSite)) // a template has no record at all
        throw EReadError();
    reader.goBackTo(start);
    QByteArray bytes(Size, '\0');
    reader.readRaw(bytes.data(), std::size_t(size));
    TOrgExtInfo info;
    for (const Field &field : fields) {
        const char *text = bytes.constData() + field.offset;
        info.*field.text = Cp1251::decode(QByteArrayView(text, qsizetype(strnlen(text, std::size_t(field.width)))));
    }
    return info;
}

void OrgRecord::write(TagWriter &writer, const TOrgExtInfo &info)
{
    QByteArray bytes(Size, '\0');
    const std::int32_t head[] = {Version, Size};
    std::memcpy(bytes.data(), head, sizeof head);
    for (const Field &field : fields) {
        const auto text = Cp1251::encode((info.*field.text).left(field.width - 1));
        if (!text)
            throw Error(QStringLiteral("Недопустимый символ в тексте \"%1\"").arg(info.*field.text));
        std::memcpy(bytes.data() + field.offset, text->constData(), std::size_t(text->size()));
    }
    writer.writeRaw(bytes.constData(), std::size_t(bytes.size()));
}
