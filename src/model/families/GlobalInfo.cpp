#include "GlobalInfo.h"

#include "base/files/SafeFile.h"

#include <QScopeGuard>

#include <utility>

void GlobalInfo::LoadFromFile(const QString &fileName, const Progress &progress)
{
    const QByteArray bytes = SafeFile::read(fileName);
    try {
        TagReader reader(bytes); // it has no head, and always the present format
        qsizetype reported = 0;
        if (progress)
            families->onFamilyJoined = [&] {
                progress(reader.position() - std::exchange(reported, reader.position()));
            };
        const auto forget = qScopeGuard([this] { families->onFamilyJoined = {}; });
        families->LoadFromStream(reader);
        editions.LoadFromStream(reader);
    } catch (const Error &error) {
        qWarning("%s: %s", qPrintable(fileName), error.what());
        throw Error(QStringLiteral("Файл поврежден: %1").arg(fileName));
    }
}

void GlobalInfo::SaveToFile(const QString &fileName) const
{
    TagWriter writer;
    families->SaveToStream(writer);
    editions.SaveToStream(writer);
    SafeFile::replace(fileName, writer.bytes());
}
