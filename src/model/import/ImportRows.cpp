#include "EcoImport.h"

#include "model/names/CostRows.h"
#include "model/names/Groups.h"

namespace {

// A section that lists rows, with its complaints about a line.
struct RowSection {
    QStringView name, tooShort, noCode, noName;
    QStringView badType = {}; // empty: its lines have no third field
    bool isTree = false; // "10.11" is row 11 under row 10
};

constexpr RowSection productSection = {.name = u"Продукция",
    .tooShort = u"Описание статьи продукции содержит недостаточно информации",
    .noCode = u"Не задан код продукции",
    .noName = u"Не задано название продукции",
    .isTree = true};
constexpr RowSection goodsSection = {.name = u"Товары",
    .tooShort = u"Описание статьи товара содержит недостаточно информации",
    .noCode = u"Не задан код товара",
    .noName = u"Не задано название товара",
    .isTree = true};
constexpr RowSection staffSection = {.name = u"Персонал",
    .tooShort = u"Описание статьи \"персонал\" содержит недостаточно информации",
    .noCode = u"Не задан код статьи группы работников",
    .noName = u"Не задано название группы работников",
    .badType = u"Задана недопустимая категория группы работников",
    .isTree = true};
constexpr RowSection materialSection = {.name = u"Материальные ресурсы",
    .tooShort = u"Описание статьи материальных ресурсов содержит недостаточно информации",
    .noCode = u"Не задан код статьи материальных ресурсов",
    .noName = u"Не задано название статьи материальных ресурсов",
    .badType = u"Недопустимый тип статьи материальных ресурсов",
    .isTree = true};
constexpr RowSection directCostSection = {.name = u"Затраты прямые",
    .tooShort = u"Описание статьи переменных затрат содержит недостаточно информации",
    .noCode = u"Не задан код статьи переменных затрат",
    .noName = u"Не задано название статьи переменных затрат",
    .badType = u"Недопустимый тип статьи переменных затрат"};
constexpr RowSection overheadSection = {.name = u"Затраты косвенные",
    .tooShort = u"Описание статьи постоянных затрат содержит недостаточно информации",
    .noCode = u"Не задан код статьи постоянных затрат",
    .noName = u"Не задано название статьи постоянных затрат",
    .badType = u"Неизвестный тип статьи постоянных затрат"};
constexpr RowSection tradeCostSection = {.name = overheadSection.name,
    .tooShort = u"Описание статьи издержек обращения содержит недостаточно информации",
    .noCode = u"Не задан код статьи издержек обращения",
    .noName = u"Не задано название статьи издержек обращения",
    .badType = u"Неизвестный тип статьи издержек обращения"};

// The type of a cost is the ident of a standard row. These are of rows that variants no longer have.
namespace FormerCostType {
enum : int { Overheads1 = 19, Overheads2 = 20, Overheads3 = 21, Taxes = 22, Overheads4 = 24 };
}

struct ListedRow {
    const FedLine &line;
    QString parentCode, code;
    int type;
};

struct RowPattern {
    const char *className;
    EcoSet flags;
};

constexpr EcoSet importedStaffFlags = {
    EcoFlag::Leaf, EcoFlag::Staff, EcoFlag::OutsideVatBase, EcoFlag::AtEndOfInterval, EcoFlag::CommonUnit};
constexpr RowPattern importedMaterial = {
    "TFactMaterialExpensesItem", {EcoFlag::Leaf, EcoFlag::Material, EcoFlag::CommonUnit}};
constexpr RowPattern importedOverheadStaff = {"TEcoItem", importedStaffFlags};

RowPattern importedProduct(const TProject &project)
{
    switch (project.entType) {
    case Activity::Trade: return {"TFactGoodsItem", {EcoFlag::CommonUnit}};
    case Activity::Services: return {"TFactServiceItem", {EcoFlag::CommonUnit}};
    case Activity::Other: return {"TFactSimpleGainItem", {EcoFlag::CommonUnit}};
    default: return {"TFactProductItem", {EcoFlag::CommonUnit}};
    }
}

RowPattern importedDirectStaff(const TProject &project)
{
    return {project.knowsNorms() ? "TFactVarExpenseItem" : "TEcoItem", importedStaffFlags};
}

RowPattern importedDirectCost(const TProject &project)
{
    return {project.knowsNorms() ? "TFactVarExpenseItem" : "TFactOneDataCostItem", {EcoFlag::Leaf, EcoFlag::SumOnly}};
}

RowPattern importedOverhead(const TProject &project, int type)
{
    using namespace EcoFlag;
    const char *className = project.makesProducts() ? "TEcoItem" : "TFactOneDataCostItem";
    switch (type) {
    case CostRow::OverheadWages.ident: return importedOverheadStaff;
    case CostRow::Commercial.ident: return {className, {SumOnly}};
    case CostRow::Taxes.ident: return {className, {SumOnly, Tax, OutsideVatBase, OutsideIndices}};
    default: return {className, {SumOnly, OutsideVatBase}};
    }
}

bool isMaterialType(int type) { return type >= CostRow::RawMaterials.ident && type <= CostRow::Energy.ident; }
bool isManagementType(int type)
{
    return type == CostRow::AuxiliaryWages.ident || type == CostRow::ManagementWages.ident;
}

// Only those who make products keep auxiliary workers and management apart.
int overheadType(const TProject &project, int type)
{
    using namespace FormerCostType;
    if (type == Overheads1 || type == Overheads2 || type == Overheads3 || type == Overheads4)
        return CostRow::Overheads.ident;
    if (type == Taxes)
        return CostRow::Taxes.ident;
    return isManagementType(type) && !project.makesProducts() ? CostRow::OverheadWages.ident : type;
}

std::optional<ListedRow> listedRow(const FedLine &line, const RowSection &section)
{
    const auto refuse = [&line](QStringView complaint) {
        line.log(complaint);
        return std::nullopt;
    };
    const bool isTyped = !section.badType.isEmpty();
    if (isTyped ? line.FieldCount() != 3 : line.FieldCount() < 2)
        return refuse(section.tooShort);
    const QString path = line.text(0);
    const qsizetype dot = section.isTree ? path.indexOf(u'.') : -1;
    const QString code = path.mid(dot + 1);
    if (code.isEmpty() && (isTyped || line.given(1)))
        return refuse(section.noCode);
    if (!line.given(1))
        return refuse(section.noName);
    const std::optional<int> type = isTyped ? line.integer(2) : 0;
    if (!type)
        return refuse(section.badType);
    return ListedRow{line, dot < 0 ? QString() : path.left(dot), code, *type};
}

// Reads one section that lists rows, and makes them in one family.
class RowListReader {
public:
    RowListReader(EcoImport &into, const RowSection &section, TFamily &family) :
        m_into(into), m_section(section), m_family(family)
    {
    }

