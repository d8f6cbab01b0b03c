#pragma once

void registerAssetViews(); // the windows of fixed assets, of investments and of the own means that pay for them
