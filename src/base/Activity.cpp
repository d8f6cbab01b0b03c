#include "Activity.h"

#include "base/libraries/ProjectCreateStruct.h"

int Activity::toStored(int kind)
{
    return kind == Other        ? int(ProjectCreateStruct::OtherActivity)
        : kind == SimplifiedTax ? int(ProjectCreateStruct::SimplifiedTaxation)
                                : kind;
}

int Activity::fromStored(int code)
{
    switch (code) {
    case ProjectCreateStruct::OtherActivity: return Other;
    case ProjectCreateStruct::SimplifiedTaxation: return SimplifiedTax;
    default: return code >= Mixed && code <= Other ? code : int(Mixed);
    }
}

QString Activity::name(int kind)
{
    switch (kind) {
    case Mixed: return QStringLiteral("Смешанная деятельность");
    case Production: return QStringLiteral("Производство");
    case Trade: return QStringLiteral("Торговля");
    case Services: return QStringLiteral("Услуги");
    case Agriculture: return QStringLiteral("Сельское хозяйство");
    case Other: return QStringLiteral("Прочая деятельность");
    case SimplifiedTax: return QStringLiteral("Упрощенная система налогообложения");
    default: return {};
    }
}

unsigned Activities::of(int kind, bool isFact)
{
    const bool isNamed =
        (kind >= Activity::Production && kind <= Activity::Agriculture) || (kind == Activity::SimplifiedTax && isFact);
    return isNamed ? 1u << kind : Other;
}
