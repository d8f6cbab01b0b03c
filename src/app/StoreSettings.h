#pragma once

#include "base/IniFile.h"

#include <functional>

// Writes into the program's settings. What can't be kept is worth no message.
void storeSettings(const std::function<void(IniFile &)> &write);
