#pragma once

#include "ui/views/TableSpec.h"

// The windows of taxes, other income and expenses, and the use of profit.
void registerTaxViews();

void registerTaxesForm();
void registerContributionsForm();
void registerBudgetSplitForm();
void registerOilSectionsForm();
void registerFarmTaxForm();
void registerVatCorrectionForm();
void registerOtherActivityForms();

// A column that shows the rates of taxes as per cent, and their other values as they are.
SubColumn withRatesInPercent(SubColumn column);

bool isEnteredAmount(const TVyrItem &row, const Cell &cell); // neither a sum nor filled by the program
