#pragma once

#include "ui/economy/RowCommands.h"

// Adding, changing and deleting planned goods. Their dialog asks for name, unit, VAT and excise.
RowCommands goodsCommands();
