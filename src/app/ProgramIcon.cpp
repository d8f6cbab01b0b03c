#include "ProgramIcon.h"

#include <QIcon>
#include <QPainter>
#include <QPixmap>

QIcon programIcon()
{
    constexpr QColor sheet(250, 250, 250), heading(31, 56, 100), figures(120, 140, 170);
    QIcon icon;
    for (int size : {16, 32, 64}) {
        QPixmap picture(size, size);
        picture.fill(Qt::transparent);
        QPainter painter(&picture);
        painter.scale(size / 16.0, size / 16.0); // drawn on a grid of 16
        painter.fillRect(2, 1, 12, 14, heading);
        painter.fillRect(3, 5, 10, 9, sheet);
        for (int row = 6; row < 13; row += 2) {
            painter.fillRect(4, row, 4, 1, figures);
            painter.fillRect(10, row, 2, 1, heading);
        }
        icon.addPixmap(picture);
    }
    return icon;
}
