#include "AssetTables.h"

#include "AssetDialogs.h"

#include "base/periods/PeriodCaption.h"
#include "model/names/AssetRows.h"
#include "model/plan/assets/FundsFamily.h"
#include "model/plan/assets/InvestItems.h"
#include "model/plan/assets/NewFundsItem.h"
#include "model/variant/Project.h"
#include "ui/economy/RowCommands.h"

using namespace Qt::StringLiterals;

namespace {

TFundsFamily &fundsFamilyOf(const TVyrItem &row) { return static_cast<TFundsFamily &>(*row.GetFamily()); }

QString nameOfAssetsIn(const TVyrItem &group)
{
    const QString proposedForGroups = u"Группа объектов"_s, name = group.GetName();
    if (group.HasEcoFlag(AssetFlag::Land))
        return u"Земельный участок"_s;
    return name.startsWith(proposedForGroups) ? u"Объект"_s + name.mid(proposedForGroups.size()) : name;
}

TCustomInvestItem *investmentOf(const TVyrItem &row)
{
    const auto *asset = dynamic_cast<const TNewFundsItem *>(&row);
    return asset ? asset->investment() : nullptr;
}

bool isPaidFor(const TVyrItem &row)
{
    const TCustomInvestItem *investment = investmentOf(row);
    return investment
        && (investment->GetData(0, InvestCode::Unfinished) != Fixed()
            || investment->GetSum(InvestCode::Invested, 1, row.lastPeriod()) != Fixed());
}

// The family makes the rows: it knows their classes, flags and numbers.
NewRow madeByFamily(const TVyrItem &) { return {}; }

RowCommands assetCommands(AssetOrigin::Group origin)
{
    return {.newRow = madeByFamily,
        .dialog =
            [origin](const ItemEdit &edit) {
                return edit.isNew() || isAsset(*edit.row) ? assetDialog(edit, origin) : assetGroupDialog(edit);
            },
        .parentFor = [](TVyrItem &current) { return isAsset(current) ? current.parent() : &current; },
        .rules = {.nameOf = nameOfAssetsIn},
        .build = [origin](TVyrItem &group, const NewRow &, const ItemParams &params) -> TVyrItem & {
            return fundsFamilyOf(group).addAsset(group, origin, *params.name);
        },
        .canChange = [](const TVyrItem &) { return true; },
        .holdsMore = isPaidFor,
        .change = u"Изменение характеристик ..."_s,
        .insert = origin == AssetOrigin::Unfinished ? u"Добавление статьи ОС ..."_s : u"Добавление статьи ..."_s};
}

// Land and intangible assets are only hidden when they are deleted. Land comes back where it can be bought; neither
// has unfinished objects.
EcoSet neverRestoredFor(AssetOrigin::Group origin)
{
    switch (origin) {
    case AssetOrigin::Existing: return {AssetFlag::Land};
    case AssetOrigin::Unfinished: return {EcoFlag::Section};
    default: return {};
    }
}

ViewButton insertsGroup(AssetOrigin::Group origin)
{
    const RowCommands commands{.newRow = madeByFamily,
        .dialog = assetGroupDialog,
        .parentFor = [](TVyrItem &current) { return current.GetFamily()->GetRootItem(); },
        .rules = {.nameOf = [](const TVyrItem &) { return u"Группа объектов основных средств"_s; },
            .hidden = neverRestoredFor(origin),
            .uncounted = 2},
        .build = [](TVyrItem &root, const NewRow &, const ItemParams &params) -> TVyrItem & {
            return fundsFamilyOf(root).addGroup(*params.name);
        }};
    return {.text = u"Добавление группы ..."_s,
        .run = [commands](TPrimaryGridForm &form) { InsertNewItem(form, commands); },
        .enabled = isWritable};
}

bool canBeCommissioned(const TVyrItem &row, const Cell &)
{
    const TCustomInvestItem *investment = investmentOf(row);
    return investment && row.HasEcoFlag(AssetFlag::Tangible)
        && (investment->GetCommissionPeriod() > 0 || isPaidFor(row));
}

} // namespace

bool isAsset(const TVyrItem &row, const Cell &) { return !row.HasAnyEcoFlag({EcoFlag::Total, EcoFlag::Section}); }

TableSpec assetTable(const TProject &plan)
{
    return {.family = Family::FixedAssets,
        .rows = {{.from = &requireRow(plan, AssetRow::Total)}},
        .features = Feature::Outline};
}

RowBool inGroups(int flag)
{
    return [flag](const TVyrItem &row, const Cell &) {
        return !row.IsDeleted() && (row.parentId() != AssetRow::Total.id() || row.HasEcoFlag(flag));
    };
}

RowLook lookWithOrigin(const TVyrItem &row, const Cell &cell)
{
    RowLook look = ecoLook(row, cell);
    if (isAsset(row)) {
        const int origin = row.GetGroupNo();
        look.name += origin == AssetOrigin::Existing ? u" (тек.)"_s
            : origin == AssetOrigin::Planned         ? u" (нов.)"_s
                                                     : u" (нзкв)"_s;
    }
    return look;
}

void editAssets(TableSpec &table, AssetOrigin::Group origin)
{
    table.rows.front().listed = [origin](const TVyrItem &row, const Cell &) {
        return !row.IsDeleted() && (!isAsset(row) || row.GetGroupNo() == origin);
    };
    table.dragging = Dragging{.sectionsToo = true};
    RowCommands commands = assetCommands(origin);
    if (origin == AssetOrigin::Planned) {
        commands.changeHint = u"Изменение характеристик статьи инвестиционных затрат"_s;
        commands.insertHint = u"Добавление статьи инвестиционных затрат"_s;
        commands.removeHint = u"Удаление статьи инвестиционных затрат"_s;
    }
    addRowCommands(table, commands);
    table.menu.prepend(insertsGroup(origin));
}

SubColumn commissioningColumn(const TProject &plan)
{
    const TDateManager &periods = plan.periods();
    QStringList dates = {QString()};
    for (int period = 1; period <= periods.lastIndex(); ++period)
        dates += PeriodCaption(periods.kind(), periods.GetDate(period));
    const auto date = [dates](const TVyrItem &row, int) {
        const TCustomInvestItem *investment = investmentOf(row);
        return dates.value(investment ? investment->GetCommissionPeriod() : 0);
    };
    const auto commission = [dates](TVyrItem &row, int, const QString &chosen) {
        TCustomInvestItem &investment = *investmentOf(row);
        const int period = int(dates.indexOf(chosen));
        return investment.SetCommissionPeriod(period) ? QString() : investment.whyNotCommissionedIn(period);
    };
    return {.caption = u"Дата ввода в действие"_s,
        .code = Cell::Name,
        .editable = canBeCommissioned,
        .values = Texts{.get = date, .set = commission, .options = dates},
        .longest = u" сентябрь 2000 г. "_s};
}
