#pragma once

#include "Output.h"

#include <QString>

// Replaces a document atomically. Both functions throw ERTFException with the reason.
void checkReplaceable(const QString &file); // it is read-only, or another program has it open
void replaceDocument(const QString &file, const std::function<void(const Sink &)> &write);
