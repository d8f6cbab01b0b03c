#pragma once

#include "tools/SourceTable.h"

// The forecast balance follows from a plan by double entry. A posting is an amount, a debited and a credited line: an
// asset grows by its debits, any other line by its credits.

// By the ident of a line: the terms that its postings add to its plan formula.
using Postings = QMap<int, QString>;

// `lines` are those of the forecast balance. Throws Error for a posting to a line that is worked out from others.
Postings readPostings(const SourceTable &table, const SourceTable &lines);
