#pragma once

// The windows of planned products: output and sales, revenue, opening stocks, work in progress, semi-products.
void registerProductViews();
