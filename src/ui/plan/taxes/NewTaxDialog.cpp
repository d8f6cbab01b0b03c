#include "NewTaxDialog.h"

#include "model/economy/RowEdits.h"
#include "model/families/Family.h"
#include "model/names/CostRows.h"
#include "model/names/Groups.h"
#include "model/names/ProfitRows.h"
#include "model/names/RevenueRows.h"
#include "model/plan/taxes/TaxItems.h"

#include <QComboBox>
#include <QPushButton>

using namespace Qt::StringLiterals;

namespace {

// The group to which a row of the window belongs. The taxes in the costs are rows of the costs.
RowKey taxGroupOf(const TVyrItem &row)
{
    const TVyrItem *top = &row;
    while (top->parent())
        top = top->parent();
    for (RowKey group : {TaxRow::InOtherExpenses, TaxRow::FromProfit}) {
        if (top->id() == group.id())
            return group;
    }
    return CostRow::Taxes;
}

QString revenueTitle(const VariantContext &plan)
{
    const int activity = plan.GetEntType();
    const QString ofWhat = plan.makesProducts() ? u" продукции"_s
        : activity == Activity::Trade           ? u" товаров"_s
        : activity == Activity::Services        ? u" услуг"_s
                                                : QString();
    return u"Выручка от реализации"_s + ofWhat + (plan.GetOptionE() ? QString() : u" (без НДС)"_s);
}

} // namespace

TNewTaxDialog::TNewTaxDialog(const TVyrItem &current, const TVyrItem &cursor, QWidget *window) :
    Dialog(u"Добавление нового налога"_s, window), m_plan(*current.variant())
{
    constexpr int LongestName = 79, HelpTopic = 20617;
    MakeGroupsList(current, cursor);
    QList<Fields::Option> groups;
    for (const TaxGroup &each : m_groups)
        groups.append({int(groups.size()), each.title});

    Fields *fields = addFields();
    fields->text(u"&Название налога:"_s, m_name, LongestName);
    m_baseChoice = fields->choice(u"Налоговая &база:"_s, m_base, {});
    fields->choice(u"&Группа налогов:"_s, m_group, groups);
    setHelp(HelpTopic);
}

void TNewTaxDialog::MakeGroupsList(const TVyrItem &current, const TVyrItem &cursor)
{
    const struct {
        RowKey key;
        QString title;
    } groups[] = {
        {CostRow::Taxes, u"Налоги в составе расходов по обычным видам деятельности"_s},
        {TaxRow::InOtherExpenses, u"Налоги в составе прочих расходов"_s},
        {TaxRow::FromProfit, u"Налоги, выплачиваемые из прибыли"_s},
    };
    for (const auto &[key, title] : groups) {
        TVyrItem *const row = m_plan.findRow(key);
        const bool isOwn = key == taxGroupOf(current);
        if (!row || !(isOwn || key == taxGroupOf(cursor) || current.HasEcoFlag(EcoFlag::Section)))
            continue;
        if (isOwn)
            m_group = int(m_groups.size());
        m_groups.push_back({title, row});
    }
}

// Only a tax that is paid from profit can be charged on it: any other would lower its own base.
void TNewTaxDialog::MakeBaseItemsList()
{
    const bool trades = m_plan.GetEntType() == Activity::Trade, paysVat = !m_plan.GetOptionE();
    const auto offer = [this](RowKey key, const QString &title = {}) {
        if (const TVyrItem *row = m_plan.findRow(key))
            m_bases.push_back({title.isEmpty() ? row->GetName() : title, row});
    };
    m_bases.clear();
    offer(trades ? GoodsRow::Total : RevenueRow::Total, revenueTitle(m_plan));
    if (paysVat)
        offer(trades ? GoodsRow::Markup : RevenueRow::WithVat);
    offer(CostRow::Wages, u"Фонд оплаты труда"_s);
    if (group().id() == TaxRow::FromProfit.id()) {
        offer(ProfitRow::BeforeTax);
        if (paysVat)
            offer(ProfitRow::TaxBase);
    }
    m_bases.push_back({u"( Другая, стоимость )"_s});
    m_bases.push_back({.title = u"( Другая, количество )"_s, .isQuantity = true});
}

void TNewTaxDialog::updateControls()
{
    okButton->setEnabled(!m_groups.empty());
    if (m_groups.empty() || std::exchange(m_groupOfBases, m_group) == m_group)
        return;
    const QString chosen = m_baseChoice->currentText();
    MakeBaseItemsList();
    QList<Fields::Option> bases;
    for (const TaxBase &base : m_bases)
        bases.append({int(bases.size()), base.title});
    Fields::setOptions(m_baseChoice, bases);
    m_base = std::max(m_baseChoice->findText(chosen), 0);
    m_baseChoice->setCurrentIndex(m_base);
}

TVyrItem &TNewTaxDialog::addTax() const
{
    TVyrItem &parent = group();
    const TaxBase &base = m_bases[std::size_t(m_base)];
    ItemParams params{.id = ItemId::of(parent.GetGroupNo(), parent.GetFamily()->NextIdentNo(0).ident),
        .name = m_name,
        .flags = EcoSet{EcoFlag::Leaf, EcoFlag::Tax}};
    if (base.isQuantity)
        params.flags = params.flags->with({EcoFlag::CommonUnit});
    if (base.row)
        params.source = ImportKey{base.row->GetFamily()->GetFamilyNo(), base.row->GetGroupNo(), base.row->GetIdentNo()};
    const bool isSharedOut = m_plan.makesProducts() && parent.GetGroupNo() == RowGroup::Overheads;
    parent.SetDeleted(false);
    return insertRow(
        parent, QString::fromLatin1(isSharedOut ? TExpensesTaxItem::ClassName : TTaxesItem::ClassName), params);
}
