#include "OptionSection.h"

#include "model/economy/CustomEcoItem.h"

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

Section exciseSection(std::uint32_t bit) { return std::make_shared<ExciseSection>(bit); }
