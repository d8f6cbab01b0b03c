#include "UnitsGuideDlg.h"

#include "base/money/NumberText.h"
#include "widgets/GuideSearch.h"

#include <QLocale>
#include <QPushButton>

using namespace Qt::StringLiterals;

namespace {

const TUnitDef undefined{.title = u" --- не определена ---"_s};

QString factorText(const TUnitDef &unit)
{
    return unit.code < 0 ? QString()
                         : QString::number(unit.factor, 'f', QLocale::FloatingPointShortest)
                               .replace(u'.', NumberText::separators().decimal);
}

} // namespace

UnitsGuideDlg::UnitsGuideDlg(const TUnitsGuideDrv &guide, QWidget *parent, bool chooses, int only) :
    Dialog(u"Единицы измерения"_s, parent),
    m_chooses(chooses),
    m_list(new ListView({{u"Единица измерения"_s}, {u"Обозначение"_s, u"Обозначение___"_s}, {u"Код"_s, u"00000"_s},
        {u"Коэффициент"_s, u"0000000000000000"_s, Qt::AlignRight}}))
{
    std::vector<ListView::Row> rows;
    const auto addUnit = [&](const TUnitDef &unit, int group) {
        m_rows.push_back(&unit);
        rows.push_back({{unit.title.trimmed(), unit.shortTitle, unit.code < 0 ? QString() : QString::number(unit.code),
                            factorText(unit)},
            group});
    };
    if (chooses)
        addUnit(undefined, -1);
    for (int group = 0; group < int(guide.groups().size()); ++group) {
        const int groupRow = int(rows.size());
        for (const TUnitDef &unit : guide.units()) {
            if (unit.group != group || (only != 0 && unit.code != only))
                continue;
            if (int(rows.size()) == groupRow) {
                m_rows.push_back(nullptr);
                rows.push_back({{guide.groups()[std::size_t(group)]}});
            }
            addUnit(unit, groupRow);
        }
    }
    auto *search = new GuideSearch(*m_list, u"Units"_s, [this](int row) {
        const TUnitDef *unit = m_rows[std::size_t(row)];
        return unit ? GuideSearch::Entry{QString::number(unit->code), {unit->title, unit->shortTitle}}
                    : GuideSearch::Entry();
    });
    connect(this, &QDialog::finished, search, &GuideSearch::remember);
    addFields()->add(u"&Найти:"_s, search);
    add(m_list);
    m_list->setRows(rows);
    m_list->expandAll();
    if (chooses) {
        follow(m_list);
    } else {
        okButton->hide();
        cancelButton->setText(u"&Закрыть"_s);
    }
    resize(680, 560);
}

const TUnitDef *UnitsGuideDlg::current() const
{
    return m_list->current() < 0 ? nullptr : m_rows[std::size_t(m_list->current())];
}

void UnitsGuideDlg::setCurrent(int code)
{
    const auto found =
        std::find_if(m_rows.begin(), m_rows.end(), [&](const TUnitDef *unit) { return unit && unit->code == code; });
    m_list->setCurrent(found == m_rows.end() ? 0 : int(found - m_rows.begin()));
}

void UnitsGuideDlg::updateControls() { okButton->setEnabled(m_chooses && current()); }

void UnitsGuideDlg::ShowGuide(const TUnitsGuideDrv &guide, QWidget *parent)
{
    UnitsGuideDlg dialog(guide, parent, false, 0);
    dialog.setCurrent(-1);
    dialog.run();
}

bool UnitsGuideDlg::SelectUnit(const TUnitsGuideDrv &guide, TUnitDef &unit, QWidget *parent, int only)
{
    UnitsGuideDlg dialog(guide, parent, true, only);
    dialog.setCurrent(unit.code);
    if (!dialog.run())
        return false;
    unit = *dialog.current();
    return true;
}
