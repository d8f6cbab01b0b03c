#pragma once

#include <QString>

// A text whose characters can all stand in each kind of document: the old codes 19, 20 and 21 become the characters
// they meant, every line end a line feed, and other control characters go.
QString readableText(const QString &text);
