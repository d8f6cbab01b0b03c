#include "MaterialDialogs.h"

#include "base/Shell.h"
#include "model/economy/resources/MatExpensesItems.h"
#include "model/names/CostRows.h"
#include "ui/economy/DialogSections.h"
#include "ui/economy/OptionSection.h"

#include <QButtonGroup>
#include <QCheckBox>

using namespace Qt::StringLiterals;

namespace {

constexpr int MaterialHelp = 10080, NewPlanMaterialHelp = 91652, OwnMaterialHelp = 100852;

// How the costs of a material are entered, and whether in quantities too. Own materials always go by norms, in
// quantities.
class MaterialEntrySection final : public EntrySection {
public:
    using EntrySection::EntrySection;

    void addTo(Fields &fields) override;
    void load(const ItemParams &params) override;
    void update() override;
    bool isChanged() const override { return EntrySection::isChanged() || m_inMoney != m_inMoneyAtFirst; }
    QString question() const override;
    bool asksAnyway() const override
    {
        return EntrySection::asksAnyway() || (m_inMoneyAtFirst && !m_inMoney && hasValues());
    }
    void takeBack() override;
    void save(ItemParams &params) const override;
    void apply(TVyrItem &row) const override;

private:
    int m_inMoney = false, m_inMoneyAtFirst = false;
    QButtonGroup *m_measures = nullptr;
};

void MaterialEntrySection::addTo(Fields &fields)
{
    EntrySection::addTo(fields);
    if (!edit().isNew() && isOwnMaterial(*edit().row))
        return ways()->button(int(Entry::Whole))->hide();
    fields.heading(u"Учет затрат"_s);
    m_measures = fields.radios(m_inMoney, {{false, u"Н&атуральных и стоимостных"_s}, {true, u"Только с&тоимостных"_s}});
}

void MaterialEntrySection::load(const ItemParams &params)
{
    EntrySection::load(params);
    m_inMoney = m_inMoneyAtFirst = (params.options.value_or(0) & MaterialOption::InMoney) != 0;
}

void MaterialEntrySection::update()
{
    EntrySection::update();
    if (!m_measures)
        return;
    if (followsParent()) {
        m_inMoney = isKeptInMoney(*edit().parent);
        m_measures->button(m_inMoney)->setChecked(true);
    }
    enableAll(*m_measures, !followsParent());
}

QString MaterialEntrySection::question() const
{
    const bool losesSums = entry() == entryAtFirst() && m_inMoneyAtFirst && !m_inMoney;
    return losesSums ? u"Изменение единиц занесения затрат может привести к потере ранее введенных данных. Изменить?"_s
                     : EntrySection::question();
}

void MaterialEntrySection::takeBack()
{
    m_inMoney = m_inMoneyAtFirst;
    EntrySection::takeBack();
}

void MaterialEntrySection::save(ItemParams &params) const
{
    EntrySection::save(params);
    if (!edit().isNew() || edit().restored || !m_inMoney)
        return;
    params.options = params.options.value_or(0) | MaterialOption::InMoney;
    if (edit().variant().GetIsFact()) // it has no quantities to list
        setFlag(params, EcoFlag::CommonUnit, false);
}

void MaterialEntrySection::apply(TVyrItem &row) const
{
    EntrySection::apply(row);
    if (auto *material = dynamic_cast<TExpensesItem *>(&row); material && m_measures)
        material->SetNormsInMoney(m_inMoney);
}

// What becomes of the excise on a material. Energy has none, and a group leaves it to its rows.
class ExciseSection final : public DialogSection {
public:
    void addTo(Fields &fields) override;
    void load(const ItemParams &params) override;
    void save(ItemParams &params) const override;
    void apply(TVyrItem &row) const override;

private:
    static constexpr int Mixed = -1;
    static int choiceOf(std::uint32_t options);

