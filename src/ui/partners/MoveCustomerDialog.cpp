#include "MoveCustomerDialog.h"

#include "base/Shell.h"
#include "model/partners/PartnerLinks.h"
#include "model/variant/Project.h"
#include "ui/dialogs/Losses.h"

#include <QCheckBox>
#include <QPushButton>
#include <QRadioButton>

using namespace Qt::StringLiterals;

TChoiceCustomersForCopyDlg::TChoiceCustomersForCopyDlg(const TCustomerItem &source, int code, QWidget *parent) :
    Dialog(u"Выбор статей для копирования"_s, parent),
    m_source(source),
    m_isMoney(source.GetValueKind(code) != Kind::Quantity),
    m_fields(addFields())
{
    constexpr int HelpOnDebts = 70895, HelpOnTurnover = 70684;

    QList<Fields::Option> names;
    for (TCustomerItem *row : source.links()->rows()) {
        if (row == &source)
            continue;
        names << Fields::Option{int(m_targets.size()), row->GetName()};
        m_targets.push_back(row);
    }
    m_fields->shown(u"Исходная статья:"_s, source.GetName());
    m_fields->choice(u"&Выходная статья:"_s, m_target, names);
    m_fields->gap();

    const int group = source.owner()->GetGroupNo();
    const bool hasSumAlone = source.variant()->GetEntType() == Activity::Services && group == RowGroup::DirectCosts;
    if (hasSumAlone) {
        m_extent = AllValues;
    } else {
        const bool hasFactors = group == RowGroup::Revenue || group == RowGroup::DirectCosts;
        const QString all = u"Копирование все&х данных по статье"_s;
        m_fields->radios(m_extent,
            {{OneCode, u"Копирование данных только по &текущему показателю"_s},
                {AllValues, hasFactors ? all + u" (стоимость, количество, цена)"_s : all}});
        m_all = m_fields->findChildren<QRadioButton *>().last();
    }
    m_clear = m_fields->check(u"О&чистить данные по исходной статье"_s, m_clears);
    setHelp(source.PartnerGroup() == RowGroup::Debts ? HelpOnDebts : HelpOnTurnover);
}

// Money is copied within one currency only. Whole rows are copied from the tables of quantities and of assets.
void TChoiceCustomersForCopyDlg::updateControls()
{
    const bool sameCurrency = !m_targets.empty() && target().moneyUnit().currency == m_source.moneyUnit().currency;
    okButton->setEnabled(!m_targets.empty() && (sameCurrency || !m_isMoney));
    if (m_all) {
        m_all->setEnabled(sameCurrency && (!m_isMoney || m_source.PartnerGroup() == RowGroup::AssetSuppliers));
        m_extent = m_all->isEnabled() ? m_extent : OneCode;
    }
    m_clear->setEnabled(copiesAll());
    m_clears = m_clears && copiesAll();
    m_fields->refresh();
}

bool CopyCustomerData(TProject &project, TCustomerItem &source, int code, IShell &shell, QWidget *parent)
{
    TChoiceCustomersForCopyDlg dialog(source, code, parent);
    const auto copyTo = [&](TVyrItem &target) {
        if (dialog.copiesAll())
            return static_cast<TCustomerItem &>(target).copyValuesFrom(source);
        for (int period = 1; period <= source.lastPeriod(); ++period)
            target.SetData(period, code, source.GetData(period, code));
    };
    while (dialog.run()) {
        std::vector<Loss> losses = lossesBy(project, onRow(dialog.target(), copyTo));
        std::erase_if(losses, [&](const Loss &loss) { return loss.row != &dialog.target(); }); // others merely follow
        if (!losses.empty() && !shell.WarningOkCancel(textOf(losses)))
            continue;
        project.command([&] {
            copyTo(dialog.target());
            if (dialog.clearsSource())
                source.ClearAllData();
        });
        return true;
    }
    return false;
}
