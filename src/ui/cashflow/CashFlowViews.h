#pragma once

void registerCashFlowViews();
