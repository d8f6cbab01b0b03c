#include "TaxViews.h"

#include "model/names/CostRows.h"
#include "model/plan/taxes/MineralTaxItems.h"
#include "model/session/ViewKinds.h"
#include "model/variant/Project.h"
#include "ui/economy/IOEcoForm.h"
#include "ui/economy/RowCommands.h"

#include <QPushButton>

using namespace Qt::StringLiterals;

namespace {

// Asks for the name of a section, which no other section of its field may have.
class TOilSectionDlg final : public Dialog {
public:
    TOilSectionDlg(const QString &caption, const TOilTaxItem &field, const QString &name, QWidget *window) :
        Dialog(caption, window), m_field(field), m_oldName(name), m_name(name)
    {
        constexpr int LongestName = 79;
        Fields *fields = addFields();
        fields->shown(u"Название полезного ископаемого:"_s, field.GetName());
        m_edit = fields->text(u"Название &участка добычи:"_s, m_name, LongestName);
    }

    QString name() const { return m_name.trimmed(); }

protected:
    void updateControls() override { okButton->setEnabled(!name().isEmpty() && name() != m_oldName); }

    bool mayClose(bool confirmed) override
    {
        const bool isTaken = std::ranges::count(m_field.sections(), name(), &TOilSectionItem::GetName) > 0;
        return !confirmed || !isTaken || refuse(m_edit, u"Участок с таким названием уже существует."_s);
    }

private:
    const TOilTaxItem &m_field;
    const QString m_oldName;
    QString m_name;
    QWidget *m_edit;
};

// The sections of each oil field: how far they are exhausted, and what they yield.
class TOilSectionsForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        const auto sectionName = [](const TVyrItem &row, int) { return isSection(row) ? row.GetName() : QString(); };
        const auto depletion = [](const TVyrItem &row) {
            return isSection(row) ? int(TOilSectionItem::Depletion) : Cell::Name;
        };
        const auto production = [](const TVyrItem &row) {
            return isSection(row) ? int(TOilSectionItem::Production) : int(TaxCode::Base);
        };

        TableSpec t{.family = Family::Costs, .nameCaption = u"Вид полезного ископаемого"_s};
        if (TVyrItem *total = c.project.findRow(CostRow::MineralTax))
            t.rows = {{.from = total, .below = fieldsAndSections}};
        t.leading = {
            {.caption = u"Участки добычи нефти"_s, .values = Texts{sectionName}, .longest = u"Участки добычи нефти"_s}};
        t.columns = {{.caption = u"Коэффициент выработанности"_s, .code = depletion, .longest = u"выработанности"_s},
            {u"Количество добытой нефти"_s, production}};
        t.look = [](const TVyrItem &row, const Cell &) {
            return isSection(row) ? RowLook() : plainOrHeading(row, true);
        };
        t.menu = sectionCommands() << gap() << copiesRow() << clearsRow() << copiesPeriod();
        t.exported.widths = {45, 45};
        return t;
    }

private:
    static bool isSection(const TVyrItem &row) { return dynamic_cast<const TOilSectionItem *>(&row) != nullptr; }

    static std::vector<TVyrItem *> fieldsAndSections(const TVyrItem &total)
    {
        std::vector<TVyrItem *> rows;
        for (TVyrItem *tax : total.branches()) {
            if (const auto *field = dynamic_cast<const TOilTaxItem *>(tax)) {
                rows.push_back(tax);
                rows.insert(rows.end(), field->sections().begin(), field->sections().end());
            }
        }
        return rows;
    }

    static QList<ViewButton> sectionCommands()
    {
        const auto anyRow = [](const TVyrItem &) { return true; };
        const auto canGo = [](const TVyrItem &row) { return isSection(row) && row.CanDelete(); };
        return {
            command(u"Переименование участка ..."_s, &TOilSectionsForm::RenameCurrentItem, changesRowThat(isSection),
                Qt::CTRL | Qt::Key_E),
            command(u"Добавление участка ..."_s, &TOilSectionsForm::InsertNewItem, changesRowThat(anyRow),
                Qt::CTRL | Qt::Key_Insert),
            {.text = u"Удаление участка ..."_s,
                .run = DeleteCurrentItem,
                .enabled = changesRowThat(canGo),
                .keys = Qt::CTRL | Qt::Key_Delete},
        };
    }

    static TOilTaxItem &fieldOf(TVyrItem &row)
    {
        const auto *section = dynamic_cast<const TOilSectionItem *>(&row);
        return section ? *section->field() : static_cast<TOilTaxItem &>(row);
    }

    void InsertNewItem()
    {
        TVyrItem &before = *rowsBeforeNew(isSection).first;
        TOilSectionDlg dialog(u"Добавление участка"_s, fieldOf(before), {}, this);
        if (!dialog.run())
            return;
        TVyrItem *section = nullptr;
        GetProject().command([&] { section = &fieldOf(before).addSection(dialog.name(), &before); });
        showNewRow(*this, *section);
    }

    void RenameCurrentItem()
    {
        TOilSectionDlg dialog(u"Переименование участка"_s, fieldOf(*currentRow()), currentRow()->GetName(), this);
        if (dialog.run())
            GetProject().command([&] { currentRow()->SetName(dialog.name()); });
    }
};

} // namespace

void registerOilSectionsForm() { RegisterViewClass<TOilSectionsForm>(View::OilSections); }
