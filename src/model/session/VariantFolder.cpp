#include "VariantFolder.h"

#include "base/files/SafeFile.h"
#include "base/libraries/EnterpriseFile.h"
#include "base/text/Cp1251.h"

#include <QDir>
#include <QFile>
#include <QLockFile>
#include <QRegularExpression>

namespace {

const QString lastNumberFile = QStringLiteral("/LastNumber.txt");
const QString numberColumn = QStringLiteral("VARNUM"), fileColumn = QStringLiteral("FILENAME");

QString twoDigits(int code) { return code > 0 ? QStringLiteral("%1").arg(code, 2, 10, QLatin1Char('0')) : QString(); }

TextTable readDocuments(const QString &path) // throws Error
{
    TextTable table = QFile::exists(path) ? TextTable::read(path) : TextTable();
    if (table.columns.isEmpty())
        table.columns = {numberColumn, fileColumn};
    if (table.column(numberColumn) < 0 || table.column(fileColumn) < 0)
        throw Error(QStringLiteral("Файл поврежден: %1").arg(path));
    return table;
}

// What the variants know of their enterprises.
TextTable enterprisesOf(const std::vector<VariantFolder::Entry> &variants)
{
    TextTable table{.columns = QStringLiteral(
                        "ID_PERSON SHORTTITLE FULLTITLE OKPO INN FACTADDR LEGALADDR POSTADDR EMAIL BOSS ACCNT "
                        "BOSSPHONE ACCNTPHONE KFS OPF OKVED OKATO KPP URL OGRN")
                        .split(u' '),
        .rows = {}};
    std::set<int> known;
    for (const VariantFolder::Entry &entry : variants) {
        const int number = entry.head ? entry.head->description.entNum.value_or(0) : 0;
        if (number <= 0 || !known.insert(number).second)
            continue;
        const auto &[d, e] = *entry.head;
        table.rows.push_back(
            {QString::number(number), d.entName, e.fullTitle, d.okpo, d.inn, e.factAddress, e.legalAddress,
                e.postAddress, e.email, e.boss, e.accountant, e.bossPhone, e.accountantPhone, twoDigits(d.okfs),
                twoDigits(d.okopf), e.okved.isEmpty() ? d.okved : e.okved, e.okato, d.kpp, e.webSite, d.ogrn});
    }
    return table;
}

// Adds the enterprises that a register lacks, and the columns: those of older programs have fewer, and what is known
// must not count as cleared. False: it has them all.
bool complete(TextTable &table, const TextTable &known)
{
    const auto present = EnterpriseFile::rowsByNumber(table);
    QStringList missing = known.columns;
    missing.removeIf([&](const QString &column) { return table.column(column) >= 0; });
    table.columns += missing;
    bool hasChanged = !missing.isEmpty();
    for (const auto &[number, row] : EnterpriseFile::rowsByNumber(known)) {
        const auto found = present.find(number);
        const bool isNew = found == present.end();
        if (!isNew && missing.isEmpty())
            continue;
        QStringList &target = isNew ? table.rows.emplace_back() : table.rows[found->second];
        target.resize(table.columns.size());
        for (const QString &column : isNew ? known.columns : missing)
            target[table.column(column)] = known.rows[row].value(known.column(column));
        hasChanged = true;
    }
    return hasChanged;
}

} // namespace

QString VariantFolder::fileName(int varNum) const
{
    return m_path + QStringLiteral("/%1.var").arg(varNum, 6, 10, QLatin1Char('0'));
}

// On a drive that is away for a moment nothing has been deleted.
bool VariantFolder::isPresent() const { return QDir(m_path).exists(); }

std::vector<int> VariantFolder::numbers() const
{
    static const QRegularExpression pattern(QStringLiteral("^(\\d{6,9})\\.var$"));
    std::vector<int> numbers;
    for (const QString &name : QDir(m_path).entryList(QDir::Files, QDir::Name)) {
        if (const auto match = pattern.match(name); match.hasMatch())
            numbers.push_back(match.captured(1).toInt());
    }
    std::sort(numbers.begin(), numbers.end());
    return numbers;
}

std::vector<VariantFolder::Entry> VariantFolder::list() const
{
    if (!isPresent())
        throw Error(QStringLiteral("Папка с вариантами недоступна: %1").arg(m_path));
    // Answers why not, in one line without the file's name.
    const auto attempt = [](const auto &read, const QString &file) {
        try {
            read();
            return QString();
        } catch (const Error &error) {
            qWarning("%s", error.what());
            QString why = error.text().section(u'\n', 0, 0).remove(file).trimmed();
            return why.endsWith(u':') ? why.chopped(1) : why;
        }
    };
    const TextTable known = enterprises().value_or(TextTable());
    const auto rows = EnterpriseFile::rowsByNumber(known);
    std::vector<Entry> entries;
    for (int number : numbers()) {
        Entry &entry = entries.emplace_back(Entry{number, {}});
        const QString file = fileName(number);
        entry.whyNot = attempt([&] { entry.head = TProject::readHead(file); }, file);
        if (!entry.head)
            continue;
        TProjectDescription &variant = entry.head->description;
        if (const auto row = variant.entNum ? rows.find(*variant.entNum) : rows.end(); row != rows.end()) {
            const QString name = known.rows[row->second].value(known.column(u"SHORTTITLE")).trimmed();
            variant.entName = name.isEmpty() ? variant.entName : name;
        }
    }
    return entries;
}

