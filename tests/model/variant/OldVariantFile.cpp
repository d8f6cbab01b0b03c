#include "OldVariantFile.h"

#include "OldHead.h"
#include "tests/model/OldRows.h"
#include "tests/model/cashflow/OldFlowRows.h"

#include "model/cashflow/FactInputFlowFamily.h"
#include "model/cashflow/InpBudgetFamily.h"
#include "model/economy/expenses/VarExpensesItems.h"
#include "model/economy/resources/MatResourceItem.h"
#include "model/economy/resources/SumMatExpensesItem.h"
#include "model/fact/FactCostItems.h"
#include "model/leasing/LeasingFamily.h"
#include "model/loans/LoansFamily.h"
#include "model/names/AssetRows.h"
#include "model/names/LoanRows.h"
#include "model/names/ProfitRows.h"
#include "model/names/TaxRows.h"
#include "model/objects/ClassRegistry.h"
#include "model/partners/BasePartnerItem.h"
#include "model/partners/CustomerItem.h"
#include "model/partners/PartnerItem.h"
#include "model/partners/TermsLines.h"
#include "model/plan/assets/CustomFundsItem.h"
#include "model/plan/materials/PlanMatResItem.h"
#include "model/plan/products/PlanProductItem.h"
#include "model/plan/taxes/PaymentItems.h"
#include "model/plan/taxes/TaxCodes.h"
#include "model/plan/trade/PlanGoodsItems.h"
#include "model/rates/RateItems.h"

namespace {

using Wishes = ProjectCreateStruct;
constexpr int Today = TProject::CurrentFormatVersion;

template<class Class> bool is(const TVyrObject &object) { return dynamic_cast<const Class *>(&object); }

template<class Write> QByteArray bytesOf(Write write)
{
    TagWriter out;
    write(out);
    return out.bytes();
}

void append(TagWriter &out, const QByteArray &bytes) { out.writeRaw(bytes.constData(), std::size_t(bytes.size())); }

// A row of today as an old file lists it.
struct StoredRow {
    const TVyrItem *values;
    ItemId id = values->id(), parent = values->parentId();
    const char *className = values->className();
    std::function<Fixed(int period)> formerValue = {}; // what it held before, in its only column
};

struct StoredFamily {
    const TFamily *today;
    const char *className;
    std::vector<StoredRow> rows;
    QByteArray otherLayout = {}; // in place of its head and rows
};

const NormList *normsIn(const TVyrItem &row)
{
    auto *expense = dynamic_cast<TExpensesItem *>(const_cast<TVyrItem *>(&row));
    return expense ? expense->MasterList() : nullptr;
}

// What all rows of a kind begin with: any row, one with a name, an economic one.
void writeCommonFields(TagWriter &out, const StoredRow &stored, const TVyrItem &ofClass, int version)
{
    const TVyrItem &row = *stored.values;
    const RowClass &rowClass = ofClass.rowClass();
    out.WriteInteger(0), out.WriteBoolean(false), out.WriteBoolean(false);
    for (ItemId id : {stored.id, stored.parent})
        out.WriteInteger(id.group), out.WriteInteger(id.ident);
    out.WriteInteger(row.Order());
    const bool hadOtherFlags = version < 16 && (is<TDescItem>(row) || is<TPaymentItem>(row)) && !is<TLoanItem>(row)
        && !is<TCustomLeasingItem>(row);
    out.WriteInteger(std::int32_t(hadOtherFlags ? oldFlagWord(row.Flags()) : row.Flags()));
    const int columns =
        version < 27 && rowClass.storedColumns ? rowClass.storedColumns(version) : rowClass.storedColumnCount();
    if (version >= 27 && rowClass.columnCount() > 0)
        out.WriteInteger(columns);
    for (int column = 0; column < columns; ++column) {
        for (int period : PeriodRange{0, row.lastPeriod()})
            out.writeRaw(stored.formerValue                 ? stored.formerValue(period)
                    : column < row.rowClass().columnCount() ? row.value(period, column)
                                                            : Fixed());
    }
    if (!is<TDescItem>(ofClass))
        return;
    ItemParams params;
    row.AskParam(params);
    out.WriteString(is<TDescItem>(row) ? static_cast<const TDescItem &>(row).TDescItem::GetName() : QString());
    out.WriteInteger(params.helpContext.value_or(0));
    if (!is<TCustomEcoItem>(ofClass))
        return;
    const QString letters = EcoFlagsToLetters(row.GetEcoFlags());
    if (version >= 26)
        out.WriteString(letters);
    for (int number : {row.importKey().family, row.importKey().group, row.importKey().ident})
        out.WriteInteger(number);
    if (version >= 11)
        out.WriteString(row.GetCode());
    if (version >= 23 && version < 26)
        out.WriteString(letters);
}

using Fields = QList<QByteArray>; // one tagged value each, or a list of norms

// What the row's class writes today behind the common fields.
Fields ownFields(const TVyrItem &row)
{
    const QByteArray whole = bytesOf([&](TagWriter &out) { row.SaveHeadToStream(out); });
    const QByteArray common = bytesOf([&](TagWriter &out) { writeCommonFields(out, {&row}, row, Today); });
    Fields fields;
    TagReader reader(whole);
    if (const NormList *norms = normsIn(row))
        fields << bytesOf([norms](TagWriter &out) { norms->save(out); });
    for (reader.goBackTo(common.size() + fields.join().size()); reader.left() > 0;) {
        const qsizetype start = reader.position();
        reader.SkipValue();
        fields << whole.mid(start, reader.position() - start);
    }
    return fields;
}

// Turns the fields of today into those of an older version.
class FieldHistory {
public:
    FieldHistory(Fields fields, int version) : m_left(std::move(fields)), m_version(version) { }

