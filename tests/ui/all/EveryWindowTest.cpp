#include "EveryVariant.h"

using namespace Qt::StringLiterals;

namespace {

// On each row, so that the windows of single rows open too.
void pressButtonsOfRows(TPrimaryGridForm &form)
{
    for (int row = form.table().fixedRows(); row < form.table().rowCount(); ++row) {
        form.grid().setCurrent({form.current().column, row});
        for (const ViewButton &button : QList(form.table().spec().buttons)) {
            if (button.run && !button.pressed && (!button.enabled || button.enabled(form)))
                button.run(form);
        }
    }
}

} // namespace

TEST_P(EveryVariant, WindowsTakeValuesAndExportThem)
{
    const auto user = agreeToEverything();
    forEveryWindow([this](TPrimaryGridForm &form) {
        addRow(form);
        fill(form);
        expectKnownCodes(form);
        picture(form, u"%1-%2"_s.arg(QLatin1StringView(GetParam().name)).arg(form.ViewKind()));
        expectWholeExport(form);
        pressButtonsOfRows(form);
    });
    if (const QString pictures = qEnvironmentVariable("TARVIK_PICTURES");
        !pictures.isEmpty()) { // to open in the program
        const QString name = QLatin1StringView(GetParam().name) + (GetParam().isFact ? u".fct"_s : u".pln"_s);
        manager->CurrentViewManager()->Project().SaveToFile(QDir(pictures).filePath(name));
    }
}

TEST_P(EveryVariant, ASecondNewRowStandsBesideTheFirst)
{
    const auto user = agreeToEverything();
    forEveryWindow([](TPrimaryGridForm &form) {
        constexpr int Most = 3; // places in a window
        int tried = 0;
        unfold(form.table());
        for (TVyrItem *row : form.table().items()) {
            const auto addsOne = [&form](const TVyrItem *before) {
                return addRowHere(form) && form.currentRow() != before && !form.currentRow()->IsStandard();
            };
            form.goTo(*row);
            if (form.currentRow() != row || tried == Most || !addsOne(row))
                continue;
            ++tried;
            const TVyrItem *const first = form.currentRow();
            if (addsOne(first)) {
                EXPECT_EQ(form.currentRow()->parent(), first->parent()) << qPrintable(row->GetName());
            }
        }
    });
}

TEST_P(EveryVariant, WindowsSurviveRandomUse)
{
    forEveryWindow([this](TPrimaryGridForm &form) {
        if (dynamic_cast<TfmPrimaryLoans *>(&form)) { // chance would hardly fill in an agreement
            const auto user = agreeToEverything();
            addRow(form);
        }
        useAtRandom(form);
    });
}

// Whatever is typed, pasted, copied and cleared: nothing gets into a plan but by its open cells.
TEST_P(EveryVariant, HoldsWhatItsOpenCellsShow)
{
    const QString file = folder.filePath(u"rows"_s);
    const auto user = agreeToEverything();
    forEveryWindow([](TPrimaryGridForm &form) {
        addRow(form);
        pressButtonsOfRows(form);
    });
    TViewManager &used = *manager->CurrentViewManager();
    ASSERT_TRUE(manager->SaveProjectToFile(used.Project(), file));

    std::vector<TPrimaryGridForm *> forms;
    for (IView *view : used.views()) {
        if (auto *form = dynamic_cast<TPrimaryGridForm *>(view); form && form->IsEditable())
            forms.push_back(form);
    }
    std::mt19937 random(1);
    for (TPrimaryGridForm *form : forms)
        enterAtRandom(*form, random, 40);

    ASSERT_TRUE(manager->LoadProjectFromFile(file, [](TProject &, ProjectCreateStruct &record) {
        record.EntNum = 1;
        return true;
    }));
    TViewManager &anew = *manager->CurrentViewManager();
    ASSERT_NE(&anew, &used);
    std::vector<std::pair<TPrimaryGridForm *, TPrimaryGridForm *>> pairs;
    for (TPrimaryGridForm *form : forms) {
        const TVyrItem *item = form->GetViewItem();
        TVyrItem *same = item
            ? anew.Project().findRow({item->GetFamily()->GetFamilyNo(), item->GetGroupNo(), item->GetIdentNo()})
            : nullptr;
        if (!item || same)
            pairs.emplace_back(form,
                dynamic_cast<TPrimaryGridForm *>(
                    item ? anew.ShowItemView(form->ViewKind(), *same) : anew.ShowView(form->ViewKind())));
    }
    constexpr int MostRounds = 8; // some cells open only when others are filled
    bool changed = true;
    for (int round = 0; changed && round < MostRounds; ++round) {
        changed = false;
        for (const auto &[from, to] : pairs)
            changed |= copyEntries(*from, *to);
    }
    for (const auto &[from, to] : pairs) {
        const QStringList differences = numbersThatDiffer(*from, *to);
        EXPECT_TRUE(differences.empty()) << qPrintable(differences.mid(0, 5).join(u'\n'));
    }
}

INSTANTIATE_TEST_SUITE_P(Of, EveryVariant,
    testing::Values(VariantKind{"FactProduction", true, ProjectCreateStruct::Production},
        VariantKind{"FactAgriculture", true, ProjectCreateStruct::Agriculture},
        VariantKind{"FactTrade", true, ProjectCreateStruct::Trade},
        VariantKind{"FactServices", true, ProjectCreateStruct::Services},
        VariantKind{"FactOther", true, ProjectCreateStruct::OtherActivity},
        VariantKind{"SimplifiedTax", true, ProjectCreateStruct::SimplifiedTaxation},
        VariantKind{"PlanProduction", false, ProjectCreateStruct::Production},
        VariantKind{"PlanAgriculture", false, ProjectCreateStruct::Agriculture},
        VariantKind{"PlanTrade", false, ProjectCreateStruct::Trade},
        VariantKind{"PlanServices", false, ProjectCreateStruct::Services},
        VariantKind{"PlanOther", false, ProjectCreateStruct::OtherActivity},
        VariantKind{"NewShop", false, ProjectCreateStruct::Trade, ProjectCreateStruct::NewEnterpriseProject},
        VariantKind{
            "ProjectOfServices", false, ProjectCreateStruct::Services, ProjectCreateStruct::OperatingEnterpriseProject},
        VariantKind{"StrategyOfServices", false, ProjectCreateStruct::Services, ProjectCreateStruct::StrategicPlan}),
    [](const auto &kind) { return kind.param.name; });
