#pragma once

// The windows of customers, suppliers, payment terms and opening debts.
void registerPartnerViews();

// Parts of that, each in a file of its own
void registerPayViews();
void registerDebtViews();
void registerPaymentTermsView();
