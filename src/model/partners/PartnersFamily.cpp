#include "PartnersFamily.h"

#include "CustomerRows.h"
#include "OpeningDebtsFamily.h"
#include "SupplierRows.h"

#include "base/libraries/PartnerConsts.h"
#include "model/names/EcoFlag.h"
#include "model/objects/ClassRegistry.h"
#include "model/variant/Project.h"

using namespace Qt::StringLiterals;

namespace {

constexpr int OthersOrder = 16000; // behind all that are listed by name

constexpr RowKey partnerTotals[] = {
    PartnerRow::Sales, PartnerRow::Purchases, PartnerRow::AssetPurchases, PartnerRow::Debts};

bool splitsRevenue(const VariantContext &variant) { return variant.GetEntType() != Activity::Other; }

constexpr StdRow unlistedPartnerRows[] = {
    {.className = "TTotalPartnerItem", .id = PartnerRow::All, .flags = {EcoFlag::Total}, .listed = false},
    {.className = "TStorageItem", .id = PartnerRow::RevenueWithVat, .listed = false, .wanted = splitsRevenue},
    {.className = "TStorageItem", .id = PartnerRow::ExportRevenue, .listed = false, .wanted = splitsRevenue},
    {.className = "TStorageItem", .id = PartnerRow::VatFreeRevenue, .listed = false, .wanted = splitsRevenue},
};

template<class Row> Owned<Row> makePartnerRow() { return makeOwned<Row>(Row::Class); }

} // namespace

TPartnersFamily &TPartnersFamily::of(const VariantContext &variant)
{
    if (auto *family = dynamic_cast<TPartnersFamily *>(variant.family(Family::Partners)))
        return *family;
    throw EDataObjError(u"В варианте нет списка контрагентов"_s);
}

bool TPartnersFamily::accepts(const TVyrObject &child) const
{
    return dynamic_cast<const TBasePartnerItem *>(&child) || typeid(child) == typeid(TMainPartnerItem);
}

// Thousands of rows may join, one after the other.
void TPartnersFamily::childJoined(TVyrObject &child)
{
    TFamily::childJoined(child);
    if (m_index && accepts(child))
        m_index->add(static_cast<TVyrItem &>(child));
}

void TPartnersFamily::childrenChanged()
{
    TFamily::childrenChanged();
    m_index.reset();
}

void TPartnersFamily::Index::add(TVyrItem &row)
{
    if (auto *main = dynamic_cast<TMainPartnerItem *>(&row))
        mainRows.emplace(main->partnerId(), main);
    else
        byIdent.emplace(row.GetIdentNo(), static_cast<TBasePartnerItem *>(&row));
    if (auto *terms = dynamic_cast<TPartnerItem *>(&row))
        byPartnerAndRole.emplace(std::pair(terms->partnerId(), terms->role()), terms);
}

const TPartnersFamily::Index &TPartnersFamily::index() const
{
    if (!m_index) {
        Index &made = m_index.emplace();
        for (TVyrItem *row : rows())
            made.add(*row);
    }
    return *m_index;
}

TVyrItem *TPartnersFamily::FindItem(ItemId id) const
{
    if (id.group == 0 || id.group == PartnerRow::RevenueWithVat.group)
        return TFamily::FindItem(id);
    const auto found = index().byIdent.find(id.ident);
    return found == index().byIdent.end() ? nullptr : found->second;
}

TVyrItem *TPartnersFamily::FindItemByIdent(int group, int ident) const
{
    if (group != 0)
        return TFamily::FindItemByIdent(group, ident);
    const auto found = index().mainRows.find(ident == TMainPartnerItem::OthersIdent ? TPartnerRecord::OthersID : ident);
    return found == index().mainRows.end() ? nullptr : found->second;
}

TPartnerItem *TPartnersFamily::FindPartnerRow(int partnerId, int role) const
{
    const auto found = index().byPartnerAndRole.find({partnerId, role});
    return found == index().byPartnerAndRole.end() ? nullptr : found->second;
}

TSumPartnerItem &TPartnersFamily::total(int group) const
{
    const auto key = std::ranges::find(partnerTotals, group, &RowKey::group);
    auto *row = key == std::end(partnerTotals) ? nullptr : dynamic_cast<TSumPartnerItem *>(FindItem(*key));
    if (!row || row->GetGroupNo() != group)
        throw EReadError();
    return *row;
}

ItemId TPartnersFamily::NextIdentNo(int group) const
{
    const auto &used = index().byIdent;
    const int highest = used.empty() ? 0 : used.rbegin()->first;
    int ident = std::max(highest + 1, PartnerConsts::FirstIdent);
    if (highest == PartnerConsts::LastIdent) { // counterparties that were deleted have left some
        ident = PartnerConsts::FirstIdent;
        for (auto next = used.lower_bound(ident); next != used.end() && next->first == ident; ++next)
            ++ident;
    }
    if (ident > PartnerConsts::LastIdent)
        throw EDataObjError(u"В группе нет свободных номеров"_s);
    return ItemId::of(group, ident);
}

