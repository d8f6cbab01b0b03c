#include "ZipFile.h"

#include "documents/ERTFException.h"

#include <zip.h>

#include <cstring>
#include <exception>
#include <memory>

namespace {

[[noreturn]] void fail(zip_error_t *error)
{
    const QString reason = QString::fromUtf8(zip_error_strerror(error));
    zip_error_fini(error);
    throw ERTFException(QStringLiteral("Ошибка упаковки документа: %1").arg(reason));
}

// What libzip reads from while it packs an entry. No exception may pass through it, so one waits here.
struct Supply {
    std::function<QByteArray()> next;
    QByteArray piece;
    qsizetype at = 0;
    std::exception_ptr exception = nullptr;

    zip_int64_t read(char *data, qsizetype size)
    {
        if (at == piece.size()) {
            at = 0;
            piece = next ? next() : QByteArray();
        }
        const qsizetype count = std::min(size, piece.size() - at);
        std::memcpy(data, piece.constData() + at, std::size_t(count));
        at += count;
        return count;
    }
};

zip_int64_t serve(void *supply, void *data, zip_uint64_t size, zip_source_cmd_t command)
{
    auto &own = *static_cast<Supply *>(supply);
    switch (command) {
    case ZIP_SOURCE_READ: try { return own.read(static_cast<char *>(data), qsizetype(size));
        } catch (...) {
            own.exception = std::current_exception();
            return -1;
        }
    case ZIP_SOURCE_STAT: zip_stat_init(static_cast<zip_stat_t *>(data)); return sizeof(zip_stat_t);
    case ZIP_SOURCE_ERROR: {
        const int codes[] = {ZIP_ER_READ, 0};
        std::memcpy(data, codes, sizeof codes);
        return sizeof codes;
    }
    case ZIP_SOURCE_SUPPORTS:
        return zip_source_make_command_bitmap(
            ZIP_SOURCE_OPEN, ZIP_SOURCE_READ, ZIP_SOURCE_CLOSE, ZIP_SOURCE_STAT, ZIP_SOURCE_ERROR, ZIP_SOURCE_FREE, -1);
    default: return 0;
    }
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

    std::vector<Supply> supplies;
    supplies.reserve(entries.size());
    bool added = true;
    for (const ZipEntry &entry : entries) {
        supplies.push_back({.next = entry.next, .piece = entry.bytes});
        zip_source_t *source = zip_source_function(archive, serve, &supplies.back());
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
        for (const Supply &supply : supplies) {
            if (supply.exception)
                std::rethrow_exception(supply.exception);
        }
        fail(&error);
    }
    return contentOf(package.get());
}
