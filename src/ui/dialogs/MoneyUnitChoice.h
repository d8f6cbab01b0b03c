#pragma once

#include "base/money/Currency.h"
#include "widgets/Fields.h"

// Two lists in a dialog: the currency and the scale of an agreement, or of a counterparty. No exchange rates are known,
// so the only currency to choose is the variant's. Another one, from a file, is offered as long as it is in use.
class MoneyUnitChoice {
public:
    MoneyUnitChoice(const MoneyUnit &unit, int variantsCurrency);

    void addTo(Fields &fields);
    void lock(); // an agreement keeps the unit that it was made with
    MoneyUnit unit() const;

private:
    const int m_variantsCurrency;
    int m_currency, m_scale = 0;
    std::vector<QComboBox *> m_boxes;
};
