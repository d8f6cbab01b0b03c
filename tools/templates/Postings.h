#pragma once

#include <QMap>
#include <QString>

// The forecast balance follows from a plan by double entry. A posting is an amount, a debited and a credited line: an
// asset grows by its debits, any other line by its credits.

// By the ident of a line: the terms that its postings add to its plan formula.
using Postings = QMap<int, QString>;

Postings readPostings(const QString &path); // throws Error
