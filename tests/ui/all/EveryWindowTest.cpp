#include "EveryVariant.h"

using namespace Qt::StringLiterals;

namespace {

void unfold(TableModel &table)
{
    for (int row = table.fixedRows(); row < table.rowCount(); ++row) {
        if (table.outline(row).box == RowOutline::Box::Collapsed)
            table.toggle(row);
    }
}

// With the name and the place that the dialog proposes.
void addRow(TPrimaryGridForm &form)
{
    for (int row = form.table().fixedRows(); row < form.table().rowCount(); ++row) {
        form.grid().setCurrent({form.current().column, row});
        for (const ViewButton &command : form.menu()) {
            if (command.keys == QKeySequence(Qt::CTRL | Qt::Key_Insert) && (!command.enabled || command.enabled(form)))
                return command.run(form);
        }
    }
}

void fill(TPrimaryGridForm &form)
{
    const TableModel &table = form.table();
    const int columns = std::min(table.colCount(), table.fixedCols() + 2 * int(table.spec().columns.size()));
    std::vector<CellText> typed;
    for (int row = table.fixedRows(); row < table.rowCount(); ++row) {
        for (int column = 1; column < columns; ++column)
            typed.push_back({{column, row}, QString::number(10 + (7 * row + 3 * column) % 80)});
    }
    form.grid().store(typed); // some may be refused
}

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
    shell.improvise = [](Answers offered) { return offered.testFlag(Answer::Yes) ? Answer::Yes : Answer::Ok; };
    QTimer user;
    QObject::connect(&user, &QTimer::timeout, [] {
        if (auto *dialog = qobject_cast<QDialog *>(QApplication::activeModalWidget())) {
            picture(*dialog, dialog->windowTitle());
            QTimer::singleShot(0, dialog, [dialog] { // later: it may open another one
                dialog->accept();
                if (dialog->isVisible())
                    dialog->reject();
            });
        }
    });
    user.start(0);
    forEveryWindow([](TPrimaryGridForm &form) {
        addRow(form);
        unfold(form.table());
        fill(form);
        picture(form, u"%1-%2"_s.arg(QLatin1StringView(GetParam().name)).arg(form.ViewKind()));
        for (const Printout &printout : form.printouts(ExportTarget::Workbook)) {
            for (const PrintTable &table : printout.tables) {
                for (const PrintRow &row : table.rows)
                    ASSERT_EQ(int(row.cells.size()), table.columnCount()) << qPrintable(row.cells.front().text);
            }
        }
        pressButtonsOfRows(form);
    });
    if (const QString pictures = qEnvironmentVariable("TARVIK_PICTURES");
        !pictures.isEmpty()) { // to open in the program
        const QString name = QLatin1StringView(GetParam().name) + (GetParam().isFact ? u".fct"_s : u".pln"_s);
        manager->CurrentViewManager()->Project().SaveToFile(QDir(pictures).filePath(name));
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
