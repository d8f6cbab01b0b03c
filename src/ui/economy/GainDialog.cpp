#include "DialogSections.h"

#include "model/economy/GeneralVatRate.h"

using namespace Qt::StringLiterals;

// The characteristics of what is sold: products, services and goods.

namespace {

class VatSection final : public DialogSection {
public:
    void addTo(Fields &fields) override
    {
        TNumInp *field = fields.number(u"Ставка Н&ДС, %:"_s, m_rate);
        field->setMin({});
        field->setMax(Fixed::whole(100));
        field->setAllowEmpty(false);
    }
    void load(const ItemParams &params) override
    {
        if (!isChanged()) // a typed rate stays
            m_rate = m_atFirst = params.vatRate.value_or(UsualVatRate);
    }
    bool isChanged() const override { return m_rate != m_atFirst; }
    void save(ItemParams &params) const override
    {
        if (isChanged() || (edit().isNew() && !edit().restored))
            params.vatRate = m_rate;
    }

private:
    Fixed m_rate = UsualVatRate, m_atFirst = UsualVatRate;
};

// What the dialogs call the things that an enterprise sells.
struct GainWords {
    const char16_t *one, *add, *change, *label;
};

GainWords gainWords(const VariantContext &variant)
{
    switch (variant.GetEntType()) {
    case Activity::Production:
    case Activity::Agriculture:
        return {u"Продукция", u"Добавление статьи продукции", u"Изменение характеристик продукции",
            u"&Название продукции:"};
    case Activity::Trade:
        return {u"Товар", u"Добавление товара", u"Изменение характеристик товара", u"&Название товара:"};
    case Activity::Services:
        return {u"Услуга", u"Добавление вида услуг", u"Изменение характеристик услуги", u"&Название услуги:"};
    default: return {u"Статья", u"Добавление статьи", u"Изменение характеристик статьи", u"&Название статьи:"};
    }
}

} // namespace

Section vatSection(const VariantContext &variant)
{
    const bool hasRates = !variant.GetIsFact() && variant.GetPlanKind() != ProjectCreateStruct::StrategicPlan;
    return hasRates ? std::make_shared<VatSection>() : nullptr;
}

DialogSpec gainDialog(const ItemEdit &edit)
{
    constexpr int HelpTopic = 92830;
    const GainWords words = gainWords(edit.variant());
    const UnitOfNew unit = edit.variant().GetIsFact() ? UnitOfNew::Free : UnitOfNew::FirstHasParents;
    return {.caption = QString::fromUtf16(edit.isNew() ? words.add : words.change),
        .sections = {nameSection(QString::fromUtf16(words.label)), unitSection(unit), vatSection(edit.variant()),
            parentSection()},
        .helpTopic = HelpTopic,
        .needsChange = true};
}

InsertRules gainRules()
{
    const auto nameOf = [](const TVyrItem &parent) {
        return parent.HasEcoFlag(EcoFlag::Total) ? QString::fromUtf16(gainWords(*parent.variant()).one) : QString();
    };
    const auto parentOf = [](const TVyrItem &row) { return row.HasEcoFlag(EcoFlag::Total) ? nullptr : row.parent(); };
    return {.nameOf = nameOf, .parentOf = parentOf, .levelsBesideRow = 2};
}
