#pragma once

#include "base/periods/DateManager.h"
#include "widgets/Fields.h"

// What the wizard's lists offer. Where a variant already has another value, that one is offered too.
namespace VariantLists {

using Options = QList<Fields::Option>;

Options activities(bool isFact, int current);
Options intervals();
Options currencies(int current);
Options scales();

enum class Case { From, To }; // "с января", "по январь"
Options periods(PeriodKind kind, Case grammar); // of one year, by the months that they begin with; none for whole years

} // namespace VariantLists