    FieldHistory &kept(int count = 1) // the next fields have always been there
    {
        while (count-- > 0)
            since(1);
        return *this;
    }
    FieldHistory &since(int version) // the next field came with that version
    {
        const QByteArray field = m_left.takeFirst();
        m_bytes += m_version >= version ? field : QByteArray();
        return *this;
    }
    template<class Write> FieldHistory &former(int first, int last, Write write) // these versions had more here
    {
        m_bytes += m_version >= first && m_version <= last ? bytesOf(write) : QByteArray();
        return *this;
    }
    template<class Write> FieldHistory &changedWith(int version, Write write) // before it, the next field was another
    {
        return former(1, version - 1, write).since(version);
    }
    QByteArray bytes() const { return m_bytes + m_left.join(); }

private:
    Fields m_left;
    int m_version;
    QByteArray m_bytes;
};

void codeText(TagWriter &out) { out.WriteString(u"Код"); }
void spareFlag(TagWriter &out) { out.WriteBoolean(false); }
void spareNumbers(TagWriter &out) { out.WriteInteger(0), out.WriteInteger(0), out.WriteInteger(0); }
void unitAsText(TagWriter &out) { out.WriteString(u"шт."), out.WriteInteger(0); }

constexpr int OldRouble = 2;
void oldRouble(TagWriter &out) { out.WriteInteger(OldRouble); }
void customersMoney(TagWriter &out) { out.WriteInteger(0), out.WriteFloat(1), out.WriteInteger(OldRouble); }
void partnersMoney(TagWriter &out)
{
    out.WriteInteger(0), out.WriteInteger(0), out.WriteFloat(1), out.WriteFloat(1);
    out.WriteInteger(OldRouble), out.WriteInteger(OldRouble);
}

void followRevenueRow(FieldHistory &fields, const TVyrItem &row)
{
    if (is<TGainItem>(row))
        fields.former(8, 10, codeText).since(8);
    if (is<TPlanProductItem>(row))
        fields.kept().former(1, 8, customersMoney).since(11).since(30);
    if (is<TCustomGoodsItem>(row))
        fields.since(12);
    if (is<TGoodsItem>(row))
        fields.former(1, 8, partnersMoney).since(9).former(9, 11, unitAsText).since(11);
}

// Norms of products, with the entered values alone.
void writeOldNorms(TagWriter &out, const NormList &norms, int version)
{
    writeListHead(out);
    if (version < 8)
        spareFlag(out);
    out.WriteInteger(norms.size());
    if (norms.empty())
        return;
    out.WriteListBegin();
    for (const auto &norm : norms) {
        out.WriteString("TProductSlaveItem");
        out.WriteInteger(norm->product().GetFamily()->GetFamilyNo()), out.WriteInteger(RowGroup::Revenue);
        out.WriteInteger(norm->productIdent());
        for (int period : PeriodRange{1, norm->product().lastPeriod()}) {
            if (version < 22)
                out.writeRaw(*Fixed::fromReal(norm->norm[period]));
            else
                out.writeRaw(norm->norm[period]);
        }
    }
    out.WriteListEnd();
}

void followCostRow(FieldHistory &fields, const TVyrItem &row, int version)
{
    if (is<TEcoItem>(row))
        fields.former(8, 10, codeText);
    if (is<TExpensesItem>(row))
        fields.former(9, 10, codeText);
    if (is<TCustomSumMatExpensesItem>(row))
        fields.since(9).since(19);
    if (const NormList *norms = normsIn(row))
        fields.changedWith(25, [&](TagWriter &out) { writeOldNorms(out, *norms, version); });
    if (is<TVarExpenseItem>(row))
        fields.since(31);
    if (is<TCustomMatResItem>(row))
        fields.since(19).since(row.variant()->GetIsFact() ? 5 : 1).former(8, 8, codeText).since(8);
    if (is<TMatResourcesItem>(row))
        fields.since(11).former(1, 8, customersMoney);
}

void followAgreement(FieldHistory &fields, const TVyrItem &row)
{
    if (is<TLoanItem>(row))
        fields.kept(7).changedWith(24, oldRouble);
    if (is<TLeasingItem>(row)) {
        fields.kept(2).changedWith(24, oldRouble).changedWith(10, spareFlag).kept(3).changedWith(24, oldRouble);
        fields.kept().since(12).kept().since(12);
    }
}

void writeRows(TagWriter &out, const std::vector<StoredRow> &rows, int version, const TFamily *family = nullptr);

// The rows that a row of a lease owns. Those for the property tax and the VAT to pay came later.
std::vector<StoredRow> ownedBy(const TVyrItem &row, int version)
{
    std::vector<StoredRow> rows;
    for (const TVyrItem *below : row.branches()) {
        const int kind = below->GetIdentNo();
        if (version >= 12 || (kind != LeasingKind::PropertyTax && kind != LeasingKind::VatToPay))
            rows.push_back({below});
    }
    return rows;
}

void writeRow(TagWriter &out, const StoredRow &stored, int version)
{
    const Owned<TVyrItem> ofClass = ownedCast<TVyrItem>(ClassRegistry::create(QString::fromLatin1(stored.className)));
    const bool keepsClass = stored.className == stored.values->className();
    const TVyrItem &row = keepsClass ? *stored.values : *ofClass;
    writeCommonFields(out, stored, row, version);
    FieldHistory fields(keepsClass ? ownFields(row) : Fields(), version);
    if (!row.HasEcoFlag(EcoFlag::Total))
        followRevenueRow(fields, row);
    followCostRow(fields, row, version);
    followAgreement(fields, row);
    if (is<TRateItem>(row))
        fields.former(1, 5, spareNumbers);
    if (is<TCustomFundsItem>(row))
        fields.since(14).since(27);
    if (is<TBasePartnerItem>(row))
        fields.kept(2).since(14).since(27);
    append(out, fields.bytes());
    if (is<TCustomLeasingItem>(row))
        writeRows(out, ownedBy(row, version), version);
}

void writeRows(TagWriter &out, const std::vector<StoredRow> &rows, int version, const TFamily *family)
{
    out.WriteInteger(int(rows.size()));
    if (rows.empty())
        return;
    out.WriteListBegin();
    for (const StoredRow &row : rows) {
        if (!family || !is<TByGlbFamily>(*family))
            out.WriteString(row.className);
        else if (version >= 3 || family->GetFamilyNo() == Family::Profit)
            out.WriteInteger(row.id.group), out.WriteInteger(row.id.ident);
        writeRow(out, row, version);
    }
    out.WriteListEnd();
}

// The records of the counterparties stand last in the head of their family. They had no link and a shorter INN.
QByteArray withOldPartnerRecords(QByteArray head, int version)
{
    constexpr int RecordSize = 316, LinkAt = 308, LinkSize = 4, InnEnd = 271, InnGrowth = 2;
    for (qsizetype start = head.size() - RecordSize; start > 0; start -= RecordSize) {
        head.remove(start + LinkAt, version < 20 ? LinkSize : 0);
        head.remove(start + InnEnd, version < 15 ? InnGrowth : 0);
    }
    return head;
}

void writeFamily(TagWriter &out, const StoredFamily &family, int version)
{
    const QByteArray head = bytesOf([&](TagWriter &today) { family.today->SaveHeadToStream(today); });
    out.WriteString(family.className);
    if (!family.otherLayout.isEmpty())
        return append(out, family.otherLayout);
    append(out, family.today->GetFamilyNo() == Family::Partners ? withOldPartnerRecords(head, version) : head);
    if (!bytesOf([&](TagWriter &today) { family.today->SaveTailToStream(today); }).isEmpty())
        writeRows(out, family.rows, version, family.today);
}

// The families of a variant, taken back to where an older version kept their rows.
class OldContents {
public:
    OldContents(const TProject &entered, const OldEnterprise &kind) : m_version(kind.version)
    {
        for (const TFamily *family : entered.families()) {
            StoredFamily &stored = m_families.emplace_back(StoredFamily{family, family->className(), {}});
            for (const TVyrItem *row : family->rows()) {
                if (row->IsStored())
                    stored.rows.push_back({row});
            }
        }
        ageCosts(kind);
        kind.isFact ? ageFacts(kind) : agePlan(kind);
    }

