#include "PartnerList.h"

#include "base/money/FixedText.h"

namespace {

constexpr int NameSize = 256, InnSize = 13, OldInnSize = 11, OkpoSize = 9;

// 316 bytes: the program's link to a counterparty's rows stands in them too, and means nothing in a file.
void write(TagWriter &writer, const TPartnerRecord &record)
{
    writer.writeRaw(std::int32_t(record.ID));
    FixedText::write(writer, record.Name, NameSize);
    FixedText::write(writer, record.INN, InnSize);
    FixedText::write(writer, record.OKPO, OkpoSize);
    writer.writeRaw(std::uint16_t(record.Status & ~(1 << TPartnerRecord::Added)));
    writer.writeRaw(std::int32_t(record.CreateValue));
    writer.writeRaw(std::array<std::int32_t, 5>{});
    writer.writeRaw(std::int32_t(0));
    writer.writeRaw(std::int32_t(record.GeneralID));
}

TPartnerRecord read(TagReader &reader, int version)
{
    const bool isOld = version > 0 && version < 15, hasLink = version == 0 || version >= 20;
    TPartnerRecord record;
    record.ID = reader.readRaw<std::int32_t>();
    record.Name = FixedText::read(reader, NameSize);
    record.INN = FixedText::read(reader, isOld ? OldInnSize : InnSize);
    record.OKPO = FixedText::read(reader, OkpoSize);
    record.Status = reader.readRaw<std::uint16_t>();
    record.CreateValue = reader.readRaw<std::int32_t>();
    reader.readRaw<std::array<std::int32_t, 5>>(); // how often it was used: the program counts anew
    if (hasLink)
        reader.readRaw<std::int32_t>();
    record.GeneralID = reader.readRaw<std::int32_t>();
    return record;
}

} // namespace

void TPartnersList::SaveToStream(TagWriter &writer) const
{
    std::int32_t count = 0;
    for (int index = 0; index < Count(); ++index)
        count += !Items(index).hasStatus(TPartnerRecord::Removed);
    writer.WriteInteger(count);
    for (int index = 0; index < Count(); ++index) {
        if (!Items(index).hasStatus(TPartnerRecord::Removed))
            write(writer, Items(index));
    }
}

void TPartnersList::LoadFromStream(TagReader &reader, int version)
{
    for (std::int32_t left = reader.ReadInteger(); left > 0; --left)
        Add(read(reader, version));
}

void TAllPartnerList::SaveToStream(TagWriter &writer) const
{
    writer.WriteInteger(Count());
    for (int index = 0; index < Count(); ++index) {
        writer.WriteInteger(Items(index).ID);
        writer.WriteString(Items(index).Alias);
        FixedText::write(writer, Items(index).INN, InnSize);
        FixedText::write(writer, Items(index).OKPO, OkpoSize);
    }
}

void TAllPartnerList::LoadFromStream(TagReader &reader)
{
    for (std::int32_t left = reader.ReadInteger(); left > 0; --left) {
        TOrgInfo info;
        info.ID = reader.ReadInteger();
        info.Alias = reader.ReadString();
        info.INN = FixedText::read(reader, InnSize);
        info.OKPO = FixedText::read(reader, OkpoSize);
        Add(std::move(info));
    }
}
