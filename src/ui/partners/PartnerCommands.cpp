#include "PartnerCommands.h"

#include "CustInOutDrv.h"
#include "CustomerChangedDialog.h"
#include "MoveCustomerDialog.h"

#include "base/Shell.h"
#include "model/partners/DebtItems.h"
#include "model/partners/PartnersFamily.h"
#include "model/session/ViewManager.h"
#include "ui/views/PrimaryGridForm.h"
#include "ui/views/ViewButtons.h"

using namespace Qt::StringLiterals;

namespace {

TCustomerItem &currentPartner(const TPrimaryGridForm &form)
{
    return dynamic_cast<TCustomerItem &>(*form.currentRow());
}

bool hasFellows(const TVyrItem &row) { return partnerRow(row).links()->Count() > 1; }

void dropPartnerRow(TViewManager &views, TCustomerItem &row)
{
    views.CloseItemViews(&row);
    row.links()->remove(row);
}

int roleIn(const TPartnerLinksObject &links, int group)
{
    if (group == RowGroup::Debts)
        return debtorRole(links.owner());
    return *std::ranges::find(PartnerRoles, group, groupOfRole);
}

// Empty: the user gave up. An owner always keeps a row, so where nobody is chosen that of the others stays.
RecordList askForPartners(TPrimaryGridForm &form, const TPartnerLinksObject &links, int role)
{
    const TVyrItem &owner = links.owner();
    TSelectCustomersForItem request{directoryRecord(&form.GetProject())};
    request.ItemGroup = owner.GetGroupNo();
    request.ItemName = dynamic_cast<const TPayDebtsItem *>(&owner) ? debtTitle(owner) : owner.GetName();
    request.ItemEntType = request.EntType;
    request.ListRole = role;

    RecordList chosen;
    for (const TCustomerItem *row : links.rows())
        chosen.push_back({row->GetIdentNo(), row->partnerId().value_or(TPartnerRecord::OthersID), row->GetName()});
    if (!CallSelectCustomersToItem(request, chosen, &form))
        return {};
    return chosen.empty() ? RecordList{{.PartnerID = TPartnerRecord::OthersID}} : chosen;
}

bool confirmsRemoval(TPrimaryGridForm &form, const std::vector<TCustomerItem *> &rows)
{
    QStringList names;
    for (const TCustomerItem *row : rows)
        names << u"\"%1\""_s.arg(row->GetName());
    const QString what = rows.size() == 1 ? u"контрагента"_s : u"контрагентов"_s;
    QString question = u"Удалить %1 %2?"_s.arg(what, names.join(u", "_s));
    if (std::ranges::any_of(rows, &TCustomerItem::hasEntries))
        question += u"\nВведенные данные всех периодов будут удалены."_s;
    return form.shell().ConfirmYesNo(question);
}

void choosePartners(TPrimaryGridForm &form, int group)
{
    TPartnerLinksObject &links = *partnerLinksOf(*form.GetViewItem(), group);
    const int role = roleIn(links, group);
    const RecordList chosen = askForPartners(form, links, role);
    if (chosen.empty())
        return;
    std::vector<TCustomerItem *> excluded, filled;
    std::ranges::copy_if(links.rows(), std::back_inserter(excluded), [&](const TCustomerItem *row) {
        return std::ranges::count(chosen, row->partnerId(), &TPartnerSelRec::PartnerID) == 0;
    });
    std::ranges::copy_if(excluded, std::back_inserter(filled), &TCustomerItem::hasEntries);
    if (!filled.empty() && !confirmsRemoval(form, filled))
        return;
    TViewManager &views = *form.ViewLink();
    const TVyrItem *firstAdded = nullptr;
    views.Project().command([&] {
        for (const TPartnerSelRec &record : chosen) {
            const TPartnerItem *partner = TPartnersFamily::of(views.Project()).FindPartnerRow(record.PartnerID, role);
            if (!partner || links.FindPartnerLink(record.PartnerID))
                continue;
            const TVyrItem &added = links.add(*partner);
            firstAdded = firstAdded ? firstAdded : &added;
        }
        for (TCustomerItem *row : excluded)
            dropPartnerRow(views, *row);
    });
    SendCommand(&views, {.id = Vm::UpdateView});
    if (firstAdded)
        form.goToNew(*firstAdded);
}

// The windows of customs payments close for all rows of a counterparty that is foreign no more.
void changePartner(TPrimaryGridForm &form)
{
    TCustomerItem &row = currentPartner(form);
    const std::optional<PartnerTraits> traits = ChangeCustomerItem(row, form.shell(), &form);
    if (!traits)
        return;
    TViewManager &views = *form.ViewLink();
    if (row.isForeign() && !traits->isForeign) {
        for (const TCustomerItem *fellow : row.partner()->linkedRows())
            views.CloseItemViews(fellow);
    }
    views.Project().command([&] {
        row.setMoneyUnit(traits->unit);
        row.setForeign(traits->isForeign);
    });
    SendCommand(&views, {.id = Vm::UpdateView});
}

} // namespace

