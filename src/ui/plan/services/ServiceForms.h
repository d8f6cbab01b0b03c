#pragma once

// The windows of plans of services and of other activity.
void registerServiceViews();
