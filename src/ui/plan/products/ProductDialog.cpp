#include "ProductDialog.h"

#include "model/plan/products/PlanProductItem.h"
#include "model/session/ViewManager.h"
#include "ui/economy/DialogSections.h"
#include "ui/economy/OptionSection.h"
#include "ui/views/PrimaryGridForm.h"

#include <QComboBox>

using namespace Qt::StringLiterals;

namespace {

// One of two special kinds, or neither. A group can't take a kind against its own or that of one of its products.
class KindSection : public OptionSection {
public:
    KindSection(QString label, QList<Fields::Option> kinds, std::uint32_t mask) :
        OptionSection(mask), m_label(std::move(label)), m_kinds(std::move(kinds))
    {
    }

    void addTo(Fields &fields) override { m_choice = fields.choice(m_label, m_kind, m_kinds); }
    void load(const ItemParams &) override
    {
        const auto special = std::uint32_t(m_kinds[0].id | m_kinds[1].id);
        m_kind = int(ofPattern() & special);
        std::uint32_t present = rowsBelow().empty() ? 0 : std::uint32_t(m_kind);
        for (const TVyrItem *row : rowsBelow())
            present |= optionsOf(*row) & special;
        QList<Fields::Option> possible = m_kinds;
        possible.removeIf([&](const Fields::Option &kind) {
            return kind.id != 0 && kind.id != m_kind && (present & ~std::uint32_t(kind.id)) != 0;
        });
        Fields::setOptions(m_choice, possible);
        m_choice->setEnabled(!isSetByParent() && possible.size() > 1);
    }

protected:
    std::uint32_t chosen() const override { return std::uint32_t(m_kind); }
    bool isEnabled() const { return m_choice->isEnabled(); }

private:
    const QString m_label;
    const QList<Fields::Option> m_kinds;
    int m_kind = 0;
    QComboBox *m_choice = nullptr;
};

class MineralSection final : public KindSection {
public:
    MineralSection() :
        KindSection(u"Вид &продукции:"_s,
            {{ProductOption::Oil, u"Нефть"_s}, {ProductOption::Mineral, u"Прочие полезные ископаемые"_s},
                {0, u"Прочие виды продукции"_s}},
            ProductOption::Oil | ProductOption::Mineral | ProductOption::MineralTaxByQuantity)
    {
    }

    void addTo(Fields &fields) override
    {
        KindSection::addTo(fields);
        m_choice = fields.choice(u"Налоговая &база:"_s, m_base,
            {{0, u"Стоимость"_s}, {ProductOption::MineralTaxByQuantity, u"Количество"_s}});
    }
    void load(const ItemParams &params) override
    {
        KindSection::load(params);
        m_base = int(ofPattern() & ProductOption::MineralTaxByQuantity);
    }
    void update() override { m_choice->setEnabled(isEnabled() && hasBase()); }

private:
    bool hasBase() const { return KindSection::chosen() == ProductOption::Mineral; }
    std::uint32_t chosen() const override { return KindSection::chosen() | (hasBase() ? std::uint32_t(m_base) : 0); }

    int m_base = 0;
    QComboBox *m_choice = nullptr;
};

// A farm tells its products apart from the start; a mineral becomes one when its characteristics are changed.
Section kindSection(const ItemEdit &edit)
{
    if (edit.variant().GetEntType() != Activity::Agriculture)
        return edit.isNew() ? nullptr : std::make_shared<MineralSection>();
    return std::make_shared<KindSection>(u"Тип &продукции:"_s,
        QList<Fields::Option>{{ProductOption::Crops, u"Продукция растениеводства"_s},
            {ProductOption::Livestock, u"Продукция животноводства"_s}, {0, u"Прочая продукция"_s}},
        ProductOption::Crops | ProductOption::Livestock);
}

} // namespace

DialogSpec productDialog(const ItemEdit &edit)
{
    constexpr int HelpTopic = 70652;
    const bool paysVat = !edit.variant().GetOptionE(), isGroup = edit.row && !edit.row->branches().empty();
    return {.caption = edit.isNew() ? u"Добавление вида продукции"_s : u"Изменение характеристик продукции"_s,
        .sections = {nameSection(u"&Название продукции:"_s), parentSection(), unitSection(UnitOfNew::ParentsIfAny),
            kindSection(edit), paysVat ? vatSection(edit.variant()) : nullptr,
            paysVat ? exciseSection(ProductOption::Excise) : nullptr, isGroup ? nullptr : productUseSection()},
        .helpTopic = HelpTopic};
}

RowCommands productCommands(const QString &change)
{
    InsertRules rules = gainRules();
    rules.parentLevels = 1;
    rules.levelsBesideRow = 0;
    rules.titleOf = [](const TVyrItem &place) {
        return place.HasEcoFlag(EcoFlag::Total) ? u"Продукция, всего"_s : place.GetName();
    };
    const auto closeNeedlessNorms = [](TPrimaryGridForm &form, TVyrItem &row, const ItemParams &) {
        if (!row.HasEcoFlag(EcoFlag::SemiProduct))
            form.ViewLink()->CloseItemViews(&row, View::SemiProductNorms);
    };
    return {.newRow = [](const TVyrItem &) { return NewRow{TPlanProductItem::ClassName, {EcoFlag::CommonUnit}}; },
        .dialog = productDialog,
        .rules = rules,
        .changed = closeNeedlessNorms,
        .change = change,
        .insert = u"Добавление вида продукции ..."_s,
        .remove = u"Удаление вида продукции ..."_s,
        .changeHint = u"Изменение характеристик продукции (название, единица измерения, акцизы и т.п.)"_s};
}