    bool isListed() const { return !m_into.file.blocks.front().ReadSection(m_section.name).empty(); }

    // Up to the first block without the list. Later blocks add only the codes that are new among those rows.
    template<class Read> void forNewRows(Among known, Read read)
    {
        for (const FedBlock &block : m_into.file.blocks) {
            if (block.ReadSection(m_section.name).empty())
                return;
            m_into.file.forLines(block, m_section.name, [&](const FedLine &line) {
                const std::optional<ListedRow> listed = listedRow(line, m_section);
                if (listed && (block.period == 1 || !m_into.codes.find(known, listed->code)))
                    read(*listed);
            });
        }
    }

    // The template has some, so that a new variant has a line to type into.
    void removeSamples(int group)
    {
        for (TVyrItem *row : m_family.rows()) {
            if (row->GetGroupNo() == group && !row->IsStandard() && row->GetCode().isEmpty())
                m_family.Remove(*row);
        }
    }

    TVyrItem *standardRow(int group, int ident) const
    {
        return ident >= 0 && ident < FirstUserRowIdent ? m_family.FindItem(ItemId::of(group, ident)) : nullptr;
    }

    // The row that the line names as its parent; nothing if there is none, or if it stands too deep.
    TVyrItem *parentOf(const ListedRow &listed, Among rows) const
    {
        constexpr int DeepestParent = 29; // a family links no deeper than 32 levels
        TVyrItem *const parent = m_into.codes.find(rows, listed.parentCode);
        int level = 0;
        for (const TVyrItem *row = parent; row && (row = m_family.FindItem(row->parentId()));)
            ++level;
        return level <= DeepestParent ? parent : nullptr;
    }

