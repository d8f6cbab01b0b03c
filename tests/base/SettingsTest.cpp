#include "base/files/SafeFile.h"
#include "base/money/DataPrecision.h"
#include "base/settings/MoveRegistrySettings.h"
#include "base/settings/SettingsFolder.h"
#include "base/settings/VyrRegIniFile.h"

#include <gtest/gtest.h>

#include <QDir>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {

// Settings of a user who has none yet.
class Settings : public testing::Test {
protected:
    Settings() { qputenv("XDG_CONFIG_HOME", m_home.path().toLocal8Bit()); }
    ~Settings() override { qunsetenv("XDG_CONFIG_HOME"); }

private:
    QTemporaryDir m_home;
};

template<class Value> QByteArray binary(Value value)
{
    return QByteArray(reinterpret_cast<const char *>(&value), sizeof value);
}

} // namespace

TEST_F(Settings, KeepWhatTheyDoNotKnow)
{
    const QByteArray before =
        "; kept\r\n[Projects \xC0]\r\nOpen\xE5=2,600,32\r\nno setting\r\n\r\n[View00015]\r\nPAGE1 = 3\r\n";
    SafeFile::replace(SettingsIniPath(), before);
    IniFile file(SettingsIniPath());
    EXPECT_EQ(file.text(u"projects а"_s, u"OPENЕ"_s), u"2,600,32");
    EXPECT_EQ(file.integer(u"View00015"_s, u"page1"_s), 3);
    file.save();
    EXPECT_EQ(SafeFile::read(SettingsIniPath()), before);

    file.set(u"Projects А"_s, u"Новое"_s, u" a\r\nb"_s);
    file.set(u"view00015"_s, u"PAGE1"_s, true);
    file.set(u"Word Margins"_s, u"Left"_s, 1.5);
    file.set(u"Word Margins"_s, u"Folder"_s, u"/home/Zoë"_s); // no such letter in the code page
    file.save();
    EXPECT_EQ(SafeFile::read(SettingsIniPath()),
        "; kept\r\n[Projects \xC0]\r\nOpen\xE5=2,600,32\r\nno setting\r\n\xCD\xEE\xE2\xEE\xE5=\" a "
        "b\"\r\n\r\n[View00015]\r\nPAGE1=1\r\n"
        "\r\n[Word Margins]\r\nLeft=1.5\r\n");
    EXPECT_EQ(IniFile(SettingsIniPath()).text(u"Projects А"_s, u"новое"_s), u" a b");
}

TEST_F(Settings, OfOlderVersionsMoveOnce)
{
    {
        TVyrRegIniFile registry(SettingsRootPath());
        registry.WriteInteger(u"SETTINGS"_s, u"LastEnterprise"_s, 7);
        registry.WriteString(u"SETTINGS\\Directories"_s, u"LastDirectory"_s, u"C:\\Plan"_s);
        registry.WriteString(u"SETTINGS\\Directories"_s, u"Nothing"_s, {});
        registry.WriteBinary(u"SETTINGS\\Word Margins"_s, u"Left"_s, binary(1.5));
        registry.WriteBinary(u"SETTINGS\\Projects\\Project_12"_s, u"From"_s, binary(12.75));
        registry.WriteBinary(u"SETTINGS\\Projects\\Project_12"_s, u"To"_s, binary(0.0));
        registry.WriteInteger(u"SETTINGS\\SYSADM\\Header Fields"_s, u"Size"_s, 9);
        registry.WriteBinary(u"CompEst\\PageProps"_s, u"Width"_s, binary(std::int64_t(25000)));
        registry.WriteInteger(u"Precision"_s, u"Cost"_s, 2);
        registry.save();
    }
    MoveRegistrySettings();
    EXPECT_EQ(SafeFile::read(SettingsIniPath()),
        "[Enterprises]\r\nLastEnterprise=7\r\n\r\n[Directories]\r\nLastDirectory=C:\\Plan\r\n\r\n"
        "[Word Margins]\r\nLeft=1.5\r\n\r\n[Header Fields]\r\nSize=9\r\n");
    EXPECT_EQ(SafeFile::read(ProjectsIniPath()), "[Project_12]\r\nFrom=12\r\n");
    EXPECT_EQ(SafeFile::read(MonitoringIniPath()), "[CompEst_PageProps]\r\nWidth=2.5\r\n");
    TVyrRegIniFile registry(SettingsRootPath());
    EXPECT_FALSE(registry.keyExists(u"SETTINGS"_s));
    EXPECT_EQ(registry.ReadIntegerDef(u"Precision"_s, u"Cost"_s), 2);

    registry.WriteInteger(u"SETTINGS"_s, u"LastEnterprise"_s, 8);
    registry.save();
    MoveRegistrySettings();
    EXPECT_EQ(IniFile(SettingsIniPath()).integer(u"Enterprises"_s, u"LastEnterprise"_s), 7);
}

TEST_F(Settings, KeepTheDisplayPrecision)
{
    TDataPrecision precision;
    precision.Load();
    EXPECT_EQ(precision.GetPrecision(ValueKind::Price), 3);
    precision.SetPrecision(ValueKind::Price, 2);
    precision.SetPrecision(ValueKind::TwoDecimals, 7);
    precision.Save();
    TDataPrecision next;
    next.Load();
    EXPECT_EQ(next.GetPrecision(ValueKind::Price), 2);
    EXPECT_EQ(next.GetPrecision(ValueKind::TwoDecimals), 2);
}
