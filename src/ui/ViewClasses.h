#pragma once

void registerViews(); // the data windows under their kinds; once, before the first variant
