#pragma once

#include <QComboBox>

// Opens a list that scrolls. The menu that most styles open instead covers the screen with ten years of months.
class ChoiceBox final : public QComboBox {
public:
    ChoiceBox()
    {
        setStyleSheet(QStringLiteral("combobox-popup: 0"));
        setMaxVisibleItems(24);
    }
};
