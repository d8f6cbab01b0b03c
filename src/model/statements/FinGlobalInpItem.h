#pragma once

#include "FormEdition.h"
#include "Formula.h"
#include "SomeData.h"

#include "model/rows/VyrItem.h"

#include <map>

// A row of a statement as each edition of the official forms has it. Variants hold only the values of their rows.
class TFinGlobalInpItem final : public TVyrItem {
public:
    static constexpr int FirstUserIdent = 20001, LastUserIdent = 32565;

    using TVyrItem::TVyrItem;

    bool isUserRow() const { return GetIdentNo() >= FirstUserIdent; }

    // By form edition. What is set holds for the later ones too, up to the next that has its own.
    QString GetItemName(int edition) const { return attribute<QString>(Name, edition); } // empty: it has no such row
    EcoSet GetItemFlags(int edition) const { return attribute<EcoSet>(ItemFlags, edition); }
    int GetItemLevel(int edition) const { return attribute<int>(Level, edition); }
    int GetOrderNo(int edition) const { return attribute<int>(OrderNo, edition); }
    int GetRowCode(int edition) const { return attribute<int>(Code, edition); } // 0: none
    // The part that takes the difference when this total is entered; 0: none.
    int GetRestIdent(int edition) const { return attribute<int>(Rest, edition); }
    const Formula &GetFormula(int edition) const; // empty: the row is entered
    const Formula &GetPlanFormula() const { return m_planFormula; } // of planned periods, in every edition

    void SetItemName(int edition, const QString &name) { m_attributes[Name].set(edition, name); }
    void SetItemFlags(int edition, EcoSet flags) { m_attributes[ItemFlags].set(edition, flags); }
    void SetItemLevel(int edition, int level) { m_attributes[Level].set(edition, level); }
    void SetOrderNo(int edition, int order) { m_attributes[OrderNo].set(edition, order); }
    void SetRowCode(int edition, int code) { m_attributes[Code].set(edition, code); }
    void SetRestIdent(int edition, int ident) { m_attributes[Rest].set(edition, ident); }
    void SetFormula(int edition, const QString &text);
    void SetPlanFormula(const QString &text);

    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;

private:
    enum Attribute { Name, ItemFlags, Level, OrderNo, Code, Rest, FormulaText, AttributeCount };
    template<class Value> Value attribute(Attribute which, int edition) const
    {
        return m_attributes[which].nearest<Value>(edition);
    }

    struct ByEdition final : TSomeData {
        ByEdition() : TSomeData(FormEdition::Count) { }
    };
    mutable ByEdition m_attributes[AttributeCount]; // mutable because saving needs non-const access
    std::map<int, Formula> m_formulas;
    QString m_planText;
    Formula m_planFormula;
};

void registerGlobalStatementRows();
