#include "StoreSettings.h"

#include "base/Error.h"
#include "base/SettingsFolder.h"

void storeSettings(const std::function<void(IniFile &)> &write)
{
    try {
        IniFile settings(SettingsIniPath());
        write(settings);
        settings.save();
    } catch (const Error &error) {
        qWarning("%s", error.what());
    }
}
