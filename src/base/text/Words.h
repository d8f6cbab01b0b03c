#pragma once

#include <QString>

// The words of a text, joined by single blanks, as long as they fit; signs between words are dropped.
// The last blank isn't counted, so the result may be one character longer than the width.
QString JoinWordsToWidth(const QString &text, int width);

QString CollapseSpaces(const QString &text); // trimmed; of blanks in a row the first one stays, be it breaking or not

// The form of a Russian noun that follows a number: 1 год, 2 года, 5 лет.
QString pluralForm(int number, const QString &one, const QString &few, const QString &many);
