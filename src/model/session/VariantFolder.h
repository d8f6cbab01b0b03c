#pragma once

#include "base/files/TextTable.h"
#include "model/variant/Project.h"

// The folder in which variants are kept, a file for each, with the documents attached to them.
class VariantFolder {
public:
    struct Entry {
        int varNum;
        std::optional<TProject::Head> head; // none: the file can't be read
        QString whyNot = {};
    };

    explicit VariantFolder(QString path) : m_path(std::move(path)) { }

    QString fileName(int varNum) const; // 000042.var
    std::vector<Entry> list() const; // by number; enterprises have the names of the register; throws Error
    int nextNumber(int above = 0) const; // never the same twice, whoever asks: another program may have it open
    void remove(int varNum); // with its document; throws Error

    QString document(int varNum) const; // full path; empty: there is none
    QString whyNotDocument(const QString &path) const; // for the user; empty when it can be kept
    void setDocument(int varNum, const QString &path); // empty: none any more
    QString documentFolder() const; // made when it is missing

    // The register of enterprises
    std::optional<TextTable> enterprises() const; // none: it can't be read, as its own window tells the user
    bool hasEnterprise(int number) const; // one that can't be read may have it
    // Adds the enterprises of variants that the register lacks: as they were in `removed`, else as the variants know
    // them.
    void restoreEnterprises(const TextTable &removed = {}) const;

private:
    bool isPresent() const;
    std::vector<int> numbers() const;
    int highestGiven() const;
    QString storedName(const QString &document) const; // without the folder if that is its own
    void removeDocument(int varNum);
    void markGiven(int varNum) const;

    QString registerPath() const { return m_path + QStringLiteral("/LPerson.dbs"); }

    QString m_path;
};
