#pragma once

// The windows of a plan of trade. That of the losses also serves fact variants.
void registerTradeViews();
