#pragma once

// Once for each user, before the first form reads a setting: moves what older versions kept as typed values
// into the settings files. Does nothing when there is a Settings.ini.
void MoveRegistrySettings();
