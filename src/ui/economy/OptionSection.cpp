#include "OptionSection.h"

#include "model/economy/CustomEcoItem.h"
#include "model/economy/resources/MaterialCodes.h"
#include "model/partners/CustomerRows.h"
#include "model/partners/PartnerLinks.h"
#include "model/partners/SupplierRows.h"
#include "ui/dialogs/Losses.h"

#include <QCheckBox>

using namespace Qt::StringLiterals;

namespace {

class ExciseSection final : public OptionSection {
public:
    using OptionSection::OptionSection;

    void addTo(Fields &fields) override { m_box = fields.check(u"&Облагается акцизами"_s, m_excisable); }
    void load(const ItemParams &) override
    {
        const auto bearsExcise = [this](const TVyrItem *row) { return (optionsOf(*row) & mask()) != 0; };
        const bool differ =
            std::ranges::any_of(rowsBelow(), bearsExcise) && !std::ranges::all_of(rowsBelow(), bearsExcise);
        m_excisable = ofPattern() != 0;
        m_box->setEnabled(!isSetByParent() && !differ);
    }
    QStringList losses() const override { return {m_excisable ? QString() : lossOfExcise(*edit().row)}; }

private:
    std::uint32_t chosen() const override { return m_excisable ? mask() : 0; }

    bool m_excisable = false;
    QCheckBox *m_box = nullptr;
};

} // namespace

std::span<TVyrItem *const> OptionSection::rowsBelow() const
{
    return edit().isNew() ? std::span<TVyrItem *const>() : edit().row->branches();
}

void OptionSection::save(ItemParams &params) const
{
    params.options = (params.options.value_or(optionsOf(edit().pattern())) & ~m_mask) | chosen();
}

QString lossOfExcise(const TVyrItem &row)
{
    const auto isTypedFor = [&row](int group, std::initializer_list<int> codes) {
        const TPartnerLinksObject *links = partnerLinksOf(row, group);
        return links && std::ranges::any_of(links->rows(), [&](const TCustomerItem *partner) {
            return partner->PartnerGroup() == group && holdsAny(*partner, codes);
        });
    };
    const bool isTyped = isTypedFor(RowGroup::Customers, {CustomerCode::Excise})
        || isTypedFor(RowGroup::Suppliers, {SupplierCode::Excise, SupplierCode::ImportExcise})
        || (row.HasEcoFlag(EcoFlag::Material) && row.GetData(0, Material::ExciseInStock) != Fixed());
    return isTyped ? u"Акцизы, введенные по статье \"%1\", будут удалены."_s.arg(row.GetName()) : QString();
}

Section exciseSection(std::uint32_t bit) { return std::make_shared<ExciseSection>(bit); }
