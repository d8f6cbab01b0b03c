#include "LinkedPictures.h"

#include "RtfTables.h"

#include "base/files/SafeFile.h"

#include <QDir>
#include <QFileInfo>
#include <QRegularExpression>

LinkedPictures::LinkedPictures(const QString &document) :
    m_folder(QFileInfo(document).path()), m_base(QFileInfo(document).completeBaseName())
{
}

LinkedPictures::~LinkedPictures()
{
    for (const QString &name : std::as_const(m_added))
        QFile::remove(path(name));
}

QString LinkedPictures::path(const QString &name) const { return QDir(m_folder).filePath(name); }

QString LinkedPictures::add(const QByteArray &png)
{
    for (int number = 1;; ++number) {
        const QString name = QStringLiteral("%1_%2.png").arg(m_base, QString::number(number).rightJustified(3, u'0'));
        if (QFile::exists(path(name)))
            continue;
        SafeFile::replace(path(name), png);
        m_added << name;
        return name;
    }
}

void LinkedPictures::keep(const QByteArray &replaced)
{
    m_added.clear();
    const QString pattern = QRegularExpression::escape(QString::fromLatin1("INCLUDEPICTURE \"" + rtfText(m_base) + '_'))
        + QStringLiteral("(\\d{3,})\\.png\"");
    for (QRegularExpressionMatchIterator link = QRegularExpression(pattern).globalMatch(QString::fromLatin1(replaced));
        link.hasNext();)
        QFile::remove(path(QStringLiteral("%1_%2.png").arg(m_base, link.next().captured(1))));
}
