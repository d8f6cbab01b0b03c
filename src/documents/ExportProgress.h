#pragma once

#include <QString>

// Receives a writer's progress. An implementation cancels the export by throwing.
class ExportProgress {
public:
    virtual ~ExportProgress() = default;
    virtual void beginSection(const QString & /*caption*/, int /*items*/) { }
    virtual void itemWritten() { }
    virtual void endSection() { }
};
