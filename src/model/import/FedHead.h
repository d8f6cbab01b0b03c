#pragma once

#include "FedFile.h"

#include "base/libraries/ProjectCreateStruct.h"

// Checks the version, the enterprise and the periods of a data file, and answers the fact variant that they describe.
// Throws Error with the reason why the file can't be imported.
ProjectCreateStruct ReadFEDHead(TFEDFile &file);
