#include "MoveRegistrySettings.h"

#include "SettingsFolder.h"
#include "VyrRegIniFile.h"
#include "base/money/Fixed.h"
#include "base/periods/DayNumber.h"

#include <QFile>

#include <cstring>
#include <span>

using namespace Qt::StringLiterals;

namespace {

enum class Binary { Real, Money, Date };

struct Move {
    const char16_t *key, *section;
    Binary binary = Binary::Real;
};

constexpr Move settingsMoves[] = {
    {u"SETTINGS", u"Enterprises"},
    {u"SETTINGS\\Directories", u"Directories"},
    {u"SETTINGS\\ProblemsView", u"ProblemsView"},
    {u"SETTINGS\\POSITION\\PRECISION_WND", u"POSITION_PRECISION_WND"},
    {u"SETTINGS\\Word Margins", u"Word Margins"},
    {u"UserForms", u"UserForms"},
    {u"Recommend", u"Recommend"},
    {u"BookImport", u"BookImport"},
    {u"LossLessGraphics", u"LossLessGraphics"},
};
constexpr Move monitoringMoves[] = {
    {u"CompEst\\PageProps", u"CompEst_PageProps", Binary::Money},
    {u"ComplexTune", u"ComplexTune"},
    {u"CompEst", u"CompEst"},
    {u"Rankings", u"Rankings"},
    {u"DataOnDate\\PageProps", u"DataOnDate_PageProps", Binary::Money},
    {u"DataOnDateTune", u"DataOnDateTune"},
    {u"DataOnDate", u"DataOnDate"},
    {u"EnterpriseList\\PageProps", u"EnterpriseList_PageProps", Binary::Money},
    {u"EnterpriseList", u"EnterpriseList"},
    {u"EnterpriseListTune", u"EnterpriseListTune"},
};

QString number(const TVyrRegIniFile &registry, const QString &key, const QString &name, Binary binary)
{
    if (binary == Binary::Money) {
        const QByteArray bytes = registry.ReadBinary(key, name).value_or(QByteArray());
        std::int64_t raw = 0;
        if (bytes.size() != sizeof raw)
            return {};
        std::memcpy(&raw, bytes.data(), sizeof raw);
        return QString::number(double(Fixed::fromRaw(raw).toReal()), 'g', 15);
    }
    if (binary == Binary::Real)
        return QString::number(registry.ReadBinaryFloatDef(key, name), 'g', 15);
    const QDate date = registry.ReadTimeDef(key, name).date();
    return date.isValid() ? QString::number(int(DayNumber::fromDate(date))) : QString();
}

void copy(const TVyrRegIniFile &registry, const QString &key, IniFile &file, const QString &section,
    Binary binary = Binary::Real)
{
    using Type = TVyrRegIniFile::Type;
    for (const QString &name : registry.names(key)) {
        const Type type = registry.ValueType(key, name);
        const QString value = type == Type::Binary ? number(registry, key, name, binary)
            : type == Type::Integer                ? QString::number(registry.ReadIntegerDef(key, name))
                                                   : registry.ReadStringDef(key, name);
        if (!value.isEmpty())
            file.set(section, name, value);
    }
}

void copy(const TVyrRegIniFile &registry, std::span<const Move> moves, IniFile &file)
{
    for (const Move &move : moves)
        copy(registry, QString::fromUtf16(move.key), file, QString::fromUtf16(move.section), move.binary);
}

void copyKeysBelow(const TVyrRegIniFile &registry, const QString &key, IniFile &file, Binary binary)
{
    for (const QString &section : registry.keysBelow(key))
        copy(registry, key + u'\\' + section, file, section, binary);
}

} // namespace

void MoveRegistrySettings()
{
    if (QFile::exists(SettingsIniPath()) || !QFile::exists(SettingsRootPath()))
        return;
    TVyrRegIniFile registry(SettingsRootPath());
    IniFile projects(ProjectsIniPath()), monitoring(MonitoringIniPath()), settings(SettingsIniPath());
    copyKeysBelow(registry, u"SETTINGS\\Projects"_s, projects, Binary::Date);
    copy(registry, monitoringMoves, monitoring);
    copy(registry, settingsMoves, settings);
    copyKeysBelow(registry, u"SETTINGS\\SYSADM"_s, settings, Binary::Real);

    // Settings.ini tells that all is done, so it comes last; the old values go only after that.
    projects.save();
    monitoring.save();
    settings.save();
    for (std::span<const Move> moves : {std::span<const Move>(settingsMoves), std::span<const Move>(monitoringMoves)}) {
        for (const Move &move : moves)
            registry.deleteKey(QString::fromUtf16(move.key));
    }
    registry.deleteKey(u"SelectGraphicsDlg"_s);
    registry.save();
}
