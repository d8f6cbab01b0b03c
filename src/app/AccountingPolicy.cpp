#include "AccountingPolicy.h"

#include "model/economy/expenses/SharedCosts.h"
#include "model/variant/Project.h"

#include <QAbstractButton>
#include <QButtonGroup>

using namespace Qt::StringLiterals;

namespace {

constexpr std::pair<int, const char16_t *> sharingMethods[] = {
    {CostSharing::Materials, u"пропорционально прямым &материальным затратам"},
    {CostSharing::Wages, u"пропорционально прямым затратам на оплату &труда"},
    {CostSharing::DirectCosts, u"пропорционально &всем прямым затратам"},
    {CostSharing::Revenue, u"пропорционально выручке от реализации (&стоимость)"},
    {CostSharing::OutputAtPrice, u"пропорционально выручке от реализации (&цена)"},
    {CostSharing::Output, u"пропорционально &объему произведенной продукции"},
};

} // namespace

AccountingPolicy::AccountingPolicy(const TProject &project, QWidget *parent) :
    Dialog(u"Настройка элементов учетной политики"_s, parent),
    m_costSharing(project.GetCostSharing()),
    m_propertyTax(project.GetOption200()),
    m_landTax(project.GetOption199())
{
    Fields *f = addFields();
    QList<Fields::Option> offered;
    for (const auto &[method, caption] : sharingMethods) {
        if (project.knowsCostSharing(method))
            offered.append({method, QString::fromUtf16(caption)});
    }
    if (!offered.isEmpty()) { // a variant of trade has no indirect costs
        f->heading(u"Способ распределения косвенных затрат"_s);
        const QButtonGroup &choice = *f->radios(m_costSharing, offered);
        for (const Fields::Option &way : offered)
            choice.button(way.id)->setEnabled(way.id == m_costSharing || canShareCostsBy(project, way.id));
    }
    f->heading(u"Относить на расходы по обычным видам деятельности"_s);
    f->check(u"&налог на имущество"_s, m_propertyTax);
    f->check(u"&земельный налог"_s, m_landTax);
}

void AccountingPolicy::store(TProject &project) const
{
    project.command([&] {
        project.SetCostSharing(m_costSharing);
        project.SetOption200(m_propertyTax);
        project.SetOption199(m_landTax);
    });
}