    QByteArray bytes() const
    {
        TagWriter out;
        out.WriteInteger(int(m_families.size()));
        out.WriteListBegin();
        for (const StoredFamily &family : m_families)
            writeFamily(out, family, m_version);
        out.WriteListEnd();
        return out.bytes();
    }

private:
    StoredFamily *find(int number)
    {
        const auto found = std::ranges::find(
            m_families, number, [](const StoredFamily &family) { return family.today->GetFamilyNo(); });
        return found == m_families.end() ? nullptr : &*found;
    }
    void cameWith(int version, int number)
    {
        std::erase_if(m_families,
            [&](const StoredFamily &family) { return m_version < version && family.today->GetFamilyNo() == number; });
    }
    void stoodIn(int number, int former, int until)
    {
        if (m_version < until)
            std::ranges::copy(find(number)->rows, std::back_inserter(find(former)->rows));
        cameWith(until, number);
    }
    static void renumber(StoredFamily &family, ItemId id, ItemId former)
    {
        for (StoredRow &row : family.rows) {
            row.id = row.id == id ? former : row.id;
            row.parent = row.parent == id ? former : row.parent;
        }
    }
    static void drop(StoredFamily &family, ItemId id)
    {
        std::erase_if(family.rows, [id](const StoredRow &row) { return row.id == id; });
    }

