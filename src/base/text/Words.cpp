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
