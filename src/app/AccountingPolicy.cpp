#include "AccountingPolicy.h"

#include "model/variant/Project.h"

using namespace Qt::StringLiterals;

AccountingPolicy::AccountingPolicy(const TProject &project, QWidget *parent) :
    Dialog(u"Настройка элементов учетной политики"_s, parent),
    m_costSharing(project.GetCostSharing()),
    m_propertyTax(project.GetOption200()),
    m_landTax(project.GetOption199())
{
    Fields *f = addFields();
    if (m_costSharing) { // a variant of trade has no indirect costs
        f->heading(u"Способ распределения косвенных затрат"_s);
        f->radios(m_costSharing,
            {{1, u"пропорционально прямым &материальным затратам"_s},
                {2, u"пропорционально прямым затратам на оплату &труда"_s},
                {3, u"пропорционально &всем прямым затратам"_s},
                {4, u"пропорционально выручке от реализации (&стоимость)"_s},
                {5, u"пропорционально выручке от реализации (&цена)"_s},
                {6, u"пропорционально &объему произведенной продукции"_s}});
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
