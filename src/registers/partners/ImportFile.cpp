#include "ImportFile.h"

#include "base/Error.h"
#include "base/files/SafeFile.h"
#include "base/text/Cp1251.h"
#include "base/text/Cp866.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

const QString section = u"Контрагенты"_s;
constexpr int LongestName = 255, LongestInn = 12, LongestOkpo = 8;

QByteArray bytesOf(const QString &path)
{
    try {
        return SafeFile::read(path);
    } catch (const Error &) {
        throw Error(u"Ошибка чтения из файла %1!"_s.arg(path));
    }
}

// The section's name tells in which code page the file was written. What a variant can't store becomes a blank.
QStringList linesOf(const QByteArray &bytes)
{
    QString text = Cp866::decode(bytes);
    if (!text.contains(section))
        text = Cp1251::decode(bytes);
    for (QChar &character : text) {
        if (character != u'\n' && (character < u' ' || !Cp1251::contains(character)))
            character = u' ';
    }
    return text.split(u'\n');
}

} // namespace

TImportFile TImportFile::Open(const QString &path)
{
    const QStringList lines = linesOf(bytesOf(path));
    const auto start = std::find_if(lines.begin(), lines.end(),
        [](const QString &line) { return line.trimmed().compare(u'[' + section + u']', Qt::CaseInsensitive) == 0; });
    if (start == lines.end())
        throw Error(u"Неправильный формат файла!"_s);

    TImportFile file;
    for (auto line = start + 1; line != lines.end(); ++line) {
        if (line->trimmed().isEmpty())
            continue;
        const QStringList fields = line->split(u';');
        const QString name = fields[0].trimmed().left(LongestName), inn = fields.value(1).trimmed().left(LongestInn),
                      okpo = fields.value(2).trimmed().left(LongestOkpo);
        const int number = int(line - lines.begin()) + 1;
        if (name.isEmpty())
            file.problems << u"Не задано название контрагента (строка %1)!"_s.arg(number);
        else
            file.customers.push_back({{.Alias = name, .INN = inn, .OKPO = okpo}, number});
    }
    return file;
}
