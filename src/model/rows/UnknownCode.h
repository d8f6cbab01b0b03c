#pragma once

#include <functional>

class TVyrItem;

// A row answers 0 to a value code that its class doesn't know, so a line with such a code would stay blank forever.
// Tests listen here to find those. An override of GetData passes on to its base what it doesn't know.
inline std::function<void(const TVyrItem &row)> onUnknownCode;
