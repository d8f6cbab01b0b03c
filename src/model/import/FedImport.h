#pragma once

#include "FedFile.h"

#include "base/libraries/ProjectCreateStruct.h"

class TProject;
class TProjectManager;

// What an import asks the user.
class ImportDialogs {
public:
    virtual ~ImportDialogs() = default;

    virtual bool AskImportVariantName(ProjectCreateStruct &wishes) = 0; // and its enterprise; false: cancelled
    // True: the variant is to stay. Where the import has failed, there is none that could.
    virtual bool ShowImportProtocol(const QStringList &errors, bool hasVariant) = 0;
};

// Makes a new, unsaved fact variant from a data file and opens it. Nothing: the user has cancelled, or has been told
// why it failed.
TProject *ImportFromFedFile(TProjectManager &manager, const QString &fileName, ImportDialogs &dialogs);

// Fills the variant that ReadFEDHead has described, before its families are parsed.
void fillFromFedFile(TProject &project, TFEDFile &file);

QString protocolText(const QStringList &errors); // with its title; the lines end with LF
