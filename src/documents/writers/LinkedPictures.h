#pragma once

#include <QStringList>

// The pictures that an RTF file keeps as files of their own beside it: report_001.png, report_002.png, ...
// Those of a new version get free numbers. They go again unless the new version takes the place of the old one.
class LinkedPictures {
public:
    explicit LinkedPictures(const QString &document);
    ~LinkedPictures();
    Q_DISABLE_COPY_MOVE(LinkedPictures)

    QString add(const QByteArray &png); // answers the file's name
    void keep(const QByteArray &replaced); // the document that is gone: its pictures go too

private:
    QString path(const QString &name) const;

    const QString m_folder, m_base;
    QStringList m_added;
};
