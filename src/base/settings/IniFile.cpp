#include "IniFile.h"

#include "base/Error.h"
#include "base/files/SafeFile.h"
#include "base/text/Cp1251.h"

#include <QFile>
#include <QRegularExpression>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

bool same(QStringView a, QStringView b) { return a.compare(b, Qt::CaseInsensitive) == 0; }

std::optional<QString> heading(QStringView line)
{
    line = line.trimmed();
    if (!line.startsWith(u'[') || !line.endsWith(u']'))
        return std::nullopt;
    return line.sliced(1, line.size() - 2).toString();
}

// Empty for a comment and for what is no setting.
QStringView nameIn(QStringView line)
{
    const qsizetype equals = line.indexOf(u'=');
    const QStringView name = equals < 0 ? QStringView() : line.first(equals).trimmed();
    return name.startsWith(u';') ? QStringView() : name;
}

bool quoted(const QString &value)
{
    return value.size() >= 2 && (value[0] == u'"' || value[0] == u'\'') && value.front() == value.back();
}

} // namespace

IniFile::IniFile(QString path) : m_path(std::move(path))
{
    if (!QFile::exists(m_path))
        return;
    static const QRegularExpression lineEnd(u"\r\n|\r|\n"_s);
    try {
        m_lines = Cp1251::decode(SafeFile::read(m_path)).split(lineEnd);
    } catch (const Error &) {
        m_unreadable = true;
    }
    while (!m_lines.isEmpty() && m_lines.last().isEmpty())
        m_lines.removeLast();
}

void IniFile::save()
{
    if (!m_changed)
        return;
    if (m_unreadable) // else the settings that it holds would be lost
        throw Error(u"Ошибка открытия файла: %1"_s.arg(m_path));
    QString text;
    for (const QString &line : m_lines)
        text += line + u"\r\n"_s;
    SafeFile::replace(m_path, Cp1251::encode(text).value()); // set lets in nothing else
    m_changed = false;
}

QStringList IniFile::sections() const
{
    QStringList sections;
    for (const QString &line : m_lines) {
        if (const std::optional<QString> section = heading(line);
            section && !sections.contains(*section, Qt::CaseInsensitive))
            sections << *section;
    }
    return sections;
}

QStringList IniFile::names(const QString &section) const
{
    QStringList names;
    if (const std::optional<Range> lines = range(section)) {
        for (qsizetype i = lines->begin; i < lines->end; ++i) {
            if (const QStringView name = nameIn(m_lines[i]); !name.isEmpty())
                names << name.toString();
        }
    }
    return names;
}

std::optional<IniFile::Range> IniFile::range(const QString &section) const
{
    const auto isHeading = [](const QString &line) { return heading(line).has_value(); };
    const auto start = std::find_if(m_lines.begin(), m_lines.end(), [&](const QString &line) {
        const std::optional<QString> name = heading(line);
        return name && same(*name, section);
    });
    if (start == m_lines.end())
        return std::nullopt;
    const auto end = std::find_if(start + 1, m_lines.end(), isHeading);
    return Range{start + 1 - m_lines.begin(), end - m_lines.begin()};
}

qsizetype IniFile::lineOf(const QString &section, const QString &name) const
{
    if (const std::optional<Range> lines = range(section)) {
        for (qsizetype i = lines->begin; i < lines->end; ++i) {
            if (same(nameIn(m_lines[i]), name))
                return i;
        }
    }
    return -1;
}

std::optional<QString> IniFile::find(const QString &section, const QString &name) const
{
    const qsizetype line = lineOf(section, name);
    if (line < 0)
        return std::nullopt;
    const QString value = m_lines[line].sliced(m_lines[line].indexOf(u'=') + 1).trimmed();
    return quoted(value) ? value.sliced(1, value.size() - 2) : value;
}

QString IniFile::text(const QString &section, const QString &name, const QString &otherwise) const
{
    return find(section, name).value_or(otherwise);
}

int IniFile::integer(const QString &section, const QString &name, int otherwise) const
{
    bool ok = false;
    const int value = text(section, name).toInt(&ok);
    return ok ? value : otherwise;
}

double IniFile::real(const QString &section, const QString &name, double otherwise) const
{
    bool ok = false;
    const double value = text(section, name).replace(u',', u'.').toDouble(&ok);
    return ok ? value : otherwise;
}

bool IniFile::boolean(const QString &section, const QString &name, bool otherwise) const
{
    return integer(section, name, otherwise) != 0;
}

void IniFile::set(const QString &section, const QString &name, const QString &value)
{
    static const QRegularExpression lineEnd(u"[\r\n]+"_s);
    QString kept = value;
    kept.replace(lineEnd, u" "_s);
    if (!Cp1251::encode(section + name + kept))
        return remove(section, name);
    if (kept != kept.trimmed() || quoted(kept)) // reading takes off one pair of quotes, and blanks only outside them
        kept = u'"' + kept + u'"';
    const QString line = name + u'=' + kept;

    const qsizetype present = lineOf(section, name);
    if (present >= 0) {
        if (m_lines[present] == line)
            return;
        m_lines[present] = line;
    } else {
        if (!range(section)) {
            if (!m_lines.isEmpty())
                m_lines << QString();
            m_lines << u'[' + section + u']';
        }
        const Range lines = *range(section);
        qsizetype end = lines.end;
        while (end > lines.begin && m_lines[end - 1].trimmed().isEmpty())
            --end;
        m_lines.insert(end, line);
    }
    m_changed = true;
}

void IniFile::remove(const QString &section, const QString &name)
{
    if (const qsizetype line = lineOf(section, name); line >= 0) {
        m_lines.removeAt(line);
        m_changed = true;
    }
}

void IniFile::removeSection(const QString &section)
{
    while (const std::optional<Range> lines = range(section)) {
        m_lines.remove(lines->begin - 1, lines->end - lines->begin + 1);
        m_changed = true;
    }
}

void storeSettings(const QString &path, const std::function<void(IniFile &)> &write)
{
    try {
        IniFile settings(path);
        write(settings);
        settings.save();
    } catch (const Error &error) {
        qWarning("%s", error.what());
    }
}