void TPartnersFamily::CreateDefaultRows()
{
    for (const RowKey &key : partnerTotals) {
        Owned<TSumPartnerItem> row = makePartnerRow<TSumPartnerItem>();
        row->CreateParam({.id = key.id(), .order = key.ident, .flags = EcoSet{EcoFlag::Total}});
        row->setPartner(TBasePartnerItem::AllPartners, key.ident); // its ident is the number of its role
        add(std::move(row));
    }
    TPartnerRecord others{.ID = TPartnerRecord::OthersID, .Name = u"Прочие контрагенты"_s};
    for (int role : PartnerRoles) {
        others.SetStatusBit(role, true);
        createTerms(others, role, othersIdent(role)).setOrder(OthersOrder);
    }
    m_list.Add(others);
}

TPartnerItem &TPartnersFamily::createTerms(const TPartnerRecord &record, int role, int ident)
{
    Owned<TPartnerItem> row = makePartnerRow<TPartnerItem>();
    row->CreateParam({.id = ItemId::of(groupOfRole(role), ident), .order = ident, .name = record.Name});
    row->setPartner(record.ID, role);
    return add(std::move(row));
}

// The rows of the other counterparties stay last.
void TPartnersFamily::AddPartnerRow(const TPartnerRecord &record, int role)
{
    TSumPartnerItem &group = total(groupOfRole(role));
    const auto isNamed = [](const TVyrItem *row) { return row->Order() != OthersOrder; };
    const int place = int(std::ranges::count_if(group.branches(), isNamed));
    createTerms(record, role, NextIdentNo(group.GetGroupNo()).ident).SetParent(&group);
    group.moveBranch(int(group.branches().size()) - 1, place);
}

TMainPartnerItem &TPartnersFamily::ensureMainRow(int partnerId)
{
    if (const auto found = index().mainRows.find(partnerId); found != index().mainRows.end())
        return *found->second;
    Owned<TMainPartnerItem> row = makePartnerRow<TMainPartnerItem>();
    row->bind(partnerId);
    return add(std::move(row));
}

void TPartnersFamily::Parse()
{
    const UpdateLock lock(*this);
    for (const StdRow &row : unlistedPartnerRows)
        ensureRow(row);
    for (int i = 0; i < m_list.Count(); ++i)
        ensureMainRow(m_list.Items(i).ID); // older files hold none
    sortRows();
    for (TVyrItem *row : rows()) {
        if (const auto *terms = dynamic_cast<const TPartnerItem *>(row)) {
            if (!record(terms->partnerId()))
                throw EReadError();
            row->SetParent(&total(row->GetGroupNo()));
            row->Init();
        } else if (row->GetGroupNo() == 0) {
            row->SetParent(GetRootItem());
        }
    }
    nameStandardRows();
    convertOldTerms();
}

void TPartnersFamily::nameStandardRows()
{
    const int activity = variant()->GetEntType();
    const bool trades = activity == Activity::Trade;
    const bool produces = variant()->makesProducts();
    total(RowGroup::Customers)
        .SetName(produces ? u"В целом по продукции"_s
                : trades  ? u"В целом по реализации товаров"_s
                          : u"В целом по услугам"_s);
    total(RowGroup::Suppliers).SetName(trades ? u"В целом по приобретению товаров"_s : u"В целом по ресурсам"_s);
    total(RowGroup::AssetSuppliers).SetName(u"В целом по ОС и НА"_s);
    for (int role : PartnerRoles) {
        if (TPartnerItem *others = FindPartnerRow(TPartnerRecord::OthersID, role))
            others->SetName(PartnerConsts::others(activity, role));
    }
}

TPartnersList &TPartnersFamily::partnerList()
{
    for (int i = 0; i < m_list.Count(); ++i) {
        TPartnerRecord &partner = m_list.Items(i);
        for (int role : PartnerRoles) {
            const TPartnerItem *terms = FindPartnerRow(partner.ID, role);
            partner.UseCount[std::size_t(role - 1)] = terms ? int(terms->linkedRows().size()) : 0;
        }
    }
    return m_list;
}

void TPartnersFamily::AddPartnerRecord(const TPartnerRecord &added)
{
    TPartnerRecord *known = m_list.FindByID(added.ID);
    if (known)
        known->Status |= added.Status;
    else
        known = &m_list.Items(m_list.Add(added));
    syncRecord(*known);
    sortRows();
}

void TPartnersFamily::SyncWithPartnerList()
{
    partnerList();
    for (int i = m_list.Count() - 1; i >= 0; --i) {
        TPartnerRecord &partner = m_list.Items(i);
        const bool canGo = partner.ID != TPartnerRecord::OthersID && partner.UseCountTotal() == 0;
        if (partner.hasStatus(TPartnerRecord::Removed) && canGo) {
            dropPartner(partner.ID);
            m_list.Delete(i);
        }
    }
    for (int i = 0; i < m_list.Count(); ++i)
        syncRecord(m_list.Items(i));
    sortRows();
    variant()->SetDataChanged(true); // the list itself is stored too
}

