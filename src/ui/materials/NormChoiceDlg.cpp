#include "NormChoiceDlg.h"

#include "model/names/EcoFlag.h"
#include "widgets/MsgUtils.h"

#include <QPushButton>
#include <QTreeWidget>

using namespace Qt::StringLiterals;

namespace {

QString choiceCaption(const VariantContext &variant)
{
    return variant.makesProducts() ? u"Подключение/исключение видов продукции"_s
                                   : u"Подключение/исключение видов работ, услуг"_s;
}

QString choicePrompt(const NormList &norms)
{
    const bool isStaff = norms.resource().HasEcoFlag(EcoFlag::Staff);
    if (!norms.resource().variant()->makesProducts()) {
        return isStaff ? u"Отметьте виды работ, услуг, выполнение которых осуществляется работниками"_s
                       : u"Отметьте виды работ, услуг, для выполнения которых используется ресурс"_s;
    }
    if (isStaff)
        return u"Отметьте виды продукции, в производстве которых участвуют работники"_s;
    return u"Отметьте виды продукции, для производства которых используется "_s
        + (norms.isOfSemiProduct() ? u"полуфабрикат"_s : u"ресурс"_s);
}

} // namespace

TfmNormChoiceDlg::TfmNormChoiceDlg(const NormList &norms, const RowTest &canUse, QWidget *window) :
    Dialog(choiceCaption(*norms.resource().variant()), window), m_norms(norms), m_tree(new QTreeWidget)
{
    m_tree->setHeaderHidden(true);
    m_tree->setUniformRowHeights(true);
    addProducts(*norms.resource().variant()->GainTotalItem(), *m_tree->invisibleRootItem(), norms, canUse);
    m_tree->setCurrentItem(m_tree->topLevelItem(0));
    addText(u"%1\n<<%2>>"_s.arg(choicePrompt(norms), norms.resource().GetName()));
    add(m_tree);
    m_all = addButton(u"&Выбрать все"_s, {}, [this] { tickAll(Qt::Checked); });
    m_none = addButton(u"О&чистить все"_s, {}, [this] { tickAll(Qt::Unchecked); });
    connect(m_tree, &QTreeWidget::itemChanged, this, &TfmNormChoiceDlg::updateControls);
}

// A group takes its tick from the products below it, and stands open when one of them is ticked.
void TfmNormChoiceDlg::addProducts(
    const TVyrItem &group, QTreeWidgetItem &line, const NormList &norms, const RowTest &canUse)
{
    for (TVyrItem *row : group.branches()) {
        const bool isGroup = !row->branches().empty();
        if (row->IsDeleted() || (!isGroup && !canUse(*row)))
            continue;
        auto *below = new QTreeWidgetItem(&line, {row->GetName()});
        if (!isGroup) {
            below->setCheckState(0, norms.find(*row) ? Qt::Checked : Qt::Unchecked);
            m_products.emplace_back(row, below);
            continue;
        }
        below->setFlags(below->flags() | Qt::ItemIsAutoTristate);
        addProducts(*row, *below, norms, canUse);
        below->setExpanded(below->checkState(0) != Qt::Unchecked);
        if (below->childCount() == 0)
            delete below;
    }
}

std::vector<NormChoice> TfmNormChoiceDlg::choices() const
{
    std::vector<NormChoice> all;
    for (const auto &[product, line] : m_products)
        all.push_back({product, line->checkState(0) == Qt::Checked});
    return all;
}

bool TfmNormChoiceDlg::mayClose(bool confirmed)
{
    const QStringList lost = confirmed ? productsWithLostNorms(m_norms, choices()) : QStringList();
    return lost.isEmpty()
        || WarningOkCancel(u"Введенные нормы будут удалены: %1.\nВы уверены, что хотите исключить эти виды %2?"_s.arg(
            u'"' + lost.join(u"\", \""_s) + u'"',
            m_norms.resource().variant()->makesProducts() ? u"продукции"_s : u"работ, услуг"_s));
}

void TfmNormChoiceDlg::tickAll(Qt::CheckState state)
{
    {
        const QSignalBlocker quiet(m_tree);
        for (const auto &[product, line] : m_products)
            line->setCheckState(0, state);
    }
    updateControls();
}

void TfmNormChoiceDlg::updateControls()
{
    const std::vector<NormChoice> all = choices();
    const bool someChosen = std::ranges::any_of(all, &NormChoice::chosen);
    m_all->setEnabled(!std::ranges::all_of(all, &NormChoice::chosen));
    m_none->setEnabled(someChosen);
    okButton->setEnabled(someChosen);
}
