#include "ByGlbFamily.h"

#include "model/names/EcoFlag.h"

int TByGlbFamily::templateFamily() const { return Family::globalOf(GetFamilyNo()); }

bool TByGlbFamily::wants(const TVyrItem &master) const
{
    const int kind = variant()->GetEntType();
    return !(kind == Activity::Trade && master.HasEcoFlag(EcoFlag::NotInTrade))
        && !(variant()->makesProducts() && master.HasEcoFlag(EcoFlag::NotInProduction))
        && !(kind != Activity::Agriculture && master.HasEcoFlag(EcoFlag::AgriculturalTax));
}

void TByGlbFamily::CreateItems()
{
    const TFamily *templates = variant()->family(templateFamily());
    if (!templates)
        return;
    for (TVyrItem *master : templates->rows()) {
        if (wants(*master))
            createItem(*master);
    }
    followTaxRegime();
}

TMasteredItem &TByGlbFamily::createItem(TVyrItem &master)
{
    auto &row = dynamic_cast<TMasteredItem &>(CreateObjectByClassName(QString::fromLatin1(rowClass())));
    row.SetMasterItem(master);
    return row;
}

void TByGlbFamily::Evaluate(int from, int to)
{
    for (TVyrItem *row : rows()) {
        if (!row->parent())
            row->evaluate({from, to});
    }
}

void TByGlbFamily::CloneTo(TFamily &target) const
{
    const UpdateLock lock(target);
    for (const TVyrItem *row : keptRows()) {
        if (TVyrItem *same = target.findKept(row->id()))
            row->CloneTo(*same);
    }
}

void TByGlbFamily::SaveTailToStream(TagWriter &writer) const
{
    writer.WriteInteger(int(keptRows().size()));
    if (keptRows().empty())
        return;
    std::vector<TVyrItem *> listed = displayOrder(); // which rows of the user have from the file alone
    std::erase_if(listed, [this](const TVyrItem *row) {
        return std::any_of(
            unlisted().begin(), unlisted().end(), [row](const auto &other) { return other.get() == row; });
    });
    const std::vector<TVyrItem *> kept = keptRows();
    listed.insert(listed.end(), kept.begin() + Count(), kept.end()); // those that are set aside
    writer.WriteListBegin();
    for (TVyrItem *row : listed) {
        writer.WriteInteger(row->GetGroupNo());
        writer.WriteInteger(row->GetIdentNo());
        saveExtra(*row, writer);
        row->SaveToStream(writer);
    }
    writer.WriteListEnd();
}

bool TByGlbFamily::storesIds() const
{
    constexpr int IdsAdded = 3; // format version
    return !isFromBefore(IdsAdded);
}

void TByGlbFamily::LoadTailFromStream(TagReader &reader)
{
    const int count = reader.ReadInteger();
    if (count <= 0)
        return;
    const UpdateLock lock(*this);
    reader.ReadListBegin();
    for (int i = 0; i < count; ++i) {
        if (!storesIds()) { // only the row itself tells its numbers
            const qsizetype start = reader.position();
            const ItemId id = readPassing(reader);
            if (TVyrItem *row = findKept(id)) {
                reader.goBackTo(start);
                row->LoadFromStream(reader);
            }
            continue;
        }
        const int group = reader.ReadInteger(), ident = reader.ReadInteger();
        if (group != std::int16_t(group) || ident != std::int16_t(ident))
            throw EReadError();
        loadRow(ItemId::of(group, ident), reader);
    }
    reader.ReadListEnd();
}

void TByGlbFamily::loadRow(ItemId id, TagReader &reader)
{
    if (TVyrItem *row = findKept(id))
        row->LoadFromStream(reader);
    else
        readPassing(reader);
}

ItemId TByGlbFamily::readPassing(TagReader &reader)
{
    TVyrObject &scratch = CreateObjectByClassName(QString::fromLatin1(rowClass()));
    scratch.LoadFromStream(reader);
    const ItemId id = static_cast<TVyrItem &>(scratch).id();
    Remove(scratch);
    return id;
}
