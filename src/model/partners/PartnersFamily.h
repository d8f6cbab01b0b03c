#pragma once

#include "PartnerItem.h"
#include "PartnerTotals.h"

#include "base/libraries/PartnerList.h"
#include "model/families/Family.h"
#include "model/names/Groups.h"
#include "model/names/PartnerRows.h"
#include "model/variant/Messages.h"

#include <functional>
#include <map>

// The counterparties of a plan and their payment terms. It owns the list that the directory of counterparties edits,
// and keeps its rows in step with that list.
class TPartnersFamily final : public TFamily, public CommandTarget {
public:
    static constexpr const char *ClassName = "TPartnersFamily";
    static constexpr int AllGroups = -1;

    TPartnersFamily() : TFamily(Family::Partners) { }
    static TPartnersFamily &of(const VariantContext &variant); // throws for a fact variant
    const char *className() const override { return ClassName; }

    // Whoever changes the list calls SyncWithPartnerList afterwards.
    TPartnersList &partnerList(); // tells for each counterparty how many rows use it
    const TPartnerRecord *record(int partnerId) const { return m_list.FindByID(partnerId); }
    void AddPartnerRecord(const TPartnerRecord &record); // with rows for its roles; a known one gains the roles
    void SyncWithPartnerList();
    bool LinkPartnersToDB(const std::function<bool(TPartnersList &)> &link); // which gives them their general ids

    TPartnerItem *FindPartnerRow(int partnerId, int role) const;
    TSumPartnerItem &total(int group) const;

    bool IsGroupPercentMode(int group) const;
    void SetGroupPercentMode(int group, bool on);
    void AutoPrognose(int group); // everything is paid at once

    TVyrItem *FindItem(ItemId id) const override; // payment terms are found by their ident alone
    TVyrItem *FindItemByIdent(int group, int ident) const override; // in group 0 by the id of a counterparty
    ItemId NextIdentNo(int group) const override;
    TVyrItem *GetRootItem() const override { return FindItem(PartnerRow::All); }
    std::optional<Param> GetParam(int question, int index, int extra) const override;
    bool handle(VmMessage &message) override;

    void Parse() override;
    void Evaluate(int from, int to) override;
    void CloneTo(TFamily &target) const override;

    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;
    void childJoined(TVyrObject &child) override;
    void childrenChanged() override;

protected:
    bool accepts(const TVyrObject &child) const override;
    void joined() override { CreateDefaultRows(); } // families that are parsed earlier link their rows to these

private:
    struct Index {
        std::map<int, TBasePartnerItem *> byIdent;
        std::map<std::pair<int, int>, TPartnerItem *> byPartnerAndRole;
        std::map<int, TMainPartnerItem *> mainRows;

        void add(TVyrItem &row);
    };
    const Index &index() const;

    bool hasNamedPartners() const { return m_list.Count() > 1; } // besides the record of all others
    void CreateDefaultRows();
    TPartnerItem &createTerms(const TPartnerRecord &record, int role, int ident);
    void AddPartnerRow(const TPartnerRecord &record, int role);
    TMainPartnerItem &ensureMainRow(int partnerId);
    void syncRecord(TPartnerRecord &record);
    void dropPartner(int partnerId);
    void nameStandardRows();
    void convertOldTerms(); // OldPartnerFiles.cpp

    // PartnersEvaluation.cpp
    void PassToBalanceData(const TSumPartnerItem &total, PeriodRange periods);
    void SplitRevenueByVAT(PeriodRange periods);
    void checkCurrencies();
    void checkPayments(); // PartnerChecks.cpp

    TPartnersList m_list;
    mutable std::optional<Index> m_index;
};

void registerPartners();
