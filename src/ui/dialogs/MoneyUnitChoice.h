#pragma once

#include "base/money/Currency.h"
#include "widgets/Fields.h"

// Two lists in a dialog: the currency and the scale of an agreement, or of a counterparty.
class MoneyUnitChoice {
public:
    explicit MoneyUnitChoice(const MoneyUnit &unit);

    void addTo(Fields &fields);
    void lock(); // an agreement keeps the unit that it was made with
    MoneyUnit unit() const;

private:
    int m_currency, m_scale = 0;
    std::vector<QComboBox *> m_boxes;
};
