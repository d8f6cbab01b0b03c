#pragma once

#include "Output.h"

#include <QString>

// A document takes the place of another one whole or not at all. Both say why not: ERTFException.
void checkReplaceable(const QString &file); // it is read-only, or another program has it open
void replaceDocument(const QString &file, const std::function<void(const Sink &)> &write);
