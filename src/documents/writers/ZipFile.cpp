#include "ZipFile.h"

#include "documents/ERTFException.h"

#include <zip.h>

#include <memory>

namespace {

[[noreturn]] void fail(zip_error_t *error)
{
    const QString reason = QString::fromUtf8(zip_error_strerror(error));
    zip_error_fini(error);
    throw ERTFException(QStringLiteral("Ошибка упаковки документа: %1").arg(reason));
}

} // namespace

QByteArray zipped(const std::vector<ZipEntry> &entries)
{
    zip_error_t error;
    zip_error_init(&error);
    const std::unique_ptr<zip_source_t, void (*)(zip_source_t *)> package(zip_source_buffer_create(nullptr, 0, 0, &error), zip_source_free);
    if (!package)
        fail(&error);
    zip_source_keep(package.get()); // the archive gives up one reference when it closes
    zip_t *archive = zip_open_from_source(package.get(), ZIP_TRUNCATE, &error);
    if (!archive) {
        zip_source_free(package.get());
        fail(&error);
    }
    for (const ZipEntry &entry : entries) {
        zip_source_t *source = zip_source_buffer(archive, entry.bytes.constData(), zip_uint64_t(entry.bytes.size()), 0);
        if (!source || zip_file_add(archive, entry.name.constData(), source, ZIP_FL_ENC_UTF_8) < 0)
            zip_source_free(source);
    }
    if (zip_get_num_entries(archive, 0) != zip_int64_t(entries.size()) || zip_close(archive) < 0) {
        const zip_error_t *reason = zip_get_error(archive);
        zip_error_set(&error, zip_error_code_zip(reason), zip_error_code_system(reason));
        zip_discard(archive);
        fail(&error);
    }

    zip_stat_t stat;
    zip_stat_init(&stat);
    zip_source_open(package.get());
    zip_source_stat(package.get(), &stat);
    QByteArray bytes(qsizetype(stat.size), Qt::Uninitialized);
    const zip_int64_t read = zip_source_read(package.get(), bytes.data(), stat.size);
    zip_source_close(package.get());
    if (read != zip_int64_t(stat.size))
        fail(zip_source_error(package.get()));
    return bytes;
}
