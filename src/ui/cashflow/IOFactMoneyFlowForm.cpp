#include "IOFactMoneyFlowForm.h"

#include "FlowExport.h"
#include "InsFlowForm.h"

#include "base/Shell.h"
#include "base/periods/PeriodCaption.h"
#include "model/session/ViewManager.h"
#include "model/variant/Project.h"
#include "ui/economy/RowCommands.h"
#include "ui/statements/ExpDestDlg.h"
#include "ui/views/ViewButtons.h"

using namespace Qt::StringLiterals;

namespace {

const TCustomFactFlowItem &flowLine(const TVyrItem &row) { return static_cast<const TCustomFactFlowItem &>(row); }

// As the form prints them: totals can't be folded, and a net flow stands below what it adds up.
void listFlowLines(const TVyrItem &parent, std::vector<TVyrItem *> &lines)
{
    for (TVyrItem *row : parent.branches()) {
        if (row->IsDeleted())
            continue;
        const bool standsLast = row->HasEcoFlag(FlowFlag::AfterParts);
        if (standsLast)
            listFlowLines(*row, lines);
        if (!row->HasEcoFlag(FlowFlag::Hidden))
            lines.push_back(row);
        if (!standsLast && !row->IsExpandable())
            listFlowLines(*row, lines);
    }
}

std::vector<TVyrItem *> flowLinesBelow(const TVyrItem &parent)
{
    std::vector<TVyrItem *> lines;
    if (!parent.parent() || parent.IsExpandable())
        listFlowLines(parent, lines);
    return lines;
}

EntrySpec::Pasted flowPasted(const TVyrItem &row, const Cell &)
{
    return flowLine(row).isTotal() ? EntrySpec::Pasted::Last : EntrySpec::Pasted::IfChanged;
}

RowLook flowLook(const TVyrItem &item, const Cell &cell)
{
    using Ink = CellLook::Ink;
    using Sign = TDataPrecision::SignStyle;
    const TCustomFactFlowItem &row = flowLine(item);
    const bool isOpening = row.sort() == TCustomFactFlowItem::Sort::Opening;
    const bool bold =
        isOpening ? row.GetGroupNo() >= FlowEdition::Form2011 : row.isHeading() || row.HasEcoFlag(FlowFlag::Result);
    return {.name = row.GetName(),
        .level = std::max(row.GetLevel() - 1, 0),
        .ink = bold || row.HasEcoFlag(FlowFlag::Group) ? Ink::Heading
            : row.HasEcoFlag(FlowFlag::Section)        ? Ink::Result
                                                       : Ink::Plain,
        .bold = bold,
        .sign = row.isOutflow() ? Sign::PositiveInBrackets : Sign::NegativeInBrackets,
        .text = isOpening && row.report().openingPeriod(cell.period) != cell.period ? u"X"_s : QString(),
        .blank = row.isOutflow() ? u"(  )"_s : QString()};
}

QString flowLineCode(const TVyrItem &row, int)
{
    return row.GetCode().isEmpty() ? QString() : row.GetCode().rightJustified(3, u'0');
}

QStringList flowCaptions(const TFactInputFlowFamily &report, int period)
{
    const TDateManager &dates = report.variant()->periods();
    const auto caption = [&](bool previousYear) {
        return CumulativePeriodCaption(dates.kind(), dates.GetDate(period),
            {.previousYear = previousYear, .fromYearStart = report.GetCumulative() || period == 0});
    };
    return {caption(false), caption(true)};
}

TCustomFactFlowItem *placeForFlowRow(TCustomFactFlowItem *current)
{
    if (!current || current->CanInsertChild())
        return current;
    return current->parent() && current->parent()->CanInsertChild() ? current->parentLine() : nullptr;
}

RowsBeforeNew linesBeforeNew(const TIOFactMoneyFlowForm &form)
{
    return form.rowsBeforeNew(
        [](const TVyrItem &row) { return row.HasEcoFlag(FlowFlag::OfUser); }, &TVyrItem::CanInsertChild);
}

TCustomFactFlowItem *flowLine(TVyrItem *row) { return static_cast<TCustomFactFlowItem *>(row); }

// The group of a line; one that belongs to none can take rows itself.
TCustomFactFlowItem *flowGroupOf(TCustomFactFlowItem *line)
{
    const bool isInGroup = line && line->parent() && line->parent()->CanInsertChild();
    return isInGroup ? line->parentLine() : placeForFlowRow(line);
}

// The lines of a group stand in the order of their codes; a line without one follows that on which the cursor stood.
void placeFlowRow(TCustomFactFlowItem &row, const TCustomFactFlowItem &current)
{
    const auto siblings = row.parent()->branches();
    if (row.Code > 0 && row.parent()->HasEcoFlag(FlowFlag::Group)) {
        const auto lower = std::find_if(siblings.rbegin(), siblings.rend(),
            [&](const TVyrItem *other) { return flowLine(*other).Code > 0 && flowLine(*other).Code < row.Code; });
        if (lower == siblings.rend())
            placeAt(row, *siblings.front(), 0);
        else
            placeAt(row, **lower, 1);
    } else if (current.parent() == row.parent()) {
        placeAt(row, current, 1);
    }
}

} // namespace

