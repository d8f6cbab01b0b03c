#pragma once

#include <QString>

// Whom a writer tells how far it is. Whoever wants it to stop throws.
class ExportProgress {
public:
    virtual ~ExportProgress() = default;
    virtual void beginSection(const QString & /*caption*/, int /*items*/) { }
    virtual void itemWritten() { }
    virtual void endSection() { }
};
