#pragma once

#include "IniFile.h"

#include <QDateTime>

// Typed values under keys such as "SETTINGS\Word Margins". Older versions kept all settings this way; the display
// precision still is.
class TVyrRegIniFile {
public:
    enum class Type { Missing, Text, Integer, Binary };

    explicit TVyrRegIniFile(const QString &path) : m_file(path) { }
    void save() { m_file.save(); }

    bool keyExists(const QString &key) const; // also when it holds only other keys
    QStringList keysBelow(const QString &key) const; // the next level; names without the key's own
    QStringList names(const QString &key) const { return m_file.names(key); }

    // A value of another type counts as missing.
    Type ValueType(const QString &key, const QString &name) const;
    QString ReadStringDef(const QString &key, const QString &name, const QString &otherwise = {}) const;
    int ReadIntegerDef(const QString &key, const QString &name, int otherwise = 0) const;
    double ReadBinaryFloatDef(const QString &key, const QString &name, double otherwise = 0) const;
    QDateTime ReadTimeDef(const QString &key, const QString &name, const QDateTime &otherwise = {}) const;
    std::optional<QByteArray> ReadBinary(const QString &key, const QString &name) const;

    void WriteString(const QString &key, const QString &name, const QString &value);
    void WriteInteger(const QString &key, const QString &name, int value);
    void WriteBinary(const QString &key, const QString &name, const QByteArray &value);

    void deleteKey(const QString &key); // with those below it

private:
    std::optional<QString> read(const QString &key, const QString &name, Type type) const;

    IniFile m_file; // a section a key; each value begins with its type
};
