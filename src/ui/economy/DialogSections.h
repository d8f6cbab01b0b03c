#pragma once

#include "ItemDialog.h"

// The sections that several dialogs of characteristics share.

// Adding: a proposed name, which follows the parent until the user types one, and the deleted rows that can come back.
// Changing: the row's name, read-only where it can't be renamed.
Section nameSection(const QString &label = QStringLiteral("&Название статьи:"), RowTest canRename = {});

Section parentSection(); // "Вставить в статью"; a row that is changed has none

// A new row starts with its parent's unit. Another unit for an existing row asks whether its values are converted.
// The first row takes over its parent's quantities, so there it may be bound to that unit.
enum class UnitOfNew { Free, FirstHasParents, ParentsIfAny };
Section unitSection(UnitOfNew choice = UnitOfNew::Free);

// Nothing in facts and strategic plans. A new row has its parent's rate until the user types one.
Section vatSection(const VariantContext &variant);

// How costs are entered: by norms for a unit or the whole output of each product, or for all products together.
class EntrySection : public DialogSection {
public:
    enum class Source { Own, ParentsOrOwn }; // the second has a check box, which is the row's flag OwnEntry
    explicit EntrySection(Source source = Source::Own) : m_source(source) { }

    void addTo(Fields &fields) override;
    void load(const ItemParams &params) override;
    void update() override;
    bool isChanged() const override;
    QString question() const override;
    bool asksAnyway() const override;
    void takeBack() override;
    void save(ItemParams &params) const override;
    void apply(TVyrItem &row) const override;

protected:
    virtual bool mayFollowParent() const; // the parent is a group
    Entry entry() const { return Entry(m_entry); }
    Entry entryAtFirst() const { return m_atFirst; }
    bool followsParent() const { return m_followsParent; }
    bool hasValues() const;
    QButtonGroup *ways() const { return m_ways; } // by the numbers of Entry

private:
    const Source m_source;
    int m_entry = 0;
    Entry m_atFirst = Entry::Whole;
    bool m_followsParent = false, m_followedAtFirst = false;
    Fields *m_fields = nullptr;
    QButtonGroup *m_ways = nullptr;
    QCheckBox *m_follows = nullptr;
};

// Asks what becomes of a row's quantities and prices under another unit. Answers the factor for SetNewUnitValue,
// 0 when they stay as they are; nothing when the user thinks better of it.
std::optional<double> changeUnit(IShell &shell, const TVyrItem &row, const QString &name, int unit);

// Whole dialogs
DialogSpec plainDialog(const ItemEdit &edit); // name and place
DialogSpec gainDialog(const ItemEdit &edit); // of a product, a service or goods: also unit and VAT
InsertRules gainRules(); // for these: "Продукция 3" under the total, nothing above it
