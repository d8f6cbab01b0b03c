#include "Words.h"

#include <QRegularExpression>

QString JoinWordsToWidth(const QString &text, int width)
{
    static const QRegularExpression between(QStringLiteral("[ !#$&*,./:;?\\\\_|\u00a0№]+"));
    QString joined;
    for (const QString &word : text.split(between, Qt::SkipEmptyParts)) {
        if (joined.size() + word.size() > width)
            break;
        joined += joined.isEmpty() ? word : u' ' + word;
    }
    return joined;
}

QString CollapseSpaces(const QString &text)
{
    static const QRegularExpression blanks(QStringLiteral("([ \u00a0])[ \u00a0]+"));
    return text.trimmed().replace(blanks, QStringLiteral("\\1"));
}

QString pluralForm(int number, const QString &one, const QString &few, const QString &many)
{
    const int last = number % 10;
    if (number / 10 % 10 == 1 || last == 0 || last > 4)
        return many;
    return last == 1 ? one : few;
}
