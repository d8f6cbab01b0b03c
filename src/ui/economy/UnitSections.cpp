#include "DialogSections.h"

#include "base/Shell.h"
#include "base/UnitsGuide.h"
#include "model/rows/RowClass.h"
#include "ui/dialogs/UnitsGuideDlg.h"

using namespace Qt::StringLiterals;

// The unit of measure of a row, and the unit of its money.

namespace {

class UnitSection final : public DialogSection {
public:
    explicit UnitSection(UnitOfNew choice) : m_choice(choice) { }

    void addTo(Fields &fields) override;
    void load(const ItemParams &) override;
    bool isChanged() const override { return unit() != m_atFirst; }
    bool confirm() override;
    void save(ItemParams &params) const override;
    void apply(TVyrItem &row) const override;

private:
    static constexpr int None = -1;

    int unit() const { return m_code.isEmpty() ? None : m_code.toInt(); }
    void setUnit(int code)
    {
        m_code = code > 0 && unitsGuide().FindUnitByCode(code) ? QString::number(code) : QString();
    }
    bool pick();

    const UnitOfNew m_choice;
    QString m_code; // empty: none
    int m_atFirst = None, m_only = 0; // the one unit that a group can take; 0: any
    double m_factor = 0;
    PickEdit *m_field = nullptr;
};

void UnitSection::addTo(Fields &fields)
{
    const auto describe = [](const QString &code) {
        return code.isEmpty() ? u"--- не определена ---"_s : unitsGuide().describe(code.toInt());
    };
    m_field = fields.picked(u"Единица &измерения:"_s, m_code, describe, [this](QString &) { return pick(); });
    m_field->setHint(u"Выбор единицы измерения"_s);
}

bool UnitSection::pick()
{
    TUnitDef chosen{.code = unit()};
    if (!UnitsGuideDlg::SelectUnit(unitsGuide(), chosen, m_field->window(), m_only))
        return false;
    setUnit(chosen.code);
    return true;
}

void UnitSection::load(const ItemParams &)
{
    const TVyrItem &pattern = edit().restored ? *edit().restored : edit().pattern();
    const int given = pattern.HasEcoFlag(EcoFlag::Total) && edit().isNew() ? None : pattern.GetUnitCode();
    m_only = edit().isNew() ? 0 : pattern.GetChildrenUnit();
    const bool takesParents =
        m_choice == UnitOfNew::ParentsIfAny || (m_choice == UnitOfNew::FirstHasParents && pattern.branches().empty());
    const bool isBound = edit().restored || (edit().isNew() && takesParents && given > 0);
    if (isBound || !isChanged()) { // what the user has picked stays
        setUnit(given);
        m_atFirst = unit();
    }
    m_field->setEnabled(!isBound && m_only >= 0);
}

bool UnitSection::confirm()
{
    if (edit().isNew() || !isChanged())
        return true;
    const std::optional<double> factor = changeUnit(*edit().shell, *edit().row, edit().name, unit());
    m_factor = factor.value_or(0);
    return factor.has_value();
}

void UnitSection::save(ItemParams &params) const
{
    if (edit().isNew() && !edit().restored)
        params.unit = unit();
}

void UnitSection::apply(TVyrItem &row) const
{
    if (!edit().isNew() && isChanged())
        row.SetNewUnitValue(unit(), m_factor);
}

// Quantities and prices have four decimals. True: in the other unit one would be 0, or be off by more than a
// thousandth.
bool losesDigits(const TVyrItem &row, double factor)
{
    const auto isLost = [&](int period, const ValueColumn &column) {
        const Fixed before = row.value(period, column.column);
        const double times = column.role == Role::Quantity ? factor : 1 / factor;
        const double after = double(before.raw()) * times;
        return std::abs(std::round(after) - after) > std::abs(after) / 1000;
    };
    for (const ValueColumn &column : row.rowClass().columns) {
        if (column.real || (column.role != Role::Quantity && column.role != Role::Price))
            continue;
        for (int period = column.firstPeriod; period <= row.lastPeriod(); ++period) {
            if (isLost(period, column))
                return true;
        }
    }
    return std::ranges::any_of(row.branches(),
        [factor](const TItemStub *branch) { return losesDigits(static_cast<const TVyrItem &>(*branch), factor); });
}

} // namespace

Section unitSection(UnitOfNew choice) { return std::make_shared<UnitSection>(choice); }

std::optional<double> changeUnit(IShell &shell, const TVyrItem &row, const QString &name, int unit)
{
    const int before = row.GetUnitCode();
    if (before <= 0 || unit <= 0 || unit == before)
        return 0;
    const bool isGroup = !row.branches().empty();
    const double factor = unitsGuide().GetConversionFactor(before, unit);
    if (factor == 0) {
        const QString warning = u"Изменение единицы измерения может привести к некорректности количественных и ценовых "
                                "показателей %1. Продолжить?"_s;
        const QString whose = isGroup ? u"для данной статьи и ее подстатей"_s : u"для данной статьи"_s;
        return shell.ConfirmOkCancel(warning.arg(whose)) ? std::optional(0.0) : std::nullopt;
    }
    const QString question = isGroup
        ? u"Единица измерения статьи \"%1\" изменена. Единица измерения будет также изменена для всех дочерних статей. "
          "Осуществить пересчет количественных и ценовых данных для данной статьи и ее подстатей? \n%2"_s
        : u"Единица измерения для статьи \"%1\" изменена, осуществить пересчет количественных и ценовых данных? \n%2"_s;
    const Answer answer = shell.ConfirmYesNoCancel(question.arg(
        name, u"Если Вы ответите \"Нет\", это может привести к некорректности значений этих показателей."_s));
    if (answer == Answer::Cancel)
        return std::nullopt;
    if (answer != Answer::Yes)
        return 0;
    const QString warning = u"В новой единице измерения количество или цена по статье \"%1\" слишком малы: они будут "
                            "округлены, и ранее введенные данные будут потеряны. Продолжить?"_s;
    return !losesDigits(row, factor) || shell.WarningOkCancel(warning.arg(name)) ? std::optional(factor) : std::nullopt;
}