void TIOFactMoneyFlowForm::FormCreate()
{
    requireFamily(Family::CashFlow);
    TPrimaryGridForm::FormCreate();
}

TFactInputFlowFamily &TIOFactMoneyFlowForm::report() const
{
    return static_cast<TFactInputFlowFamily &>(*GetProject().family(Family::CashFlow));
}

QString TIOFactMoneyFlowForm::baseName() const
{
    return period() == 0 ? u"Дополнительный отчет (форма №4)"_s : TPrimaryGridForm::baseName();
}

PeriodRange TIOFactMoneyFlowForm::periodChoice() const
{
    const int last = GetProject().periods().lastIndex();
    return {std::min(report().GetFirstEvaluatedPeriod(), last), last};
}

TableSpec TIOFactMoneyFlowForm::describe(const ViewContext &c) const
{
    const QStringList captions = flowCaptions(report(), c.period);
    TableSpec t{.family = Family::CashFlow,
        .periods = Periods::Current,
        .leading = {{.caption = u"Код"_s, .values = Texts{flowLineCode}, .longest = u"000000"_s}},
        .columns = {{captions[0], FlowCode::Reported}, {captions[1], FlowCode::YearBefore}},
        .look = flowLook,
        .features = Feature::Outline,
        .entry = {.after = After::Down, .pasted = flowPasted},
        .menu = commands(),
        .exported = flowExportSpec(report(), c.period, captions)};
    if (TCustomFactFlowItem *root = report().GetEditionRoot(c.period))
        t.rows = {{.from = root, .below = flowLinesBelow}};
    ViewButton yearToDate = command(u"Нарастающий итог"_s, &TIOFactMoneyFlowForm::switchYearToDate, isWritable);
    yearToDate.hint = yearToDate.text;
    yearToDate.pressed = report().GetCumulative();
    t.buttons = {yearToDate, gap(), opens(View::Budget, u"Бюджет"_s, u"Расчеты с бюджетом"_s)};
    return t;
}

QList<ViewButton> TIOFactMoneyFlowForm::commands() const
{
    using Form = TIOFactMoneyFlowForm;
    const auto takesRow = [this](const TPrimaryGridForm &) {
        return isWritable(*this) && !GetProject().IsUnion() && placeForFlowRow(flowLine(linesBeforeNew(*this).first));
    };
    const auto hasForm = [this](const TPrimaryGridForm &) { return isWritable(*this) && currentLine(); };

    // A whole column goes at once, with its totals as they stand.
    ViewButton copies = copiesPeriod(), clears = clearsPeriod();
    copies.enabled = [this, hasForm](const TPrimaryGridForm &form) {
        return hasForm(form) && currentLine()->periods().contains(period() + 1);
    };
    copies.run = [this](TPrimaryGridForm &form) {
        const Cell from = table().cellAt(current());
        fillPeriods(form, onRow(*report().GetEditionRoot(from.period), [from](TVyrItem &root) {
            root.CopyPeriodData(from.code, from.period, from.period + 1);
        }));
    };
    clears.enabled = hasForm;
    clears.run = [this](TPrimaryGridForm &) {
        const int code = table().cellAt(current()).code;
        if (shell().ConfirmYesNo(u"Удалить данные по текущему периоду?"_s))
            GetProject().command([&] { report().GetEditionRoot(period())->ClearPeriodData(code, period(), period()); });
    };
    return {command(u"Добавление статьи ..."_s, &Form::InsertNewItem, takesRow, Qt::CTRL | Qt::Key_Insert),
        command(u"Изменение статьи ..."_s, &Form::RenameCurrentItem, changesRowThat(&TVyrItem::CanRename),
            Qt::CTRL | Qt::Key_E),
        command(u"Удаление статьи ..."_s, &Form::DeleteCurrentItem, changesRowThat(&TVyrItem::CanDelete),
            Qt::CTRL | Qt::Key_Delete),
        gap(), copiesRow(), clearsRow(), copies, clears,
        command(u"Копирование в указанный период ..."_s, &Form::copyTo, hasForm)};
}