    void ageCosts(const OldEnterprise &kind)
    {
        const bool trades = kind.activity == Wishes::Trade;
        StoredFamily *costs = find(kind.isFact ? Family::FactCosts : trades ? Family::TradeCosts : Family::Costs);
        if (costs && m_version < 14)
            renumber(*costs, CostRow::TransportTax, OldTaxRow::InCosts);
        if (costs && m_version < 11) {
            drop(*costs, CostRow::VatInCosts);
            drop(*costs, CostRow::MineralTax);
        }
        if (trades && m_version < 13) {
            drop(*costs, CostRow::Total);
            renumber(*costs, CostRow::Total, {});
            renumber(*costs, CostRow::TradeCosts, CostRow::Total);
        }
    }

    // The report had one edition, and held the taxes paid to each budget.
    void ageCashFlows()
    {
        constexpr int Receipts = int(OldEnterprise::Receipts), Taxes = int(OldEnterprise::TaxesPaid);
        const std::vector<OldFlowRow> earliest = {{{16, 1}, Receipts}, {{32, 23}, Taxes}};
        const std::vector<OldFlowRow> later = {{{16, 200}, Receipts}, {{16, 1800}, Taxes}, {{16, 1801}, Taxes, 1800}};
        if (StoredFamily *report = find(Family::CashFlow)) {
            report->otherLayout = m_version >= 31 ? bytesOf([report](TagWriter &out) {
                report->today->SaveHeadToStream(out), report->today->SaveTailToStream(out);
            })
                                                  : oldFlowFamily(m_version, 4, m_version < 16 ? earliest : later);
        }
        cameWith(31, Family::Budget);
    }

