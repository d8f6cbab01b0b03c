#pragma once

#include <QComboBox>

// A combo box with a scrolling list. The popup of most styles would cover the screen with ten years of months.
class ChoiceBox final : public QComboBox {
public:
    ChoiceBox()
    {
        setStyleSheet(QStringLiteral("combobox-popup: 0"));
        setMaxVisibleItems(24);
    }
};