QString TIOFactMoneyFlowForm::check() const
{
    for (const TErrorItem &error : report().errors) {
        if (error.DateIndex == period())
            return error.Text;
    }
    return {};
}

std::vector<Printout> TIOFactMoneyFlowForm::printouts(ExportTarget target) const
{
    return {asFlowForm(TPrimaryGridForm::printouts(target).front(), target, GetProject(), table())};
}

void TIOFactMoneyFlowForm::InsertNewItem()
{
    const auto [first, second] = linesBeforeNew(*this);
    TCustomFactFlowItem &before = *flowLine(first), &other = *flowLine(second);
    TInsertFlowItemForm dialog(
        *placeForFlowRow(&before), nullptr, this, &before != &other ? flowGroupOf(&other) : nullptr);
    if (!dialog.run())
        return;
    TCustomFactFlowItem *row = dialog.restored();
    GetProject().command([&] {
        if (row)
            row->SetDeleted(false);
        else
            row = &report().addUserRow(dialog.parentRow(), dialog.name(), dialog.code().value_or(0));
        placeFlowRow(*row, before.parent() == row->parent() ? before : other);
        report().Reorder();
    });
    showNewRow(*this, *row);
}

void TIOFactMoneyFlowForm::RenameCurrentItem()
{
    TCustomFactFlowItem &row = *currentLine();
    TInsertFlowItemForm dialog(*row.parentLine(), &row, this);
    if (!dialog.run())
        return;
    GetProject().command([&] {
        row.SetName(dialog.name());
        row.SetCode(QString::number(dialog.code().value_or(row.Code)));
        row.SetLinkNumber(dialog.linkNumber());
        row.RenameLinkedRows(dialog.name());
        GetProject().RecalcProject(Family::CashFlow, 0); // its problems bear its name
    });
}

void TIOFactMoneyFlowForm::DeleteCurrentItem()
{
    TCustomFactFlowItem &row = *currentLine();
    const std::optional<DeletedData> answer = confirmsDeletion(*this, row, report().dataIfDeleted(row));
    if (!answer)
        return;
    GetProject().command([&] { report().deleteRow(row, *answer); });
    SendCommand(ViewLink(), {.id = Vm::UpdateView});
}

void TIOFactMoneyFlowForm::copyTo()
{
    TCustomFactFlowItem &root = *report().GetEditionRoot(period());
    const TExpDestDlg::Place source{period(), table().subColumnOf(current().column)};
    const PeriodRange ofForm{std::max(root.periods().from, periodChoice().from), root.periods().to};
    TExpDestDlg dialog(
        source, ofForm, GetProject().periods(), [this](int of) { return flowCaptions(report(), of); }, this);
    if (!dialog.run())
        return;
    const TExpDestDlg::Place target = dialog.target();
    const auto copy = [=](TVyrItem &line) {
        static_cast<TCustomFactFlowItem &>(line).CopyValue(source.column, target.column, target.period, source.period);
    };
    fillPeriods(*this, onRow(root, copy), target.period);
}

void TIOFactMoneyFlowForm::switchYearToDate()
{
    GetProject().command([this] { report().SetCumulative(!report().GetCumulative()); });
    describeAnew();
}