    void ageFacts(const OldEnterprise &kind)
    {
        ageCashFlows();
        cameWith(7, Family::FactProfitUse);
        cameWith(6, Family::Rates);
        if (kind.activity != Wishes::Production)
            return;
        stoodIn(Family::FactRevenue, Family::FactCosts, 12);
        stoodIn(Family::FactProfit, Family::FactCosts, 12);
        if (m_version >= 9)
            return;
        StoredFamily &costs = *find(Family::FactCosts);
        drop(costs, CostRow::Materials);
        renumber(costs, CostRow::Materials, CostRow::Direct);
        for (StoredRow &row : costs.rows)
            row.className = "TEcoItem";
    }

    // Production and trade had no counterparties: the planned payments held the shares that all of them pay.
    void keepSharesOfPayments(const OldEnterprise &kind)
    {
        for (int group : {RowGroup::Customers, RowGroup::Suppliers, RowGroup::AssetSuppliers}) {
            const auto others = std::ranges::find_if(find(Family::Partners)->rows, [group](const StoredRow &row) {
                const auto *terms = dynamic_cast<const TPartnerItem *>(row.values);
                return terms && terms->GetGroupNo() == group && terms->partnerId() == TPartnerRecord::OthersID;
            });
            const TVyrItem *terms = others->values;
            for (const TPrognosDef &line : termsLines(group, kind.activity)) {
                const auto planned = std::ranges::find(find(Family::PlannedPayments)->rows,
                    ItemId::of(StatementGroup::PlannedPayments, line.ident), &StoredRow::id);
                if (line.term && std::ranges::count(Term::Shares, *line.term) > 0)
                    planned->formerValue = [terms, code = TermsCode::share(*line.term)](
                                               int period) { return terms->GetData(period, code); };
            }
        }
    }

