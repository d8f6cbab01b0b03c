#pragma once

#include "EcoCode.h"

#include "model/families/JoinRecord.h"
#include "model/names/EcoFlag.h"
#include "model/rows/DeletedData.h"
#include "model/rows/HeaderItem.h"

// An economic row: a product, a material, a cost, a tax. For each period it has a sum, a quantity and a price, which
// follow each other when one is edited. A row with rows below it is their sum.
class TCustomEcoItem : public THeaderItem {
public:
    explicit TCustomEcoItem(const RowClass &rowClass);

    // Values as they are kept; 0 for a period that the row does not have.
    virtual Fixed GetSValue(int period) const { return valueOrZero(period, EcoColumn::Sum); }
    virtual Fixed GetNValue(int period) const
    {
        return m_hasTriple ? valueOrZero(period, EcoColumn::Quantity) : Fixed();
    }
    virtual Fixed GetCValue(int period) const { return m_hasTriple ? valueOrZero(period, EcoColumn::Price) : Fixed(); }
    void SetSValue(int period, Fixed sum) { store(period, EcoColumn::Sum, sum); }
    void SetNValue(int period, Fixed quantity);
    void SetCValue(int period, Fixed price);

    // Values as reports have them.
    virtual Fixed GetSRValue(int period) const { return GetSValue(period); }
    virtual Fixed GetNRValue(int period) const { return GetNValue(period); }
    virtual Fixed GetCRValue(int period) const { return toNewRoubles(period, GetCValue(period)); }
    Fixed toNewRoubles(int period, Fixed money) const; // the roubles of before 1998 were worth a thousandth

    // A code that stands in the class's table of columns needs no override of these.
    Fixed GetData(int period, int code) const override;
    void SetData(int period, int code, Fixed value) override;
    Kind GetValueKind(int code) const override;
    bool CanStoreValue(int period, int code) const override;
    bool isTyped(int period, int column) const override;
    Fixed GetIntervalValue(int code, int from, int to) const override;
    std::optional<Param> GetParam(int question, int period = 0, int code = 0) const override;

    virtual bool IsQuantityFixed() const { return HasEcoFlag(EcoFlag::QuantityFixed); }
    // Its quantity is money.
    virtual bool NoCommonUnit() const { return !HasEcoFlag(EcoFlag::CommonUnit) || importKey(); }
    Fixed rateUnit() const; // TaxRate::Whole for a tax of a plan, else 1

    // Sums up the rows below, or takes its values from the row that its import key names.
    void evaluate(PeriodRange periods) override;

    // Its place in the tree
    bool IsStandard() const override { return GetIdentNo() < FirstUserRowIdent; }
    bool CanDelete() const override;
    bool CanInsertChild() const override;
    bool IsExpandable() const override;
    bool HasChildren() const override; // its values can't be entered
    bool sumsRows() const; // it has rows below, or is a total that has none just now
    int GetLevel() const override;
    TCustomEcoItem *ecoParent() const { return dynamic_cast<TCustomEcoItem *>(parent()); }
    virtual bool hasEntries() const { return holdsAmounts(*this); } // that would be lost with it
    DeletedData placeOfData() const; // once it is deleted, whether it has any or not
    void returnData(); // to the row above
    void SetEcoFlags(EcoSet flags, bool include) override;

    // Its unit of measure, in classes that count in units
    int GetUnitCode() const override { return m_unit; }
    void SetUnitCode(int unit) override;
    bool HasCommonUnit() const override;
    int GetChildrenUnit() const override;
    virtual bool CanJoinInto(const TCustomEcoItem &target, JoinCheck check) const; // their units measure the same thing

    // Kept by the classes that have them
    virtual std::uint32_t GetOptions() const { return 0; }
    virtual void SetOptions(std::uint32_t) { }
    virtual Fixed GetNDSRate() const { return {}; } // per cent
    virtual void SetNDSRate(Fixed) { }
    virtual Fixed *ownVatRate() { return nullptr; } // per cent; nothing where the general rate holds
    void followVatRate(Fixed before, Fixed now); // the general one has changed

    void SetName(const QString &name) override;
    QString GetCode() const override { return m_code; }
    void SetCode(const QString &code) override;
    void CreateParam(const ItemParams &params) override;
    void AskParam(ItemParams &params) const override;
    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;

protected:
    // Edits
    struct TripleColumns {
        int sum = EcoColumn::Sum, quantity = EcoColumn::Quantity, price = EcoColumn::Price;
    };
    void stored(int period, int column) override; // followTriple for the first three columns
    virtual Role computedAfter(Role /*edited*/) const { return activeFactor(); } // which of those three gives way
    Role activeFactor() const;
    void followTriple(int period, TripleColumns columns, int editedColumn, Role computed, bool quantityFixed = false,
        Fixed unit = Fixed::whole(1));

    // The steps of evaluate
    void evaluateBranches(PeriodRange periods);
    virtual void sumUp(PeriodRange periods); // may be given period 0
    virtual void takeFromSource(const TVyrItem &source, PeriodRange periods);

    // A leaf gets its first row below, which takes over from it; or the last one is deleted and gives back to its
    // parent. This copies the values; classes add their norms, partners and rates. Never while the variant is opened or
    // created.
    virtual void handOver(TCustomEcoItem &heir);
    virtual bool handsOver() const { return true; } // false: the rows below have data of another kind
    void branchJoined(TVyrItem &branch) override;

    virtual bool countsInUnits() const { return false; } // products, goods, materials and their groups
    void loadUnit(TagReader &reader) { m_unit = std::int16_t(reader.ReadInteger()); }
    // After that line of the direct costs has lost its norms; 0: the revenue its unit.
    void CheckCostSharingMethod(int costLine) const;

    Fixed valueOrZero(int period, int column) const
    {
        return period >= 0 && period <= lastPeriod() ? value(period, column) : Fixed();
    }

private:
    bool isSumByNature() const; // also without rows below it
    bool takesFromOthers() const;
    Fixed workedOut(int period, int code) const;
    bool headsUnits() const { return HasAnyEcoFlag({EcoFlag::Total, EcoFlag::Group}); } // has no unit of its own
    void checkUnitOf(const TVyrItem &newBranch);
    void loseCommonUnit();

    const bool m_hasTriple;
    int m_unit = -1;
    QString m_code;
};

// The base of products, goods and costs, of facts as well as plans. Direct costs without norms are entered as a whole.
class TPlanEcoItem : public TCustomEcoItem {
public:
    using TCustomEcoItem::TCustomEcoItem;

    Entry GetInTotal() const override;
};

// Direct costs, overheads and their totals.
bool isCostRow(const TVyrItem &row);

void CopyImportEvaluate(TVyrItem &row, const TVyrItem &source, PeriodRange periods); // takes the source's sum
