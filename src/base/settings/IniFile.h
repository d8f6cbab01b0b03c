#pragma once

#include <QStringList>

#include <functional>
#include <optional>

// A settings file: sections of name=value lines in code page 1251. Names are case-insensitive, and unknown lines are
// preserved. Use an object for one read or write only, since other code uses the same files.
class IniFile {
public:
    explicit IniFile(QString path); // a file that is missing or can't be read counts as empty
    void save(); // throws Error; the old file stays

    QStringList sections() const;
    QStringList names(const QString &section) const;

    std::optional<QString> find(const QString &section, const QString &name) const;
    QString text(const QString &section, const QString &name, const QString &otherwise = {}) const;
    int integer(const QString &section, const QString &name, int otherwise = 0) const;
    double real(const QString &section, const QString &name, double otherwise = 0) const; // with a point or a comma
    bool boolean(const QString &section, const QString &name, bool otherwise = false) const;

    // A value with characters outside the code page removes the setting instead.
    void set(const QString &section, const QString &name, const QString &value);
    // Deleted: the pointer would convert to bool.
    void set(const QString &section, const QString &name, const char16_t *value) = delete;
    void set(const QString &section, const QString &name, int value) { set(section, name, QString::number(value)); }
    void set(const QString &section, const QString &name, double value)
    {
        set(section, name, QString::number(value, 'g', 15));
    }
    void set(const QString &section, const QString &name, bool value) { set(section, name, int(value)); }
    void remove(const QString &section, const QString &name);
    void removeSection(const QString &section);

private:
    struct Range {
        qsizetype begin, end; // lines behind the heading
    };
    std::optional<Range> range(const QString &section) const;
    qsizetype lineOf(const QString &section, const QString &name) const; // -1: there is none

    QString m_path;
    QStringList m_lines;
    bool m_changed = false, m_unreadable = false;
};

// Opens a settings file, calls `write` and saves. A failure is only logged.
void storeSettings(const QString &path, const std::function<void(IniFile &)> &write);
