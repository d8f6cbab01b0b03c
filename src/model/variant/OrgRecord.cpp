#include "OrgRecord.h"

#include "base/Error.h"
#include "base/money/FixedText.h"

namespace {

struct Field {
    QString TOrgExtInfo::*text;
    int width; // the last byte ends the text
};
constexpr Field fields[] = {
    {&TOrgExtInfo::fullTitle, 256},
    {&TOrgExtInfo::factAddress, 256},
    {&TOrgExtInfo::legalAddress, 256},
    {&TOrgExtInfo::postAddress, 256},
    {&TOrgExtInfo::boss, 80},
    {&TOrgExtInfo::accountant, 80},
    {&TOrgExtInfo::bossPhone, 16},
    {&TOrgExtInfo::accountantPhone, 16},
    {&TOrgExtInfo::email, 80},
    {&TOrgExtInfo::okato, 16},
    {&TOrgExtInfo::okved, 16},
    {&TOrgExtInfo::webSite, 80},
};
constexpr std::int32_t Version = 1, Size = 1416, SizeWithoutWebSite = 1336;

} // namespace

TOrgExtInfo OrgRecord::read(TagReader &reader)
{
    const auto version = reader.readRaw<std::int32_t>(), size = reader.readRaw<std::int32_t>();
    if (version != Version || (size != Size && size != SizeWithoutWebSite)) // a template has no record at all
        throw EReadError();
    TOrgExtInfo info;
    for (const Field &field : fields) {
        if (size == Size || field.text != &TOrgExtInfo::webSite)
            info.*field.text = FixedText::read(reader, field.width);
    }
    return info;
}

void OrgRecord::write(TagWriter &writer, const TOrgExtInfo &info)
{
    writer.writeRaw(Version);
    writer.writeRaw(Size);
    for (const Field &field : fields)
        FixedText::write(writer, info.*field.text, field.width);
}