    void agePlan(const OldEnterprise &kind)
    {
        if (m_version < 9 && (kind.activity == Wishes::Production || kind.activity == Wishes::Trade))
            keepSharesOfPayments(kind);
        find(Family::Balance)->className = TFinBalanceInputFamily::ClassName;
        for (StoredFamily &family : m_families) {
            std::erase_if(family.rows, [this](const StoredRow &row) {
                const bool isMainPartner = row.className == std::string_view("TMainPartnerItem");
                return (m_version < 9 && is<TCustomerItem>(*row.values)) || (m_version < 20 && isMainPartner);
            });
        }
        if (m_version < 6) // the two interest rates alone
            std::erase_if(
                find(Family::Rates)->rows, [](const StoredRow &row) { return row.id > RateRow::CurrencyLoans.id(); });
        stoodIn(Family::Rates, Family::Taxes, 6);
        cameWith(9, Family::Partners);
        cameWith(14, Family::Payments);
        for (StoredRow &row : find(Family::Profit)->rows) {
            const std::array<ItemId, 3> bases = {ProfitRow::Taxable, FarmTaxRow::IncomeLessExpenses, FarmTaxRow::Base};
            if (m_version < 25 && std::ranges::count(bases, row.id) > 0)
                row.className = "TOneDataItem";
        }
        if (m_version < 11) {
            std::vector<StoredRow> &profit = find(Family::Profit)->rows;
            profit.insert(profit.begin(), {profit.front().values, {RowGroup::Profit, 4}, {}, "TOneDataEcoItem"});
        }
        if (m_version < 25)
            renumber(
                *find(Family::FixedAssets), AssetRow::Land, ItemId::of(RowGroup::Investments, AssetRow::Land.ident));
        for (StoredRow &row : find(kind.activity == Wishes::Trade ? Family::TradeCosts : Family::Costs)->rows) {
            if (m_version < 31 && kind.activity == Wishes::Services && row.id == CostRow::Materials.id())
                row.className = "TOneDataCostItem";
        }
    }

    const int m_version;
    std::vector<StoredFamily> m_families;
};

TVyrItem &addSoldRow(Books &books)
{
    if (books.project->isFact)
        return *books.revenue().branches().front();
    switch (books.project->entType) {
    case Activity::Trade: return books.add(books.revenue(), "TGoodsItem", {EcoFlag::CommonUnit});
    case Activity::Services: return books.add(books.revenue(), "TPlanServiceItem", {EcoFlag::CommonUnit});
    case Activity::Other: return books.add(books.revenue(), "TPlanSimpleGainItem", {EcoFlag::SumOnly});
    default: return books.add(books.revenue(), "TPlanProductItem", {EcoFlag::CommonUnit});
    }
}

void addMaterial(Books &books, TVyrItem &product)
{
    const auto always = [](double value) { return Books::Values(4, value); };
    constexpr double Used = OldEnterprise::Output * OldEnterprise::Norm;
    const bool isFact = books.project->isFact;
    books.project->SetInTotal(int(Entry::Unit)); // the groups of the oldest files follow the variant
    books.setEntry(CostRow::RawMaterials, Entry::Unit);
    TVyrItem &material =
        books.add(books.row(CostRow::RawMaterials), isFact ? "TFactMaterialExpensesItem" : "TMatResourcesItem",
            {EcoFlag::Leaf, EcoFlag::Material, EcoFlag::CommonUnit});
    books.enterNorms(material, product, always(OldEnterprise::Norm));
    books.project->command([&] { material.CreateParam({.vatRate = OldEnterprise::vatRate()}); });
    books.enter(material, isFact ? int(Material::BoughtQuantity) : int(OnlyPartnerCode::BoughtQuantity), always(Used));
    books.enter(material, isFact ? int(Material::BoughtSum) : int(OnlyPartnerCode::BoughtSum),
        always(Used * OldEnterprise::MaterialPrice));
    if (isFact)
        books.enter(material, EcoCode::Price, always(OldEnterprise::MaterialPrice));
}

void addAgreements(Books &books)
{
    TProject &plan = *books.project;
    const AgreementTerm term{plan.periods().GetDate(1), plan.periods().GetDate(4)};
    plan.command([&] {
        TLoanItem &loan = familyOf<TLoansFamily>(plan, Family::Loans)
                              .addLoan({.kind = LoanKind::BudgetLoan,
                                  .term = term,
                                  .interestStart = term.start,
                                  .annualRate = Fixed::whole(12),
                                  .budget = LendingBudget::Regional,
                                  .forInvestments = false});
        loan.SetData(1, TLoanItem::Obtained, *Fixed::fromReal(OldEnterprise::Loan));
        loan.SetData(4, TLoanItem::Repaid, *Fixed::fromReal(OldEnterprise::Loan));
    });
    TLeasingItem *lease = nullptr;
    plan.command([&] {
        lease = &familyOf<TLeasingFamily>(plan, Family::Leasing)
                     .addAgreement({.term = term, .charges = {.cost = Fixed::whole(120), .propertyTax = false}});
    });
    books.enter(lease->GetAgreementRow(LeasingKind::CommissionRate), 0, Books::Values(4, 5));
    books.enter(lease->GetAgreementRow(LeasingKind::ToPay), 0, Books::Values(4, OldEnterprise::LeasePayment));
    plan.command([&] { lease->copyVat(); });
}

} // namespace

