#include "HeadVersion.h"
#include "OrgRecord.h"
#include "Project.h"
#include "VariantHost.h"

#include "base/files/SafeFile.h"
#include "base/periods/DayNumber.h"

#include <QFile>
#include <QFileInfo>
#include <QScopedValueRollback>
#include <QStorageInfo>

#include <cstring>

namespace {

constexpr char Magic[] = {'T', 'E', 'S', 'K'};
constexpr int CreatorKind = 7;
const QDate TemplateDate(2012, 2, 1); // always the same, so that each build makes the same files

bool standsInFolder(const QString &fileName) { return fileName.endsWith(QStringLiteral(".var"), Qt::CaseInsensitive); }

void checkFreeSpace(const QString &fileName, qint64 size)
{
    const QStorageInfo storage(QFileInfo(fileName).absolutePath());
    if (storage.bytesTotal() > 0 && storage.bytesAvailable() < size)
        throw Error(QStringLiteral("Недостаточно свободного места на диске <%1>").arg(storage.rootPath()));
}

struct Origin {
    int formatVersion;
    QDate savedOn;
};

// Everything before the description: whose file it is, in which version, and on which day it was saved.
Origin readOrigin(TagReader &reader)
{
    const qsizetype start = reader.position();
    int version = 1;
    if (std::memcmp(reader.readRaw<std::array<char, 4>>().data(), Magic, sizeof Magic) != 0) {
        reader.goBackTo(start);
    } else {
        version = reader.readRaw<std::int32_t>();
        if (version > TProject::CurrentFormatVersion)
            throw Error(QStringLiteral("Данная версия программы устарела. Считывание информации невозможно."));
        if (version < 1)
            throw EReadError();
    }
    if (version >= HeadVersion::Creator && (reader.ReadInteger() & 0xFF) != CreatorKind)
        throw Error(QStringLiteral("В \"Tarvik\" считывание файлов, созданных в основной программе, невозможно."));
    return {version, version < HeadVersion::Options ? QDate() : DayNumber::toDate(reader.readRaw<double>())};
}

Error unreadableFile(const QFile &file)
{
    qWarning("%s: %s", qPrintable(file.fileName()), qPrintable(file.errorString()));
    return Error(QStringLiteral("Не удалось прочитать файл %1").arg(file.fileName()));
}

template<class Read> auto readFile(const QString &fileName, Read read)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly | QIODevice::Unbuffered))
        throw unreadableFile(file);
    QString reason;
    try {
        TagReader reader(file);
        return read(reader);
    } catch (const EReadError &) {
    } catch (const EDataObjError &error) { // rows or families that no version of the program has written
        reason = error.text();
    } catch (const EDateOutOfRange &error) {
        reason = error.text();
    }
    throw file.error() == QFileDevice::NoError ? damagedFile(fileName, reason) : unreadableFile(file);
}

} // namespace

Error damagedFile(const QString &fileName, const QString &reason)
{
    return Error(QStringLiteral("Файл поврежден: %1\n%2").arg(fileName, reason).trimmed());
}

void TProject::SaveToFile(const QString &fileName)
{
    const QScopedValueRollback state(storing, true);
    if (!m_creating)
        LoadOrgRecord();
    const bool hasAttachment = !standsInFolder(fileName);
    const auto writeAll = [&](const TagWriter::Drain &drain) {
        TagWriter writer(drain);
        SaveToStream(writer);
        if (hasAttachment)
            Attachment::write(writer, attachedFileName);
        writer.flush();
    };
    qint64 size = 0; // to write it twice is quicker than to keep it in memory
    writeAll([&size](QByteArrayView piece) { size += piece.size(); });
    checkFreeSpace(fileName, size);
    SafeFile::replaceInPieces(fileName, writeAll);
}

void TProject::LoadFromFile(const QString &fileName)
{
    readFile(fileName, [&](TagReader &reader) {
        LoadFromStream(reader);
        m_attachment = standsInFolder(fileName) ? std::nullopt : Attachment::read(reader);
    });
}

TProject::Head TProject::readHead(const QString &fileName)
{
    return readFile(fileName, [](TagReader &reader) {
        TProject project;
        const int version = readOrigin(reader).formatVersion;
        project.TVyrHostObject::LoadHeadFromStream(reader);
        project.load(reader, version);
        // Throws for periods that no variant has.
        TDateManager().Setup(project.timeType, project.fromTime, project.toTime);
        return Head{project, version < HeadVersion::EnterpriseDetails ? TOrgExtInfo() : OrgRecord::read(reader)};
    });
}

void TProject::SaveHeadToStream(TagWriter &writer) const
{
    writer.writeRaw(Magic);
    writer.writeRaw(std::int32_t(CurrentFormatVersion));
    writer.WriteInteger(CreatorKind);
    writer.writeRaw(DayNumber::fromDate(m_creating ? TemplateDate : QDate::currentDate()));
    TVyrHostObject::SaveHeadToStream(writer);
    save(writer);
    if (!m_creating)
        OrgRecord::write(writer, m_orgRecord);
    writer.WriteInteger(m_costSharing);
    writer.WriteFloat(DayNumber::fromDate(importDate));
    writer.WriteString(notes);
    writer.WriteInteger(0);
}

void TProject::LoadHeadFromStream(TagReader &reader)
{
    const Origin origin = readOrigin(reader);
    formatVersion = origin.formatVersion;
    savedOn = origin.savedOn;
    TVyrHostObject::LoadHeadFromStream(reader);
    load(reader, formatVersion);
    if (formatVersion >= HeadVersion::EnterpriseDetails && !m_creating)
        m_orgRecord = OrgRecord::read(reader);

    const auto record = std::exchange(m_pending, std::nullopt);
    if (record) {
        ProjectCreateStruct wishes = *record;
        wishes.FlagLetters = textOf(options | lettersOf(record->FlagLetters));
        CreateParam(wishes);
    }
    InitPeriods();

    const int method = reader.ReadInteger();
    if (!record)
        m_costSharing = formatVersion >= HeadVersion::CostSharing ? method : int(CostSharing::None);
    if (m_costSharing == CostSharing::None && sharesCosts()) // old services and farms, whose sales would cost nothing
        m_costSharing = CostSharing::Revenue;
    linkedVarNum.reset();
    const QDate date =
        formatVersion < HeadVersion::Options ? m_periods.GetMinDate() : DayNumber::toDate(reader.ReadFloat());
    if (!record)
        importDate = date;
    if (formatVersion < HeadVersion::Options)
        setOption(Option::CalculatedMaterialStocks, true), setOption(Option::CalculatedProductStocks, true);
    if (formatVersion >= HeadVersion::Notes)
        notes = reader.ReadString();
    if (formatVersion >= HeadVersion::PlanKind)
        reader.ReadInteger();
}

QString TProject::MapClassName(const QString &stored) const
{
    if (stored == QStringLiteral("TFinBalanceInputFamily") && !isFact)
        return QStringLiteral("TFinPlanBalanceInputFamily");
    if (stored == QStringLiteral("TFactExpensesFamily") && entType == Activity::Agriculture
        && isFromBefore(HeadVersion::FarmCosts))
        return QStringLiteral("TFactEcoFamily");
    return stored;
}