void TPartnersFamily::dropPartner(int partnerId)
{
    for (int role : PartnerRoles) {
        if (TPartnerItem *terms = FindPartnerRow(partnerId, role))
            Remove(*terms);
    }
    Remove(ensureMainRow(partnerId));
}

// A counterparty keeps the roles in which rows use it, whatever the list says.
void TPartnersFamily::syncRecord(TPartnerRecord &partner)
{
    const bool isOthers = partner.ID == TPartnerRecord::OthersID;
    partner.SetStatusBit(TPartnerRecord::Removed, false);
    partner.SetStatusBit(TPartnerRecord::Renamed, false);
    ensureMainRow(partner.ID).SetParent(GetRootItem());
    for (int role : PartnerRoles) {
        TPartnerItem *terms = FindPartnerRow(partner.ID, role);
        if (terms && (isOthers || !terms->linkedRows().empty()))
            partner.SetStatusBit(role, true);
        if (!terms && partner.hasStatus(role))
            AddPartnerRow(partner, role);
        else if (terms && !partner.hasStatus(role))
            Remove(*terms);
        else if (terms && !isOthers)
            terms->SetName(partner.Name);
    }
}

bool TPartnersFamily::LinkPartnersToDB(const std::function<bool(TPartnersList &)> &link)
{
    if (!hasNamedPartners())
        return true;
    if (!link(partnerList()))
        return false;
    SyncWithPartnerList();
    const Index before = index(); // a general id may be the present id of another counterparty
    for (int i = 0; i < m_list.Count(); ++i) {
        TPartnerRecord &partner = m_list.Items(i);
        if (partner.ID == TPartnerRecord::OthersID || partner.GeneralID <= 0)
            continue;
        for (int role : PartnerRoles) {
            if (partner.hasStatus(role))
                before.byPartnerAndRole.at({partner.ID, role})->setPartner(partner.GeneralID, role);
        }
        before.mainRows.at(partner.ID)->bind(partner.GeneralID);
        partner.ID = partner.GeneralID;
    }
    return true;
}

bool TPartnersFamily::IsGroupPercentMode(int group) const
{
    const std::optional<char> option = percentModeOption(group);
    return option && variant()->hasOption(*option);
}

void TPartnersFamily::SetGroupPercentMode(int group, bool on)
{
    if (const std::optional<char> option = percentModeOption(group)) {
        dynamic_cast<TProject &>(*variant()).setOption(*option, on);
        variant()->SetDataChanged(true);
    }
}

void TPartnersFamily::AutoPrognose(int group)
{
    for (int each : {RowGroup::Customers, RowGroup::Suppliers, RowGroup::AssetSuppliers}) {
        if (group != each && group != AllGroups)
            continue;
        for (TVyrItem *row : total(each).branches())
            static_cast<TPartnerItem *>(row)->AutoPrognose();
    }
}

bool TPartnersFamily::handle(VmMessage &message)
{
    const int *group = std::get_if<int>(&message.arg);
    if (message.id == Vm::PartnersChanged)
        SyncWithPartnerList();
    else if (message.id == Vm::AutoPrognose && group)
        AutoPrognose(*group);
    else if (message.id == Vm::SetPercentMode && group)
        SetGroupPercentMode(*group, message.sub != 0);
    else
        return false;
    return true;
}

void TPartnersFamily::CloneTo(TFamily &target) const
{
    auto &copy = dynamic_cast<TPartnersFamily &>(target);
    const UpdateLock lock(copy);
    copy.Clear();
    copy.m_list = TPartnersList(m_list);
    for (const TVyrItem *row : rows())
        copy.addCopy(*row);
}

void TPartnersFamily::SaveHeadToStream(TagWriter &writer) const
{
    TFamily::SaveHeadToStream(writer);
    m_list.SaveToStream(writer);
}

void TPartnersFamily::LoadHeadFromStream(TagReader &reader)
{
    TFamily::LoadHeadFromStream(reader);
    TPartnersList stored;
    stored.LoadFromStream(reader, fileVersion());
    if (stored.Count() > 0) // else the file has no rows either, and the standard ones stay
        m_list = std::move(stored);
}

void registerPartners()
{
    for (const RowClass *rowClass :
        {&TPartnerItem::Class, &TSumPartnerItem::Class, &TMainPartnerItem::Class, &TTotalPartnerItem::Class})
        registerRows({rowClass, 1});
    registerCustomerRows();
    registerSupplierRows();
    registerDebtRows();
    ClassRegistry::add<TPartnersFamily>();
    ClassRegistry::add<TCrdReturnFamily>();
}