// Also of variants that have been deleted since.
int VariantFolder::highestGiven() const
{
    constexpr int Highest = 99'999'999; // nobody has as many; the file holds something else
    const std::vector<int> used = numbers();
    QFile file(m_path + lastNumberFile);
    const int kept = file.open(QIODevice::ReadOnly) ? file.readAll().trimmed().toInt() : 0;
    return std::max(kept > Highest ? 0 : kept, used.empty() ? 0 : used.back());
}

void VariantFolder::markGiven(int varNum) const
{
    try {
        SafeFile::replace(m_path + lastNumberFile, QByteArray::number(varNum));
    } catch (const Error &error) { // then no variant can be saved there either, and the user hears of that
        qWarning("%s", error.what());
    }
}

int VariantFolder::nextNumber(int above) const
{
    constexpr int Patience = 3000; // milliseconds
    QLockFile others(m_path + lastNumberFile + QStringLiteral(".lock"));
    others.tryLock(Patience);
    const int number = std::max(highestGiven(), above) + 1;
    markGiven(number);
    return number;
}

void VariantFolder::remove(int varNum)
{
    markGiven(highestGiven());
    const QString path = fileName(varNum);
    if (QFile::exists(path) && !QFile::remove(path))
        throw Error(QStringLiteral("Не удалось удалить файл %1").arg(path));
    try {
        removeDocument(varNum);
    } catch (const Error &error) { // nobody asks for the document of a number that is never given again
        qWarning("%s", error.what());
    }
}

void VariantFolder::removeDocument(int varNum)
{
    const QString attached = document(varNum);
    setDocument(varNum, {});
    const QFileInfo file(attached);
    if (file.absolutePath() != QFileInfo(documentFolder()).absoluteFilePath()) // it is the user's own
        return;
    const TextTable others = readDocuments(m_path + QStringLiteral("/Documents.dbs"));
    if (std::none_of(others.rows.begin(), others.rows.end(),
            [&](const QStringList &row) { return row.contains(file.fileName()); }))
        QFile::remove(attached);
}

QString VariantFolder::documentFolder() const
{
    const QString folder = m_path + QStringLiteral("/Documents");
    QDir().mkpath(folder);
    return folder;
}

QString VariantFolder::document(int varNum) const
{
    const TextTable table = readDocuments(m_path + QStringLiteral("/Documents.dbs"));
    for (const QStringList &row : table.rows) {
        const QString name = row.value(table.column(fileColumn));
        if (row.value(table.column(numberColumn)).toInt() == varNum && !name.isEmpty())
            return QDir(documentFolder()).absoluteFilePath(name);
    }
    return {};
}

QString VariantFolder::storedName(const QString &document) const
{
    const QFileInfo file(document);
    const bool isOwn = file.absolutePath() == QFileInfo(documentFolder()).absoluteFilePath();
    return isOwn ? file.fileName() : file.absoluteFilePath();
}

QString VariantFolder::whyNotDocument(const QString &path) const
{
    const QString name = storedName(path);
    const bool isKept = Cp1251::encode(name) && std::ranges::none_of(name, [](QChar c) { return c < u' '; });
    return isKept ? QString()
                  : QStringLiteral("В имени документа есть символы, которые нельзя сохранить:\n%1").arg(name);
}

void VariantFolder::setDocument(int varNum, const QString &path)
{
    const QString tablePath = m_path + QStringLiteral("/Documents.dbs");
    const auto lock = SafeFile::lock(tablePath);
    TextTable table;
    try {
        table = readDocuments(tablePath);
    } catch (const Error &error) {
        if (!path.isEmpty())
            throw;
        qWarning("%s", error.what()); // in a damaged table nobody finds the old one
        return;
    }
    const int numberAt = table.column(numberColumn), fileAt = table.column(fileColumn);
    const auto before = table.rows;
    std::erase_if(table.rows, [&](const QStringList &row) { return row.value(numberAt).toInt() == varNum; });
    if (!path.isEmpty()) {
        QStringList row(table.columns.size());
        row[numberAt] = QString::number(varNum);
        row[fileAt] = storedName(path);
        table.rows.push_back(row);
    }
    if (table.rows != before)
        table.write(tablePath);
}

std::optional<TextTable> VariantFolder::enterprises() const
{
    if (!isPresent())
        return std::nullopt;
    if (!QFile::exists(registerPath()))
        return TextTable();
    try {
        return EnterpriseFile::read(registerPath());
    } catch (const Error &error) {
        qWarning("%s", error.what());
        return std::nullopt;
    }
}

bool VariantFolder::hasEnterprise(int number) const
{
    const std::optional<TextTable> known = enterprises();
    return !known || EnterpriseFile::rowsByNumber(*known).contains(number);
}

void VariantFolder::restoreEnterprises(const TextTable &removed) const
{
    TextTable known = enterprisesOf(list());
    const auto referredTo = EnterpriseFile::rowsByNumber(known);
    TextTable kept = removed;
    std::erase_if(kept.rows, [&, numberAt = kept.column(EnterpriseFile::Number)](const QStringList &row) {
        return !referredTo.contains(row.value(numberAt).toInt());
    });
    complete(kept, known);

    std::optional<TextTable> table = enterprises();
    if (!table || !complete(*table, kept))
        return;
    const auto lock = SafeFile::lock(registerPath());
    table = enterprises(); // as another program has left it
    if (table && complete(*table, kept))
        table->write(registerPath());
}
