#include "AllValues.h"
#include "EveryVariant.h"

#include "base/settings/IniFile.h"
#include "base/settings/SettingsFolder.h"
#include "model/cashflow/InputFlowItems.h"
#include "model/names/AssetRows.h"
#include "model/names/Groups.h"
#include "model/partners/PartnerLinks.h"
#include "model/plan/assets/FundsFamily.h"
#include "model/plan/assets/FundsItem.h"
#include "model/statements/FinLocalItems.h"
#include "ui/statements/UserRows.h"

using namespace Qt::StringLiterals;

namespace {

// A building that can be sold, and a value for the plots. Dialogs propose neither.
void completeAssets(TFundsFamily &assets)
{
    for (TVyrItem *plot : requireRow(assets, AssetRow::Land).branches())
        static_cast<TFundsItem *>(plot)->SetCadastralValue(Fixed::whole(1'000'000));
    TFundsItem &building = assets.addAsset(requireRow(assets, AssetRow::Buildings), AssetOrigin::Existing, u"Здание"_s);
    building.SetUsageFlags(AssetUse::MainProduction | AssetUse::Sale);
    building.SetData(0, AssetCode::Cost, Fixed::whole(1'000'000));
}

// All that counts as money. Prices and shares may change without a quantity or a base.
struct HeldMoney {
    const TVyrItem *row;
    int column, period;
    Fixed amount;
};
std::vector<HeldMoney> moneyIn(const TProject &project)
{
    std::vector<HeldMoney> held;
    for (const TFamily *family : project.families()) {
        for (const TVyrItem *row : family->rows()) {
            for (const ValueColumn &column : row->rowClass().columns) {
                for (int period = column.firstPeriod; column.kind == Kind::Money && period <= row->lastPeriod();
                    ++period)
                    held.push_back({row, column.column, period, row->value(period, column.column)});
            }
        }
    }
    return held;
}

QString moneyThatDiffers(const std::vector<HeldMoney> &before, const std::vector<HeldMoney> &after)
{
    const auto [one, other] = std::ranges::mismatch(before, after, [](const HeldMoney &a, const HeldMoney &b) {
        return a.row == b.row && a.column == b.column && a.period == b.period
            && std::abs(double((a.amount - b.amount).toReal())) < 0.01;
    });
    if (one == before.end() || other == after.end())
        return before.size() == after.size() ? QString() : u"there are other rows"_s;
    return u"%1, column %2, period %3: %4 became %5"_s.arg(one->row->GetName())
        .arg(one->column)
        .arg(one->period)
        .arg(NumberText::edited(one->amount), NumberText::edited(other->amount));
}

// Numbers that can be entered and are 0. What is typed into some columns goes to the later periods, where it stays.
std::vector<GridCell> blankCells(const TableModel &table)
{
    std::vector<GridCell> cells;
    for (int row = table.fixedRows(); row < table.rowCount() + table.shape().footerRowCount; ++row) {
        for (int column = 1; column < table.colCount(); ++column) {
            const GridCell cell{column, row};
            const CellValue value = table.at(cell);
            if (value.isOpen() && value.isNumber()
                && value.column->later(*value.row, value.cell) == SubColumn::Later::Stay
                && table.shownValue(cell) == Fixed())
                cells.push_back(cell);
        }
    }
    return cells;
}

std::set<int> kindsOf(const TViewManager &views)
{
    std::set<int> kinds;
    for (const IView *view : views.views())
        kinds.insert(view->ViewKind());
    return kinds;
}

struct EnteredCell {
    GridCell place;
    const TVyrItem *row;
    Cell cell;
    QString text;
};
std::vector<EnteredCell> enteredCells(const TableModel &table)
{
    std::vector<EnteredCell> cells;
    for (int row = table.fixedRows(); row < table.rowCount() + table.shape().footerRowCount; ++row) {
        for (int column = 1; column < table.colCount(); ++column) {
            const GridCell place{column, row};
            if (const CellValue value = table.at(place); value.isOpen() && table.look(place).text != u"X")
                cells.push_back({place, value.row, value.cell, table.editText(place)});
        }
    }
    return cells;
}

// All other cells stay as they are, unless they have opened or ended.
void expectChangesIn(const std::function<bool(const EnteredCell &)> &mayChange, TPrimaryGridForm &form,
    const std::vector<EnteredCell> &before)
{
    if (dynamic_cast<const TfmPrimaryLoans *>(&form))
        return; // what is to pay follows the other amounts until somebody types it
    const std::vector<EnteredCell> after = enteredCells(form.table());
    for (const EnteredCell &was : before) {
        const auto now = std::ranges::find_if(
            after, [&](const EnteredCell &cell) { return cell.row == was.row && cell.cell == was.cell; });
        if (now == after.end() || mayChange(was))
            continue;
        EXPECT_EQ(now->text, was.text) << qPrintable(form.GetViewName()) << ": " << qPrintable(was.row->GetName())
                                       << ", code " << was.cell.code << ", period " << was.cell.period;
    }
}

// Of its row, from its period on: those that show the same, up to the first other one.
std::vector<GridCell> cellsLike(const EnteredCell &first, const std::vector<EnteredCell> &all)
{
    std::vector<GridCell> like;
    for (const EnteredCell &cell : all) {
        if (cell.place.row != first.place.row || cell.cell.code != first.cell.code
            || cell.cell.period < first.cell.period)
            continue;
        if (cell.text != first.text)
            break;
        like.push_back(cell.place);
    }
    return like;
}

void clear(TVyrItem &row)
{
    row.ClearAllData();
    if (row.GetFamily()->GetFamilyNo() == Family::FixedAssets) {
        if (TVyrItem *investment = row.variant()->findRow(row.id().in(Family::Investments)))
            investment->SetData(0, InvestCode::Unfinished, Fixed());
    }
    for (int group : {RowGroup::Customers, RowGroup::Suppliers}) {
        if (const TPartnerLinksObject *partners = partnerLinksOf(row, group)) {
            for (TCustomerItem *partner : partners->rows())
                partner->ClearAllData();
        }
    }
    if (auto *line = dynamic_cast<TCustomFactFlowItem *>(&row)) { // it has its amounts elsewhere
        for (int period : line->periods())
            line->SetData(period, FlowCode::Reported, Fixed());
    }
}

// What the variant would hold if nothing had been entered for that row.
AllValues valuesWithout(TProject &project, TVyrItem &row)
{
    const AllValues before = valuesIn(project);
    project.command([&] {
        clear(row);
        const auto *part = dynamic_cast<const TFinLocalInpItem *>(&row);
        if (TFinLocalInpItem *twin = part ? twinRowOf(*part) : nullptr)
            clear(*twin);
    });
    const AllValues emptied = valuesIn(project);
    putBack(project, before);
    return emptied;
}

// Of up to three rows and columns.
QString randomBlock(std::mt19937 &random, int columns)
{
    QStringList lines;
    for (auto rows = 1 + random() % 3; rows > 0; --rows) {
        QStringList numbers;
        for (int column = 0; column < columns; ++column)
            numbers += QString::number(1 + random() % 90);
        lines += numbers.join(u'\t');
    }
    return lines.join(u'\n');
}

// A rate of VAT holds for the whole plan, and in the costs of facts the commands for a period concern the overheads.
bool isOfPeriod(const TPrimaryGridForm &form, const TVyrItem &row)
{
    switch (form.ViewKind()) {
    case View::Taxes: return !row.HasEcoFlag(EcoFlag::Vat);
    case View::FactCosts:
    case View::FactServiceCosts:
    case View::FactTradeCosts: return row.GetGroupNo() == RowGroup::Overheads;
    default: return true;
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

TEST_P(EveryVariant, AnAddedRowIsTypedFromItsFirstPeriodOn)
{
    const auto user = agreeToEverything();
    forEveryWindow([](TPrimaryGridForm &form) {
        const TableModel &table = form.table();
        const int rows = table.rowCount();
        form.grid().setCurrent({table.colCount() - 1, form.current().row}); // where a filled row ends
        addRow(form);
        if (table.spec().periods == Periods::Current || form.after == After::Down || form.GetProject().isFact
            || table.rowCount() == rows)
            return;
        for (int column = table.fixedCols(); column < form.current().column; ++column)
            EXPECT_FALSE(table.periodAt(column) > 0 && table.canEdit({column, form.current().row})) << column;
    });
}

TEST_P(EveryVariant, ARowThatIsAddedAndDeletedAgainTakesNothingAlong)
{
    const auto user = agreeToEverything();
    forEveryWindow([](TPrimaryGridForm &form) { pressButtonsOfRows(form); });
    TProject &project = manager->CurrentViewManager()->Project();
    std::vector<TPrimaryGridForm *> forms = editableForms();
    for (TPrimaryGridForm *form : forms)
        fill(*form);
    for (TPrimaryGridForm *form : forms) {
        unfold(form->table());
        const std::vector<TVyrItem *> rows = form->table().items();
        for (TVyrItem *row : rows) {
            if (!row->branches().empty()) // it has nothing of its own to hand over
                continue;
            form->goTo(*row);
            const AllValues before = valuesIn(project);
            if (form->currentRow() != row || !addRowHere(*form) || form->currentRow() == row
                || form->currentRow()->IsStandard())
                continue;
            const QList<ViewButton> menu = form->menu();
            std::ranges::find(menu, QKeySequence(Qt::CTRL | Qt::Key_Delete), &ViewButton::keys)->run(*form);
            const QStringList differences = valuesThatDiffer(project, before);
            EXPECT_TRUE(differences.empty()) << qPrintable(form->GetViewName()) << ", " << qPrintable(row->GetName())
                                             << ": " << differences.size() << " differ:\n"
                                             << qPrintable(differences.mid(0, 4).join(u'\n'));
        }
    }
}

// What the questions say of a row's data is what becomes of them, also after the variant was saved and opened.
TEST_P(EveryVariant, ADeletedRowLeavesWhatTheUserWasTold)
{
    constexpr int MostInWindow = 12;
    const auto user = agreeToEverything();
    struct Added {
        int view;
        RowKey row;
    };
    std::vector<Added> added;
    const auto note = [&added](const TPrimaryGridForm &form, const TVyrItem &row) {
        const RowKey key = row.id().in(row.GetFamily()->GetFamilyNo());
        if (!row.IsStandard() && std::ranges::count(added, key, &Added::row) == 0)
            added.push_back({form.ViewKind(), key});
    };
    forEveryWindow([&](TPrimaryGridForm &form) {
        if (form.GetViewItem() || dynamic_cast<TfmPrimaryLoans *>(&form))
            return;
        unfold(form.table());
        std::vector<TVyrItem *> headings = form.table().items();
        for (const TVyrItem *row : headings) // it may come with the variant
            note(form, *row);
        std::erase_if(headings, [](const TVyrItem *row) { return !row->branches().empty(); });
        std::ranges::shuffle(headings, std::mt19937(1));
        headings.resize(std::min(headings.size(), std::size_t(MostInWindow)));
        for (TVyrItem *heading : headings) {
            form.goTo(*heading);
            if (form.currentRow() == heading && addRowHere(form))
                note(form, *form.currentRow());
        }
    });
    for (TPrimaryGridForm *form : editableForms())
        fill(*form);
    ASSERT_TRUE(manager->SaveProject(manager->CurrentViewManager()->Project()));
    start();
    ASSERT_TRUE(manager->OpenVariant(1));
    TProject &project = manager->CurrentViewManager()->Project();
    std::mt19937 random(1);
    std::ranges::reverse(added); // the rows below others first
    for (const Added &each : added) {
        auto &form = dynamic_cast<TPrimaryGridForm &>(*manager->CurrentViewManager()->ShowView(each.view));
        TVyrItem &row = requireRow(project, each.row);
        unfold(form.table());
        form.goTo(row);
        ASSERT_EQ(form.currentRow(), &row);
        const QString name = row.GetName();
        const bool leavesData = random() % 2 == 0;
        const AllValues before = valuesIn(project), emptied = valuesWithout(project, row);
        shell.texts.clear();
        shell.improvise = [leavesData](Answers offered) {
            return offered.testFlag(Answer::Cancel) && !leavesData ? Answer::No : Answer::Yes;
        };
        const QList<ViewButton> menu = form.menu();
        const auto command = std::ranges::find(menu, QKeySequence(Qt::CTRL | Qt::Key_Delete), &ViewButton::keys);
        if (command == menu.end() || (command->enabled && !command->enabled(form)))
            continue;
        command->run(form);
        const bool stays = shell.texts.size() > 1 ? leavesData : shell.texts.front().contains(u"останутся"_s);
        QStringList differences = valuesThatDiffer(project, stays ? before : emptied);
        differences.removeIf([](const QString &difference) { return difference.endsWith(u"is gone"_s); });
        EXPECT_TRUE(differences.empty()) << qPrintable(form.GetViewName()) << ", " << qPrintable(name) << ", "
                                         << qPrintable(shell.texts.join(u' ')) << ": " << differences.size()
                                         << " differ:\n"
                                         << qPrintable(differences.mid(0, 4).join(u'\n'));
    }
}

// "Удаление по периоду" does what the user could do by emptying the open cells of that period one after another.
TEST_P(EveryVariant, AnEmptiedPeriodLosesWhatItsWindowEnters)
{
    const auto user = agreeToEverything();
    forEveryWindow([](TPrimaryGridForm &form) {
        addRow(form);
        pressButtonsOfRows(form);
    });
    TProject &project = manager->CurrentViewManager()->Project();
    std::vector<TPrimaryGridForm *> forms = editableForms();
    for (TPrimaryGridForm *form : forms)
        fill(*form);
    // There the order of the entries counts.
    std::erase_if(forms, [](const TPrimaryGridForm *form) { return form->ViewKind() == View::PaymentTerms; });
    for (TPrimaryGridForm *form : forms) {
        unfold(form->table());
        const TableModel &table = form->table();
        for (int column = table.fixedCols(); column < table.fixedCols() + int(table.spec().columns.size()); ++column) {
            std::vector<CellText> blanks;
            std::optional<ViewButton> command;
            for (int row = table.fixedRows(); row < table.rowCount(); ++row) {
                if (!table.at({column, row}).isOpen() || !isOfPeriod(*form, *table.rowAt(row)))
                    continue;
                blanks.push_back({{column, row}, QString()});
                form->grid().setCurrent({column, row});
                command = command ? command : commandOf(*form, u"Удаление по периоду"_s);
            }
            if (!command)
                continue;
            const AllValues before = valuesIn(project);
            command->run(*form);
            const AllValues emptied = valuesIn(project);
            putBack(project, before);
            form->grid().store(blanks);
            const QStringList differences = valuesThatDiffer(project, emptied);
            EXPECT_TRUE(differences.empty()) << qPrintable(form->GetViewName()) << ", column " << column << ": "
                                             << differences.size() << " differ:\n"
                                             << qPrintable(differences.mid(0, 5).join(u'\n'));
        }
    }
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

    std::vector<TPrimaryGridForm *> forms = editableForms();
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

// What the program has filled in because of an entry goes with it.
TEST_P(EveryVariant, KeepsNothingOfAnEntryThatIsCleared)
{
    constexpr int CellsOfWindow = 12;
    const auto user = agreeToEverything();
    forEveryWindow([](TPrimaryGridForm &form) {
        addRow(form);
        pressButtonsOfRows(form);
    });
    TProject &project = manager->CurrentViewManager()->Project();
    std::vector<TPrimaryGridForm *> forms = editableForms();
    // Where the parts of a total exceed it, it grows, and then follows them.
    std::erase_if(forms, [](const TPrimaryGridForm *form) { return form->ViewKind() == View::Balance; });
    std::mt19937 random(1);
    for (TPrimaryGridForm *form : forms)
        fill(*form);
    if (auto *assets = dynamic_cast<TFundsFamily *>(project.family(Family::FixedAssets)))
        project.command([&] { completeAssets(*assets); });
    for (TPrimaryGridForm *form : forms) {
        form->describeAnew(); // it may not have heard of the building
        unfold(form->table());
        std::vector<GridCell> cells = blankCells(form->table());
        std::ranges::shuffle(cells, random);
        cells.resize(std::min(cells.size(), std::size_t(CellsOfWindow)));
        for (GridCell cell : cells) {
            const std::vector<HeldMoney> before = moneyIn(project);
            if (!form->table().canEdit(cell) || form->grid().store(std::array{CellText{cell, u"37"_s}}))
                continue;
            form->grid().store(std::array{CellText{cell, QString()}});
            EXPECT_EQ(moneyThatDiffers(before, moneyIn(project)), QString())
                << qPrintable(form->GetViewName()) << ": " << qPrintable(form->table().look({0, cell.row}).text)
                << ", column " << cell.column;
        }
    }
}

// Only what is typed goes on to later periods, and it replaces no other number there.
TEST_P(EveryVariant, KeepsPastesAndCopiesInTheirPeriods)
{
    constexpr int StepsInWindow = 16;
    const auto user = agreeToEverything();
    forEveryWindow([](TPrimaryGridForm &form) {
        addRow(form);
        pressButtonsOfRows(form);
    });
    TProject &project = manager->CurrentViewManager()->Project();
    if (auto *assets = dynamic_cast<TFundsFamily *>(project.family(Family::FixedAssets)))
        project.command([&] { completeAssets(*assets); });
    std::vector<TPrimaryGridForm *> forms = editableForms();
    for (TPrimaryGridForm *form : forms)
        fill(*form);
    std::mt19937 random(1);
    for (TPrimaryGridForm *form : forms) {
        form->describeAnew(); // it may not have heard of the building
        unfold(form->table());
        for (int step = 0; step < StepsInWindow; ++step) {
            const TableModel &table = form->table();
            const std::vector<EnteredCell> before = enteredCells(table);
            if (before.empty())
                break;
            const EnteredCell &any = before[random() % before.size()];
            const auto expectChangesFrom = [&](int from, int to) {
                const auto isThere = [&](const EnteredCell &cell) {
                    return PeriodRange{from, to}.contains(table.periodAt(cell.place.column));
                };
                expectChangesIn(isThere, *form, before);
            };
            if (step % 4 == 1) {
                form->grid().store(std::array{CellText{any.place, QString::number(1 + random() % 90)}});
                const auto takesIt = [&, like = cellsLike(any, before)](const EnteredCell &cell) {
                    return cell.cell.period <= any.cell.period || std::ranges::count(like, cell.place) > 0;
                };
                expectChangesIn(takesIt, *form, before);
                continue;
            }
            form->grid().setCurrent(any.place); // unless it stands beside the periods
            const GridCell first = form->current();
            const int columns = int(1 + random() % 3), period = table.periodAt(first.column);
            if (step % 4 == 0) {
                form->table().copyPeriod(first);
                expectChangesFrom(period + 1, period + 1);
            } else {
                QGuiApplication::clipboard()->setText(randomBlock(random, columns));
                form->grid().PasteGridSelection();
                expectChangesFrom(period, table.periodAt(std::min(first.column + columns, table.colCount()) - 1));
            }
        }
    }
}

// Damaged settings may name any window: one of a row, or of another kind of variants.
TEST_P(EveryVariant, OpensTheWindowsThatItHasWhateverTheSettingsName)
{
    const auto user = agreeToEverything();
    forEveryWindow([](TPrimaryGridForm &) { });
    TViewManager &views = *manager->CurrentViewManager();
    TProject &project = views.Project();
    ASSERT_TRUE(manager->SaveProject(project));
    const std::set<int> own = kindsOf(views);
    for (int kind : own)
        views.CloseItemViews(nullptr, kind);
    QStringList kinds;
    constexpr int MostKinds = 1000;
    for (int kind = 1; kind < MostKinds; ++kind) {
        if (kind != View::Chart) // here it has a double, which needs its lines
            kinds += QString::number(kind);
    }
    storeSettings(ProjectsIniPath(), [&](IniFile &settings) {
        settings.set(u"Project_%1"_s.arg(*project.varNum), u"OpenViews_%1"_s.arg(project.entType), kinds.join(u','));
    });
    EXPECT_NO_THROW(views.RestoreOpenViews());
    QCoreApplication::processEvents();
    const std::set<int> restored = kindsOf(views);
    EXPECT_TRUE(std::ranges::includes(restored, own));
    EXPECT_FALSE(restored.contains(View::ProductCustomers)); // it belongs to a row
}

INSTANTIATE_TEST_SUITE_P(Of, EveryVariant, everyKind, nameOfKind);
