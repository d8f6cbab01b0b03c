#include "ZipFile.h"

#include "documents/ERTFException.h"

#include <QFile>
#include <QFileInfo>

#include <zip.h>

#include <memory>

namespace {

[[noreturn]] void fail(zip_error_t *error)
{
    const QString reason = QString::fromUtf8(zip_error_strerror(error));
    zip_error_fini(error);
    throw ERTFException(QStringLiteral("Ошибка упаковки документа: %1").arg(reason));
}

QByteArray contentOf(zip_source_t *package)
{
    zip_stat_t stat;
    zip_stat_init(&stat);
    zip_source_open(package);
    zip_source_stat(package, &stat);
    QByteArray bytes(qsizetype(stat.size), Qt::Uninitialized);
    const zip_int64_t read = zip_source_read(package, bytes.data(), stat.size);
    zip_source_close(package);
    if (read != bytes.size())
        fail(zip_source_error(package));
    return bytes;
}

// An entry of unknown size would be marked as ZIP64, which Word refuses in small files.
zip_source_t *sourceOf(const ZipEntry &entry, zip_t *archive)
{
    if (entry.file.isEmpty())
        return zip_source_buffer(archive, entry.bytes.constData(), zip_uint64_t(entry.bytes.size()), 0);
    return zip_source_file(archive, QFile::encodeName(entry.file).constData(), 0, QFileInfo(entry.file).size());
}

} // namespace

QByteArray zipped(const std::vector<ZipEntry> &entries)
{
    constexpr int Fast = 1; // markup repeats itself: more effort takes three times as long and saves little
    zip_error_t error;
    zip_error_init(&error);
    const std::unique_ptr<zip_source_t, void (*)(zip_source_t *)> package(
        zip_source_buffer_create(nullptr, 0, 0, &error), zip_source_free);
    if (!package)
        fail(&error);
    zip_t *archive = zip_open_from_source(package.get(), ZIP_TRUNCATE, &error);
    if (!archive)
        fail(&error);
    zip_source_keep(package.get()); // the archive lets go of it when it closes

    bool added = true;
    for (const ZipEntry &entry : entries) {
        zip_source_t *source = sourceOf(entry, archive);
        const zip_int64_t index = source ? zip_file_add(archive, entry.name.constData(), source, ZIP_FL_ENC_UTF_8) : -1;
        if (index < 0)
            zip_source_free(source);
        added =
            added && index >= 0 && zip_set_file_compression(archive, zip_uint64_t(index), ZIP_CM_DEFLATE, Fast) == 0;
    }
    if (!added || zip_close(archive) < 0) {
        const zip_error_t *reason = zip_get_error(archive);
        zip_error_set(&error, zip_error_code_zip(reason), zip_error_code_system(reason));
        zip_discard(archive);
        fail(&error);
    }
    return contentOf(package.get());
}
