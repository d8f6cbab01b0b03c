#pragma once

void registerLoanViews(); // the windows of loans and leasing
