#include "VariantFolder.h"

#include "base/files/SafeFile.h"
#include "base/files/TextTable.h"

#include <QDir>
#include <QFile>
#include <QLockFile>
#include <QRegularExpression>

namespace {

const QString lastNumberFile = QStringLiteral("/LastNumber.txt");
const QString numberColumn = QStringLiteral("VARNUM"), fileColumn = QStringLiteral("FILENAME");

QString twoDigits(int code) { return code > 0 ? QStringLiteral("%1").arg(code, 2, 10, QLatin1Char('0')) : QString(); }

TextTable readDocuments(const QString &path)
{
    TextTable table =
        QFile::exists(path) ? TextTable::read(path) : TextTable{.columns = {numberColumn, fileColumn}, .rows = {}};
    if (table.column(numberColumn) < 0 || table.column(fileColumn) < 0)
        throw Error(QStringLiteral("Файл поврежден: %1").arg(path));
    return table;
}

} // namespace

QString VariantFolder::fileName(int varNum) const
{
    return QStringLiteral("%1/%2.var").arg(m_path).arg(varNum, 6, 10, QLatin1Char('0'));
}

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
    std::map<int, QString> names;
    attempt([&] { names = enterprises(); }, registerPath());
    std::vector<Entry> entries;
    for (int number : numbers()) {
        Entry &entry = entries.emplace_back(Entry{number, {}});
        const QString file = fileName(number);
        entry.whyNot = attempt([&] { entry.head = TProject::readHead(file); }, file);
        if (!entry.head)
            continue;
        TProjectDescription &variant = entry.head->description;
        if (const QString known = variant.entNum ? names[*variant.entNum] : QString(); !known.isEmpty())
            variant.entName = known;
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
    const QString path = fileName(varNum), attached = document(varNum);
    if (QFile::exists(path) && !QFile::remove(path))
        throw Error(QStringLiteral("Не удалось удалить файл %1").arg(path));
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

void VariantFolder::setDocument(int varNum, const QString &path)
{
    const QString tablePath = m_path + QStringLiteral("/Documents.dbs");
    TextTable table = readDocuments(tablePath);
    const int numberAt = table.column(numberColumn), fileAt = table.column(fileColumn);
    const auto before = table.rows;
    std::erase_if(table.rows, [&](const QStringList &row) { return row.value(numberAt).toInt() == varNum; });
    if (!path.isEmpty()) {
        const QFileInfo file(path);
        QStringList row(table.columns.size());
        row[numberAt] = QString::number(varNum);
        row[fileAt] = file.absolutePath() == QFileInfo(documentFolder()).absoluteFilePath() ? file.fileName()
                                                                                            : file.absoluteFilePath();
        table.rows.push_back(row);
    }
    if (table.rows != before)
        table.write(tablePath);
}

std::map<int, QString> VariantFolder::enterprises() const
{
    if (!QFile::exists(registerPath()))
        return {};
    const TextTable table = TextTable::read(registerPath());
    const int number = table.column(u"ID_PERSON"), name = table.column(u"SHORTTITLE");
    std::map<int, QString> names;
    for (const QStringList &row : table.rows)
        names.emplace(row.value(number).toInt(), row.value(name).trimmed());
    return names;
}

// Registers of older programs lack some details. What the variants know of them must not count as cleared.
void VariantFolder::completeRegister() const
{
    const struct {
        QString column;
        QString (*of)(const TProject::Head &head);
    } details[] = {{QStringLiteral("URL"), [](const TProject::Head &head) { return head.enterprise.webSite; }},
        {QStringLiteral("OGRN"), [](const TProject::Head &head) { return head.description.ogrn; }}};

    TextTable table;
    try {
        table = TextTable::read(registerPath());
    } catch (const Error &error) { // its own window says that it is damaged
        qWarning("%s", error.what());
        return;
    }
    const auto isMissing = [&](const auto &detail) { return table.column(detail.column) < 0; };
    if (std::ranges::none_of(details, isMissing))
        return;
    std::map<int, TProject::Head> known;
    for (const Entry &entry : list()) {
        if (entry.head && entry.head->description.entNum)
            known.try_emplace(*entry.head->description.entNum, *entry.head);
    }
    const int number = table.column(u"ID_PERSON");
    for (const auto &detail : details) {
        if (!isMissing(detail))
            continue;
        for (QStringList &row : table.rows) {
            const auto enterprise = known.find(row.value(number).toInt());
            row.resize(table.columns.size());
            row += enterprise == known.end() ? QString() : detail.of(enterprise->second);
        }
        table.columns += detail.column;
    }
    table.write(registerPath());
}

void VariantFolder::restoreEnterprises() const
{
    if (QFile::exists(registerPath()))
        return completeRegister();
    TextTable table{.columns = QStringLiteral(
                        "ID_PERSON SHORTTITLE FULLTITLE OKPO INN FACTADDR LEGALADDR POSTADDR EMAIL BOSS ACCNT "
                        "BOSSPHONE ACCNTPHONE KFS OPF OKVED OKATO KPP URL OGRN")
                        .split(u' '),
        .rows = {}};
    std::set<int> known;
    for (const Entry &entry : list()) {
        if (!entry.head || !entry.head->description.entNum || !known.insert(*entry.head->description.entNum).second)
            continue;
        const auto &[d, e] = *entry.head;
        table.rows.push_back(
            {QString::number(*d.entNum), d.entName, e.fullTitle, d.okpo, d.inn, e.factAddress, e.legalAddress,
                e.postAddress, e.email, e.boss, e.accountant, e.bossPhone, e.accountantPhone, twoDigits(d.okfs),
                twoDigits(d.okopf), e.okved.isEmpty() ? d.okved : e.okved, e.okato, d.kpp, e.webSite, d.ogrn});
    }
    table.write(registerPath());
}