    int m_choice = 0, m_atFirst = 0; // bits of MaterialOption
    QButtonGroup *m_choices = nullptr;
};

int ExciseSection::choiceOf(std::uint32_t options)
{
    return int(
        options & MaterialOption::ExciseInCost ? MaterialOption::ExciseInCost : options & MaterialOption::ExciseOffset);
}

void ExciseSection::addTo(Fields &fields)
{
    fields.heading(u"Акцизы"_s);
    QList<Fields::Option> options = {{0, u"Акцизами не о&благается"_s}};
    if (!edit().variant().GetOptionE())
        options.append({MaterialOption::ExciseOffset, u"Акцизы к &зачету"_s});
    options.append({MaterialOption::ExciseInCost, u"Акцизы на &себестоимость"_s});
    m_choices = fields.radios(m_choice, options);
}

void ExciseSection::load(const ItemParams &params)
{
    m_choice = choiceOf(params.options.value_or(0));
    const bool isGroup = !edit().isNew() && !edit().row->branches().empty();
    const auto differs = [this](const TVyrItem *below) { return choiceOf(optionsOf(*below)) != m_choice; };
    if (isGroup && std::ranges::any_of(edit().row->branches(), differs))
        m_choice = Mixed;
    m_atFirst = m_choice;
    const TVyrItem *energy = edit().variant().findRow(CostRow::Energy);
    const bool isEnergy = energy && edit().parent->isWithin(*energy);
    enableAll(*m_choices, !isGroup && !isEnergy && !edit().restored);
}

void ExciseSection::save(ItemParams &params) const
{
    if (edit().isNew() && !edit().restored)
        params.options = params.options.value_or(0) | std::uint32_t(m_choice);
}

void ExciseSection::apply(TVyrItem &row) const
{
    if (auto *material = dynamic_cast<TCustomEcoItem *>(&row); material && m_choice != m_atFirst)
        material->SetOptions((material->GetOptions() & ~MaterialOption::Excise) | std::uint32_t(m_choice));
}

// Whether the quantities of a group's rows are added up.
class QuantitySumSection final : public DialogSection {
public:
    void addTo(Fields &fields) override
    {
        m_sums = m_atFirst = edit().row->HasEcoFlag(EcoFlag::CommonUnit);
        fields.gap();
        fields.check(u"&Сложение по количественному показателю"_s, m_sums)->setEnabled(edit().row->HasCommonUnit());
    }
    bool isChanged() const override { return m_sums != m_atFirst; }
    void save(ItemParams &params) const override { setFlag(params, EcoFlag::CommonUnit, m_sums); }

private:
    bool m_sums = false, m_atFirst = false;
};

// An own material has the unit of its product.
class ProductUnitSection final : public DialogSection {
public:
    void addTo(Fields &fields) override
    {
        const QString unit = edit().row->GetUnitName();
        fields.shown(u"Единица измерения:"_s, unit.isEmpty() ? u"--- не определена ---"_s : unit);
    }
};

} // namespace

bool isOwnMaterial(const TVyrItem &row)
{
    return row.HasEcoFlag(EcoFlag::OwnProduced) || row.id() == CostRow::OwnMaterials.id();
}

bool isKeptInMoney(const TVyrItem &row) { return (optionsOf(row) & MaterialOption::InMoney) != 0; }

DialogSpec materialDialog(const ItemEdit &edit)
{
    const QString caption = edit.isNew() ? u"Добавление нового вида материальных ресурсов"_s
                                         : u"Изменение характеристик вида материальных ресурсов"_s;
    const Section name = nameSection(u"&Название вида материальных ресурсов:"_s);
    if (!edit.isNew() && isOwnMaterial(*edit.row)) {
        return {.caption = caption,
            .sections = {name, std::make_shared<ProductUnitSection>(), std::make_shared<MaterialEntrySection>()},
            .helpTopic = OwnMaterialHelp};
    }
    const Section vat = vatSection(edit.variant()); // where there is none, there is no excise either
    return {.caption = caption,
        .sections = {name, parentSection(), unitSection(), vat,
            std::make_shared<MaterialEntrySection>(EntrySection::Source::ParentsOrOwn),
            vat ? std::make_shared<ExciseSection>() : nullptr},
        .helpTopic = edit.isNew() && !edit.variant().GetIsFact() ? NewPlanMaterialHelp : MaterialHelp};
}

DialogSpec materialGroupDialog(const ItemEdit &)
{
    return {.caption = u"Изменение характеристик группы материальных ресурсов"_s,
        .sections = {nameSection(u"&Название группы статей:"_s, [](const TVyrItem &) { return false; }),
            std::make_shared<MaterialEntrySection>(), std::make_shared<QuantitySumSection>()},
        .helpTopic = MaterialHelp,
        .needsChange = true};
}
