#include "FedFile.h"

#include "base/Error.h"
#include "base/periods/DateManager.h"
#include "base/text/Cp1251.h"
#include "base/text/Cp866.h"

#include <QFile>
#include <QFileInfo>

#include <algorithm>

namespace {

constexpr int MostFedLines = 3'000'000;

// Every file has the word "Версия", which reads as such in one of the two code pages only.
QString decodeFedText(QByteArrayView bytes)
{
    constexpr char DosEndOfFile = '\x1A';
    if (bytes.endsWith(DosEndOfFile))
        bytes.chop(1);
    if (QString text = Cp866::decode(bytes); text.contains(u"Версия", Qt::CaseInsensitive))
        return text;
    return Cp1251::decode(bytes);
}

// A line ends with CR LF, LF or CR.
QStringView takeFedLine(QStringView &rest)
{
    const auto isBreak = [](QChar character) { return character == u'\r' || character == u'\n'; };
    const QStringView line(rest.begin(), std::ranges::find_if(rest, isBreak));
    rest = rest.sliced(line.size());
    rest = rest.mid(rest.startsWith(u"\r\n") ? 2 : 1);
    return line;
}

} // namespace

std::span<const SourceLine> FedBlock::ReadSection(QStringView section) const
{
    const auto found = sections.constFind(section.toString().toLower());
    return found == sections.cend() ? std::span<const SourceLine>() : *found;
}

TFEDFile::TFEDFile(QByteArrayView bytes) : m_text(decodeFedText(bytes))
{
    std::vector<SourceLine> *section = nullptr;
    int number = 0;
    for (QStringView rest = m_text; !rest.isEmpty();) {
        const QStringView line = trimFedText(takeFedLine(rest));
        if (++number > MostFedLines)
            refuseAsTooLarge();
        if (line.startsWith(u'['))
            section = openSection(line);
        else if (section && !line.isEmpty() && !line.startsWith(u"//"))
            section->push_back({line, number});
    }
}

std::vector<SourceLine> *TFEDFile::openSection(QStringView header)
{
    if (!header.endsWith(u']'))
        return nullptr;
    const QString name = header.sliced(1).chopped(1).toString().toLower();
    if (name == u"период")
        blocks.emplace_back();
    if (blocks.size() > TDateManager::MostPeriods)
        refuseAsTooLarge();
    FedBlock &block = blocks.empty() ? m_head : blocks.back();
    return block.sections.contains(name) ? nullptr : &block.sections[name];
}

std::span<const SourceLine> TFEDFile::ReadSection(QStringView section) const
{
    const auto holder = std::ranges::find_if(blocks, [section](const FedBlock &block) { return block.has(section); });
    return (m_head.has(section) || holder == blocks.end() ? m_head : *holder).ReadSection(section);
}

TFEDFile LoadFEDFile(const QString &fileName)
{
    QFile file(fileName);
    if (file.size() > TFEDFile::MostBytes)
        refuseAsTooLarge();
    const bool isOpen = QFileInfo(fileName).isFile() && file.open(QIODevice::ReadOnly); // a pipe might never end
    const QByteArray bytes = isOpen ? file.readAll() : QByteArray();
    if (!isOpen || file.error() != QFileDevice::NoError)
        throw Error(QStringLiteral("Ошибка чтения из файла %1!").arg(fileName));
    return TFEDFile(bytes);
}

void refuseAsTooLarge() { throw Error(QStringLiteral("Файл содержит слишком много данных для одного варианта")); }
