#include "TextOrder.h"

#include <QCollator>

int compareTexts(QStringView one, QStringView other)
{
    static const QCollator order = [] {
        QCollator russian(QLocale(QLocale::Russian, QLocale::Russia));
        russian.setCaseSensitivity(Qt::CaseInsensitive);
        return russian;
    }();
    return order.compare(one, other);
}
