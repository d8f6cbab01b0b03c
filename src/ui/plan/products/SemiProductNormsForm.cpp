#include "SemiProductNormsForm.h"

#include "model/plan/products/PlanProductItem.h"
#include "ui/economy/RowCommands.h"

using namespace Qt::StringLiterals;

namespace {

class NormMethodSection final : public DialogSection {
public:
    void addTo(Fields &fields) override
    {
        fields.shown(u"Название полуфабриката:"_s, semiProduct().GetName());
        fields.heading(u"Способ занесения норм расхода"_s);
        fields.radios(m_method,
            {{int(Entry::Unit), u"На &единицу каждого вида продукции"_s},
                {int(Entry::Volume), u"На &весь объем каждого вида продукции"_s}});
    }
    void load(const ItemParams &) override { m_method = int(semiProduct().GetNormMethod()); }
    bool isChanged() const override { return Entry(m_method) != semiProduct().GetNormMethod(); }
    QString question() const override
    {
        const QString text =
            u"Изменение способа занесения норм расхода полуфабриката \"%1\" может привести к потере ранее введенных "
            "данных.\nВы уверены, что хотите изменить способ занесения норм расхода?"_s;
        return isChanged() ? text.arg(semiProduct().GetName()) : QString();
    }
    bool asksAnyway() const override { return true; }
    void apply(TVyrItem &row) const override { static_cast<TPlanProductItem &>(row).SetNormMethod(Entry(m_method)); }

private:
    const TPlanProductItem &semiProduct() const { return static_cast<const TPlanProductItem &>(*edit().row); }

    int m_method = 0;
};

DialogSpec normMethodDialog(const ItemEdit &)
{
    return {.caption = u"Изменение характеристик полуфабриката"_s,
        .sections = {std::make_shared<NormMethodSection>()},
        .needsChange = true};
}

} // namespace

void TfmSemiProductNormatives::FormCreate()
{
    TExpensesNormativesForm::FormCreate();
    askForFirstProducts();
}

NormList *TfmSemiProductNormatives::GetResourceHost(TVyrItem &resource) const
{
    auto *product = dynamic_cast<TPlanProductItem *>(&resource);
    return product && product->IsSemiProduct() ? product->consumers() : nullptr;
}

bool TfmSemiProductNormatives::CanUseProduct(const TVyrItem &product) const
{
    const auto *user = dynamic_cast<const TPlanProductItem *>(&product);
    return user && norms() && user->canUse(*norms());
}

void TfmSemiProductNormatives::applyChoices(std::span<const NormChoice> choices)
{
    static_cast<TPlanProductItem *>(GetViewItem())->ApplySemiLinkChanges(choices);
}

TableSpec TfmSemiProductNormatives::describe(const ViewContext &context) const
{
    TableSpec t = TExpensesNormativesForm::describe(context);
    t.exported.sheetName = u"Расход полуфабрикатов"_s;
    if (norms()) {
        t.menu.prepend(
            command(u"Способ занесения норм расхода"_s, &TfmSemiProductNormatives::changeNormMethod, isWritable));
    }
    return t;
}

void TfmSemiProductNormatives::changeNormMethod() { changeRow(*this, *GetViewItem(), normMethodDialog); }
