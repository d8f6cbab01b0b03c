#pragma once

#include "BasePartnerItem.h"

class TPartnersFamily;

// The payment terms of all counterparties of one group, added up. Their rows hang below it.
class TSumPartnerItem final : public TBasePartnerItem {
public:
    using TBasePartnerItem::TBasePartnerItem;
    static const RowClass Class;

    bool HasExcise() const override;
    int LiveChildCount() const override; // counterparties with something sold or bought

    void evaluate(PeriodRange periods) override;
    Fixed GetData(int period, int code) const override;
    bool CanStoreValue(int, int) const override { return false; }

protected:
    Fixed landPaid(int period) const override;
    Fixed openingDebtRepaid(int period, RowKey debt) const override;
};

// One counterparty of the variant's list, with the money that it pays and gets in all its roles.
class TMainPartnerItem : public TVyrItem {
public:
    using TVyrItem::TVyrItem;
    static const RowClass Class;
    static constexpr int OthersIdent = -2; // stands for the id 0

    int partnerId() const { return m_partnerId; }
    void bind(int partnerId);

    QString GetName() const override;
    Fixed GetData(int period, int code) const override;
    Kind GetValueKind(int code) const override;
    void CloneTo(TVyrItem &target) const override;

    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;

protected:
    virtual Fixed cashLine(int period, int code) const;

private:
    const TPartnersFamily &partners() const;

    int m_partnerId = TBasePartnerItem::AllPartners;
};

// All counterparties together.
class TTotalPartnerItem final : public TMainPartnerItem {
public:
    using TMainPartnerItem::TMainPartnerItem;
    static const RowClass Class;

protected:
    Fixed cashLine(int period, int code) const override;
};
