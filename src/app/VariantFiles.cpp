#include "VariantFiles.h"

#include "base/settings/IniFile.h"
#include "base/settings/SettingsFolder.h"
#include "documents/docdialogs/FilteredTSaveDialog.h"
#include "widgets/MsgUtils.h"
#include "widgets/OpenFile.h"

#include <QRegularExpression>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

namespace {

constexpr int HelpOnLoading = 10020, HelpOnSaving = 10119;
const QString filesSection = u"Directories"_s, lastDirectory = u"LastDirectory"_s;
const QString factFiles = u"Фактические варианты (*.fct)"_s, planFiles = u"Плановые варианты (*.pln)"_s;
const QString allFiles = u"Все файлы (*)"_s;

QString remembered(const QString &path) // its folder; none: cancelled
{
    if (path.isEmpty())
        return {};
    const QFileInfo file(path);
    storeSettings(
        SettingsIniPath(), [&](IniFile &settings) { settings.set(filesSection, lastDirectory, file.absolutePath()); });
    return file.absoluteFilePath();
}

QString ask(FileDialog &dialog, const QStringList &suffixes = {}) // none: any name will do
{
    dialog.setDirectory(usualFolder());
    const QFileInfo file(dialog.ask());
    if (!file.filePath().isEmpty() && !suffixes.isEmpty() && !suffixes.contains(file.suffix(), Qt::CaseInsensitive)) {
        ShowError(u"Некорректное имя файла\n\nНужен файл с расширением .%1"_s.arg(suffixes.join(u" или ."_s)));
        return {};
    }
    return remembered(file.filePath());
}

} // namespace

QString usualFolder()
{
    const QString last = IniFile(SettingsIniPath()).text(filesSection, lastDirectory);
    for (const QString &folder : {last, QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation)}) {
        if (!folder.isEmpty() && QDir(folder).exists())
            return folder;
    }
    return QDir::homePath();
}

QString AskVariantFileToLoad(QWidget *parent)
{
    FileDialog dialog(parent, u"Загрузить вариант из файла"_s);
    offerHelp(dialog, HelpOnLoading);
    dialog.setNameFilters({u"Варианты (*.fct *.pln)"_s, factFiles, planFiles});
    return ask(dialog, {u"fct"_s, u"pln"_s});
}

QString AskVariantFileToSave(QWidget *parent, const QString &proposal, bool isFact)
{
    static const QRegularExpression forbidden(u"[/\\\\:*?\"<>|]"_s);
    TFilteredTSaveDialog dialog(u"Сохранить вариант в файл"_s, usualFolder(), {isFact ? factFiles : planFiles}, parent);
    offerHelp(dialog, HelpOnSaving);
    dialog.propose(QString(proposal).replace(forbidden, u" "_s));
    return remembered(dialog.askToReplace());
}

QString AskDataFileToImport(QWidget *parent)
{
    FileDialog dialog(parent, u"Импорт данных"_s);
    dialog.setNameFilters({u"Финансово-экономические данные (*.fed *.FED)"_s, allFiles});
    dialog.setDefaultSuffix(u"fed"_s);
    return ask(dialog);
}

QString AskTextFileToSave(QWidget *parent, const QString &proposal)
{
    TFilteredTSaveDialog dialog(u"Сохранить в файл"_s, usualFolder(), {u"Текстовые файлы (*.txt)"_s, allFiles}, parent);
    dialog.propose(proposal);
    return remembered(dialog.askToReplace());
}
