#pragma once

#include <QString>

// What XML and HTML share.
QByteArray escaped(const QString &text); // UTF-8; for texts and for values between double quotes
QByteArray colorDigits(quint32 color); // "FF0000" for red