bool isForeignPartner(const TVyrItem &row, const Cell &) { return partnerRow(row).isForeign(); }

QString debtTitle(const TVyrItem &debt)
{
    const QString name = debt.GetName(), preposition = u"за "_s;
    const QString what = name.startsWith(preposition) ? name.mid(preposition.size()) : name;
    return what.left(1).toUpper() + what.mid(1);
}

void ShowCustomerInfo(TViewManager *variant, QWidget *parent)
{
    TProject *project = variant ? &variant->Project() : nullptr;
    if (variant && !variant->CommitEdits())
        return;
    TSelectCustomers record = directoryRecord(project);
    const bool readOnly = project && (project->GetIsFact() || project->readOnly);
    if (!CallChoiceCustomers(record, readOnly, parent) || !record.PartnerList)
        return;
    project->command([&] { SendCommand(&TPartnersFamily::of(*project), {.id = Vm::PartnersChanged}); });
    SendCommand(variant, {.id = Vm::UpdateView});
}

ViewButton choosesPartners(int group, const QString &whom)
{
    return {.text = u"Формирование списка %1 ..."_s.arg(whom),
        .hint = u"Формирование списка %1"_s.arg(whom),
        .run = [group](TPrimaryGridForm &form) { choosePartners(form, group); },
        .enabled = isWritable,
        .keys = Qt::Key_Insert};
}

ViewButton changesPartner(const QString &whose)
{
    return {.text = u"Изменение характеристик %1 ..."_s.arg(whose),
        .run = changePartner,
        .enabled = changesRowThat([](const TVyrItem &) { return true; }),
        .keys = Qt::CTRL | Qt::Key_E};
}

ViewButton deletesPartner(const QString &whom)
{
    const auto run = [](TPrimaryGridForm &form) {
        TCustomerItem &row = currentPartner(form);
        if (!confirmsRemoval(form, {&row}))
            return;
        form.GetProject().command([&] { dropPartnerRow(*form.ViewLink(), row); });
        SendCommand(form.ViewLink(), {.id = Vm::UpdateView});
    };
    return {.text = u"Удаление %1 ..."_s.arg(whom), .run = run, .enabled = changesRowThat(hasFellows)};
}

ViewButton copiesBetweenPartners()
{
    const auto run = [](TPrimaryGridForm &form) {
        const int code = form.table().cellAt(form.current()).code;
        CopyCustomerData(form.GetProject(), currentPartner(form), code, form.shell(), &form);
    };
    const auto enabled = [](const TPrimaryGridForm &form) { return onEntry(form) && hasFellows(*form.currentRow()); };
    return {.text = u"Копирование из статьи в статью ..."_s, .run = run, .enabled = enabled};
}

Dragging reordersPartners()
{
    const auto reorder = [](TVyrItem &row, TVyrItem &target) {
        TPartnerLinksObject &links = *partnerRow(row).links();
        const auto placeOf = [rows = links.rows()](
                                 const TVyrItem &one) { return int(std::ranges::find(rows, &one) - rows.begin()); };
        links.move(placeOf(row), placeOf(target));
        row.variant()->familyReshaped(row.GetFamily()->GetFamilyNo());
    };
    return {.reorder = reorder};
}
