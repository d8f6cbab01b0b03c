#include "ProductDialog.h"

#include "model/plan/products/PlanProductItem.h"

#include <QButtonGroup>
#include <QCheckBox>
#include <QLabel>

using namespace Qt::StringLiterals;

// Whether a product goes into the enterprise's own production, whether it has work in progress, and at which costs.

namespace {

// A check box with two ways below it. The way is remembered while the box is off.
struct Switch {
    bool on = false;
    int way = 0;
    QButtonGroup *ways = nullptr;

    void addTo(Fields &fields, const QString &text, const QList<Fields::Option> &options)
    {
        fields.check(text, on);
        ways = fields.subRadios(way, options);
    }
};

class ProductUseSection final : public DialogSection {
public:
    void addTo(Fields &fields) override;
    void load(const ItemParams &params) override;
    void update() override;
    QString question() const override;
    bool asksAnyway() const override;
    void save(ItemParams &params) const override;
    void apply(TVyrItem &row) const override;

private:
    enum WipWay { ByNorms, ByPercent };

    ProductUse use() const { return m_use.on ? ProductUse(m_use.way) : ProductUse::None; }
    bool hasOwnConsumption() const;
    bool needsValuation() const { return m_wip.on || use() == ProductUse::SemiProduct; }

    Switch m_use, m_wip;
    bool m_wasPlanned = false; // work in progress, now or earlier
    int m_valuation = 0;
    QLabel *m_valuationHeading = nullptr;
    QButtonGroup *m_valuations = nullptr;
    ProductUse m_useAtFirst = ProductUse::None;
    int m_valuationAtFirst = 0;
};

void ProductUseSection::addTo(Fields &fields)
{
    fields.heading(u"Использование и НЗП"_s);
    m_use.addTo(fields, u"Исполь&зование в качестве"_s,
        {{int(ProductUse::Material), u"сырья/материалов в собственном производстве"_s},
            {int(ProductUse::SemiProduct), u"полуфабриката"_s}});
    m_wip.addTo(fields, u"П&ланирование незавершенного производства"_s,
        {{ByPercent, u"в процентах от затрат периода + НЗП на начало"_s},
            {ByNorms, u"с учетом норм расхода на готовую продукцию"_s}});
    m_valuationHeading = fields.heading(u"Способ учета затрат в незавершенном производстве"_s);
    m_valuations = fields.radios(m_valuation,
        {{int(Valuation::Materials), u"по прямым материальным затратам"_s},
            {int(Valuation::DirectCosts), u"по всем прямым затратам"_s},
            {int(Valuation::ProductionCost), u"по производственной себестоимости"_s}});
}

void ProductUseSection::load(const ItemParams &params)
{
    const EcoSet flags = params.flags.value_or(EcoSet());
    m_useAtFirst = OptionBitsToKind(flags);
    m_use.on = m_useAtFirst != ProductUse::None;
    m_use.way = int(m_use.on ? m_useAtFirst : ProductUse::Material);
    m_wip.on = flags.has(EcoFlag::WorkInProgress);
    m_valuationAtFirst = params.valuation.value_or(0);
    // Both choices are kept while it is off, but a semi-product has a valuation in any case. Files from before have
    // only the consumption that was entered.
    const bool isByPercent = flags.has(EcoFlag::WorkInProgressByPercent);
    const bool isChoiceKept = m_valuationAtFirst != 0 && (isByPercent || m_useAtFirst != ProductUse::SemiProduct);
    m_wasPlanned = m_wip.on || isChoiceKept || hasOwnConsumption();
    m_wip.way = m_wasPlanned && !isByPercent ? ByNorms : ByPercent;
    m_valuation = m_valuationAtFirst != 0 ? m_valuationAtFirst : int(Valuation::ProductionCost);
}

void ProductUseSection::update()
{
    enableAll(*m_use.ways, m_use.on);
    enableAll(*m_wip.ways, m_wip.on);
    enableAll(*m_valuations, needsValuation());
    m_valuationHeading->setEnabled(needsValuation());
}

// The norms keep it, to no effect, while work in progress is not planned.
bool ProductUseSection::hasOwnConsumption() const
{
    if (edit().isNew())
        return false;
    const auto &product = dynamic_cast<const TPlanProductItem &>(*edit().row);
    return std::ranges::any_of(product.norms(), &Norm::hasOwnConsumption)
        || std::ranges::any_of(product.semiProductNorms(), &Norm::hasOwnConsumption);
}

QString ProductUseSection::question() const
{
    const bool carriesMaterialsAlone = use() == ProductUse::SemiProduct && m_valuation == int(Valuation::Materials);
    if (m_useAtFirst != ProductUse::None && use() != m_useAtFirst)
        return u"Изменение способа использования продукции может привести к потере ранее введенных данных. "
               "Продолжить?"_s;
    if (carriesMaterialsAlone && (m_useAtFirst != ProductUse::SemiProduct || m_valuationAtFirst != m_valuation))
        return u"Изменение способа учета затрат в незавершенном производстве может привести к потере данных по "
               "затратам на оплату труда и прочим переменным затратам, ранее введенных для данного вида продукции. "
               "Продолжить?"_s;
    return {};
}

// Not of one that becomes a semi-product and was valued by its materials already.
bool ProductUseSection::asksAnyway() const
{
    return m_useAtFirst != ProductUse::None || m_valuationAtFirst != int(Valuation::Materials);
}

void ProductUseSection::save(ItemParams &params) const
{
    setFlag(params, EcoFlag::UsedAsMaterial, use() == ProductUse::Material);
    setFlag(params, EcoFlag::SemiProduct, use() == ProductUse::SemiProduct);
    setFlag(params, EcoFlag::WorkInProgress, m_wip.on);
    setFlag(params, EcoFlag::WorkInProgressByPercent, (m_wip.on || m_wasPlanned) && m_wip.way == ByPercent);
    params.valuation = needsValuation() || m_valuationAtFirst != 0 ? m_valuation : int(Valuation::None);
}

// The first product of a group has inherited what it was not given: but the user may have switched that off.
void ProductUseSection::apply(TVyrItem &row) const
{
    if (!edit().isNew())
        return;
    ItemParams params{.flags = row.GetEcoFlags()};
    save(params);
    row.CreateParam(params);
}

} // namespace

Section productUseSection() { return std::make_shared<ProductUseSection>(); }
