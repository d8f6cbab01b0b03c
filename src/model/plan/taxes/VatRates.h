#pragma once

#include "model/rows/VyrItem.h"

// The two general rates of VAT, on sales and on resources. Products, services, goods and materials have rates of their
// own, which go along with the general one while they are the same.
bool isGeneralVatRate(const TVyrItem &tax);
bool takesVatRate(const TVyrItem &tax); // goods have one for sale and purchase, that on sales
void passVatRateOn(const TVyrItem &tax, Fixed before); // per cent
