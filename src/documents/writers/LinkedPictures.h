#pragma once

#include <QStringList>

// The pictures that an RTF file links to, as files beside it: report_001.png, report_002.png, ... A new version gets
// unused numbers; its files are deleted again unless it replaces the old document.
class LinkedPictures {
public:
    explicit LinkedPictures(const QString &document);
    ~LinkedPictures();
    Q_DISABLE_COPY_MOVE(LinkedPictures)

    QString add(const QByteArray &png); // answers the file's name
    void keep(const QByteArray &replaced); // deletes the pictures of the replaced document

private:
    QString path(const QString &name) const;

    const QString m_folder, m_base;
    QStringList m_added;
};