    void add(const ListedRow &listed, int group, TVyrItem &parent, RowPattern pattern)
    {
        constexpr int LongestName = 80, BehindStandardRows = 500;
        const QString name = listed.line.text(1).left(LongestName);
        TVyrItem &row = *m_family.ensureRow({.className = pattern.className,
            .id = nextId(group),
            .parent = parent.id(),
            .flags = pattern.flags,
            .order = BehindStandardRows + m_family.Count(),
            .name = reinterpret_cast<const char16_t *>(name.utf16())});
        row.SetParent(&parent);
        m_into.reserveValues(qint64(row.rowClass().columnCount()) * (row.lastPeriod() + 1));
        giveCode(row, listed);
    }

    // A standard row answers to the last code that it was given.
    void takeOver(TVyrItem &row, const ListedRow &listed)
    {
        row.SetDeleted(false);
        m_into.codes.remove(row);
        giveCode(row, listed);
    }

    static QString storedCode(const ListedRow &listed)
    {
        constexpr int LongestCode = 11;
        return listed.code.left(LongestCode);
    }

private:
    // One counter serves all groups of a list.
    ItemId nextId(int group)
    {
        if (m_nextIdent == 0)
            m_nextIdent = m_family.NextIdentNo(group).ident;
        if (m_nextIdent >= INT16_MAX)
            refuseAsTooLarge();
        return ItemId::of(group, m_nextIdent++);
    }

    void giveCode(TVyrItem &row, const ListedRow &listed)
    {
        row.SetCode(storedCode(listed));
        m_into.codes.add(listed.code, row);
        if (!listed.parentCode.isEmpty())
            m_into.codes.add(listed.line.text(0), row);
    }

    EcoImport &m_into;
    const RowSection m_section;
    TFamily &m_family;
    int m_nextIdent = 0;
};

TFamily &importedCosts(const EcoImport &into) { return *into.project.family(Family::FactCosts); }

// The two names serve for both products and goods.
RowSection soldRowsSection(const EcoImport &into)
{
    const bool trades = into.project.entType == Activity::Trade;
    RowSection section = trades ? goodsSection : productSection;
    if (!into.file.blocks.front().has(section.name))
        section.name = trades ? productSection.name : goodsSection.name;
    return section;
}

void addListedStaff(const TProject &project, RowListReader &list, const ListedRow &listed)
{
    const bool isDirect = listed.type == CostRow::DirectWages.ident;
    const int group = isDirect ? RowGroup::DirectCosts : RowGroup::Overheads;
    const int type = overheadType(project, listed.type);
    TVyrItem *parent = listed.parentCode.isEmpty()
        ? list.standardRow(group, type)
        : list.parentOf(listed, isDirect ? Among::DirectStaff : Among::OverheadStaff);
    if (!parent)
        listed.line.logUnknown(listed.code);
    else if (listed.parentCode.isEmpty() && isManagementType(type))
        list.takeOver(*parent, listed);
    else
        list.add(listed, group, *parent, isDirect ? importedDirectStaff(project) : importedOverheadStaff);
}

void addListedDirectCost(const TProject &project, RowListReader &list, const ListedRow &listed)
{
    const auto addUnder = [&](int ident, RowPattern pattern) {
        list.add(listed, RowGroup::DirectCosts, *list.standardRow(RowGroup::DirectCosts, ident), pattern);
    };
    const int type = listed.type;
    if (project.makesProducts() && isMaterialType(type))
        addUnder(type, importedMaterial);
    else if (!project.makesProducts() && (isMaterialType(type) || type == CostRow::Materials.ident))
        addUnder(CostRow::Materials.ident, importedDirectCost(project));
    else if (type == CostRow::DirectWages.ident)
        addUnder(type, importedDirectStaff(project));
    else if (type == CostRow::Direct.ident || type == CostRow::OtherVariable.ident)
        addUnder(CostRow::OtherVariable.ident, importedDirectCost(project));
    else if (type == CostRow::DirectContributions.ident)
        list.takeOver(requireRow(project, CostRow::DirectContributions), listed);
    else
        listed.line.log(directCostSection.badType);
}

bool makesOverheadRow(int type)
{
    return type == CostRow::Overheads.ident || type == CostRow::OtherCosts.ident || type == CostRow::Commercial.ident
        || type == CostRow::OverheadWages.ident || type == CostRow::Taxes.ident;
}

} // namespace

