#pragma once

#include "ProjectDescription.h"

#include <vector>

// The folder in which variants are kept, a file for each, with the documents attached to them.
class VariantFolder {
public:
    struct Entry {
        int varNum = 0;
        TProjectDescription description = {};
        bool readable = false; // else the file is damaged or too new
    };

    explicit VariantFolder(QString path) : m_path(std::move(path)) {}

    QString fileName(int varNum) const;     // 000042.var
    std::vector<Entry> list() const;        // by number; only the heads are read
    int nextNumber() const;
    void remove(int varNum);                // the file and its document

    QString document(int varNum) const;     // full path; empty: there is none
    void setDocument(int varNum, const QString &path);
    QString documentFolder() const;

private:
    QString m_path;
};