bool OldEnterprise::hasMaterial() const
{
    return activity == Wishes::Production || (activity == Wishes::Agriculture && (!isFact || version >= 31));
}

std::unique_ptr<Books> OldEnterprise::books() const
{
    const bool keptSumsAlone = isFact && activity == Wishes::Agriculture && version < 31; // as other activity does
    auto books = std::make_unique<Books>(
        keptSumsAlone ? int(Wishes::OtherActivity) : activity, PeriodKind::Quarter, QDate(2004, 1, 1), 4, isFact);
    const auto fill = [&](TVyrItem &row, int code, double value, PeriodRange periods = {1, 4}) {
        books->project->command([&] {
            for (int period : periods)
                row.SetData(period, code, *Fixed::fromReal(value));
        });
    };
    if (activity == Wishes::SimplifiedTaxation) {
        for (TVyrItem *row : books->project->family(Family::Property)->rows())
            fill(*row, 0, row->CanStoreValue(1, 0) ? Cash : 0);
        return books;
    }
    const int firstBalance = isFact ? 1 : 0;
    fill(line(*books->project, StatementGroup::Balance, 260, firstBalance), 0, Cash, {firstBalance, isFact ? 4 : 0});
    TVyrItem &sold = addSoldRow(*books);
    if (!isFact)
        books->project->command([&] { sold.CreateParam({.vatRate = vatRate()}); });
    if (books->project->makesProducts())
        fill(sold, ProductCode::Produced, Output);
    fill(sold, EcoCode::Quantity, Output);
    fill(sold, isFact ? int(EcoCode::Sum) : int(OnlyPartnerCode::SoldSum), Revenue);
    fill(books->row(CostRow::OtherOverheads), EcoCode::Sum, Overheads);
    if (hasMaterial())
        addMaterial(*books, sold);
    if (isFact) {
        fill(*familyOf<TFactInputFlowFamily>(*books->project, Family::CashFlow).dataRow(FlowLine::FromCustomers),
            FlowCode::Reported, Receipts);
        fill(books->row(PaidTaxes), BudgetCode::Federal, TaxesPaid);
    } else {
        fill(books->row(RateRow::Refinancing), 0, RefinancingRate);
        fill(books->row(CostRow::TransportTax), TaxCode::Sum, TransportTax);
        addAgreements(*books);
    }
    return books;
}

QByteArray OldEnterprise::file(const TProject &entered) const
{
    const OldHead head{.version = version,
        .isFact = isFact,
        .planKind = isFact || version < 26 ? 0 : Wishes::Plan,
        .currency = version < 24 ? OldRouble : int(Currency::Rouble),
        .entType = activity,
        .options = textOf(entered.options),
        .costSharing = entered.GetCostSharing(),
        .entryOfWages = entered.inTotal};
    return head.bytes() + OldContents(entered, *this).bytes();
}

std::vector<OldEnterprise> oldEnterprises(int version)
{
    std::vector<OldEnterprise> all = {{Wishes::SimplifiedTaxation, true, version}};
    for (int activity :
        {Wishes::Production, Wishes::Trade, Wishes::Services, Wishes::Agriculture, Wishes::OtherActivity}) {
        for (bool isFact : {true, false})
            all.push_back({activity, isFact, version});
    }
    return all;
}

std::string nameOf(const OldEnterprise &enterprise)
{
    return (enterprise.isFact ? "facts of activity " : "plan of activity ") + std::to_string(enterprise.activity)
        + ", version " + std::to_string(enterprise.version);
}
