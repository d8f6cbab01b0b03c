#include "VariantList.h"

#include "MainPlanForm.h"
#include "VariantCommands.h"
#include "VariantText.h"

#include "base/text/TextOrder.h"
#include "model/session/ProjectManager.h"
#include "widgets/MsgUtils.h"

#include <QLineEdit>
#include <QPushButton>

using namespace Qt::StringLiterals;

namespace {

QStringList cellsOf(const VariantFolder::Entry &entry)
{
    if (!entry.head)
        return {entry.whyNot, u"%1"_s.arg(entry.varNum, 6, 10, QChar(u'0')), {}, {}, {}};
    const TProjectDescription &variant = entry.head->description;
    return {variant.entName, variant.prjName, VariantText::kind(variant), Activity::name(variant.entType),
        VariantText::periods(variant)};
}

} // namespace

VariantList::VariantList(TMainPlanForm &form) :
    Dialog(u"Варианты"_s, &form),
    m_form(form),
    m_manager(form.manager()),
    m_list(new ListView({{u"Предприятие"_s}, {u"Вариант"_s, u"нннннннннн ннннннннннн"_s}, {u"Вид"_s, u"План "_s},
        {u"Деятельность"_s, u"Сельское хозяйство "_s}, {u"Период"_s, u"сентябрь 2010 г. - сентябрь 2010 г."_s}}))
{
    QLineEdit *search = m_list->addSearch([this](int row, const QString &sought) {
        return cellsOf(m_variants[std::size_t(row)]).join(u' ').contains(sought, Qt::CaseInsensitive);
    });
    addFields()->add(u"&Найти:"_s, search);
    add(m_list);
    okButton->setText(u"&Открыть"_s);
    cancelButton->setText(u"&Закрыть"_s);
    m_delete = addButton(u"&Удалить..."_s, u"Удалить вариант со всеми его данными"_s, [this] { remove(); });
    addButton(u"&Предприятия..."_s, u"Открыть список предприятий"_s, [this] {
        RunEnterpriseManager(m_form);
        list();
    });
    list();
    if (const TProject *project = m_manager.GetCurrentProject(); project && project->varNum) {
        const auto found = std::find_if(
            m_variants.begin(), m_variants.end(), [&](const auto &v) { return v.varNum == *project->varNum; });
        if (found != m_variants.end())
            m_list->setCurrent(int(found - m_variants.begin()));
    }
    follow(m_list);
    resize(900, 480);
}

const VariantFolder::Entry *VariantList::current() const
{
    return m_list->current() < 0 ? nullptr : &m_variants[std::size_t(m_list->current())];
}

void VariantList::list()
{
    const int row = std::max(m_list->current(), 0);
    m_variants = m_manager.Variants().list();
    std::stable_sort(m_variants.begin(), m_variants.end(), [](const auto &a, const auto &b) { // unreadable files last
        return a.head && (!b.head || compareTexts(a.head->description.entName, b.head->description.entName) < 0);
    });
    std::vector<ListView::Row> rows;
    for (const VariantFolder::Entry &entry : m_variants)
        rows.push_back({cellsOf(entry)});
    m_list->setRows(rows);
    m_list->setCurrentNear(row);
}

void VariantList::remove()
{
    const QStringList cells = cellsOf(*current());
    if (ConfirmLoss(u"Удалить вариант \"%1: %2\" со всеми его данными?"_s.arg(cells[0], cells[1]))
        && m_manager.DeleteVariant(current()->varNum))
        list();
}

void VariantList::updateControls()
{
    m_delete->setEnabled(current());
    okButton->setEnabled(current() && current()->head);
}