// A product whose parent is missing goes to the top level, so that its amounts are not lost.
void ImportProducts(EcoImport &into)
{
    const bool trades = into.project.entType == Activity::Trade;
    TVyrItem &total = requireRow(into.project, trades ? GoodsRow::Total : FactRevenueRow::Total);
    RowListReader list(into, soldRowsSection(into), *total.GetFamily());
    if (list.isListed())
        list.removeSamples(RowGroup::Revenue);
    list.forNewRows(Among::Sold, [&](const ListedRow &listed) {
        TVyrItem *parent = listed.parentCode.isEmpty() ? &total : list.parentOf(listed, Among::Sold);
        if (!parent)
            listed.line.logUnknown(listed.parentCode);
        list.add(listed, RowGroup::Revenue, parent ? *parent : total, importedProduct(into.project));
    });
}

void ImportPersonnel(EcoImport &into)
{
    RowListReader list(into, staffSection, importedCosts(into));
    if (into.file.version < FedVersion::Activities || !list.isListed())
        return;
    list.removeSamples(RowGroup::DirectCosts);
    list.removeSamples(RowGroup::Overheads);
    for (RowKey key : {CostRow::AuxiliaryWages, CostRow::ManagementWages}) {
        if (TVyrItem *row = into.project.findRow(key)) // hidden until a line takes it over
            row->SetDeleted(true);
    }
    list.forNewRows(Among::Costs, [&](const ListedRow &listed) {
        const int type = listed.type;
        if (type == CostRow::DirectWages.ident || type == CostRow::OverheadWages.ident || isManagementType(type))
            addListedStaff(into.project, list, listed);
        else
            listed.line.log(staffSection.badType);
    });
}

void ImportMaterialResources(EcoImport &into)
{
    if (into.file.version < FedVersion::Materials)
        return;
    RowListReader list(into, materialSection, importedCosts(into));
    list.forNewRows(Among::Costs, [&](const ListedRow &listed) {
        if (!isMaterialType(listed.type))
            return listed.line.log(materialSection.badType);
        TVyrItem *parent = listed.parentCode.isEmpty() ? list.standardRow(RowGroup::DirectCosts, listed.type)
                                                       : list.parentOf(listed, Among::Materials);
        if (!parent)
            return listed.line.logUnknown(listed.code);
        list.add(listed, RowGroup::DirectCosts, *parent, importedMaterial);
    });
}

void ImportDirectCosts(EcoImport &into)
{
    RowListReader list(into, directCostSection, importedCosts(into));
    if (list.isListed())
        list.removeSamples(RowGroup::DirectCosts);
    list.forNewRows(Among::Costs, [&](const ListedRow &listed) { addListedDirectCost(into.project, list, listed); });
}

// Some types are groups, to which a line adds a row; each of the others is one standard row.
void ImportIndirectCosts(EcoImport &into)
{
    const bool trades = into.project.entType == Activity::Trade;
    const RowSection &section = trades ? tradeCostSection : overheadSection;
    const QStringView repeated = trades
        ? QStringView(u"Недопустимо наличие нескольких статей издержек обращения одного типа")
        : QStringView(u"Недопустимо наличие нескольких статей постоянных затрат одного типа");
    TVyrItem &overheads = requireRow(into.project, CostRow::Overheads);
    RowListReader list(into, section, importedCosts(into));
    list.forNewRows(Among::Costs, [&](const ListedRow &listed) {
        const int type = overheadType(into.project, listed.type);
        const bool isDirect = type == CostRow::DirectContributions.ident;
        TVyrItem *row = list.standardRow(isDirect ? RowGroup::DirectCosts : RowGroup::Overheads, type);
        if (makesOverheadRow(type))
            list.add(listed, RowGroup::Overheads, row ? *row : overheads, importedOverhead(into.project, type));
        else if (!row)
            listed.line.log(section.badType);
        else if (row->GetCode().isEmpty())
            list.takeOver(*row, listed);
        else if (row->GetCode() != RowListReader::storedCode(listed))
            listed.line.log(repeated);
    });
}
