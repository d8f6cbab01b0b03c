#include "VariantFiles.h"

#include "base/settings/IniFile.h"
#include "base/settings/SettingsFolder.h"
#include "widgets/MsgUtils.h"
#include "widgets/OpenFile.h"

#include <QFileDialog>
#include <QRegularExpression>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

namespace {

constexpr int HelpOnLoading = 10020, HelpOnSaving = 10119;
const QString filesSection = u"Directories"_s, lastDirectory = u"LastDirectory"_s;
const QString factFiles = u"Фактические варианты (*.fct)"_s, planFiles = u"Плановые варианты (*.pln)"_s;
const QString allFiles = u"Все файлы (*)"_s;

QString ask(QFileDialog &dialog, const QStringList &suffixes = {}) // none: any name will do
{
    dialog.setDirectory(usualFolder());
    if (dialog.exec() != QDialog::Accepted)
        return {};
    const QFileInfo file(dialog.selectedFiles().value(0));
    if (!suffixes.isEmpty() && !suffixes.contains(file.suffix(), Qt::CaseInsensitive)) {
        ShowError(u"Некорректное имя файла\n\nНужен файл с расширением .%1"_s.arg(suffixes.join(u" или ."_s)));
        return {};
    }
    storeSettings(
        SettingsIniPath(), [&](IniFile &settings) { settings.set(filesSection, lastDirectory, file.absolutePath()); });
    return file.absoluteFilePath();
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
    QFileDialog dialog(parent, u"Загрузить вариант из файла"_s);
    offerHelp(dialog, HelpOnLoading);
    dialog.setFileMode(QFileDialog::ExistingFile);
    dialog.setNameFilters({u"Варианты (*.fct *.pln)"_s, factFiles, planFiles});
    return ask(dialog, {u"fct"_s, u"pln"_s});
}

QString AskVariantFileToSave(QWidget *parent, const QString &proposal, bool isFact)
{
    static const QRegularExpression forbidden(u"[/\\\\:*?\"<>|]"_s);
    QFileDialog dialog(parent, u"Сохранить вариант в файл"_s);
    offerHelp(dialog, HelpOnSaving);
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    dialog.setNameFilter(isFact ? factFiles : planFiles);
    const QString suffix = isFact ? u"fct"_s : u"pln"_s;
    dialog.setDefaultSuffix(suffix);
    QString name = QString(proposal).replace(forbidden, u" "_s);
    name += name.endsWith(u'.') ? suffix : u'.' + suffix; // one with a dot would get no default suffix
    dialog.selectFile(name);
    return ask(dialog, {suffix});
}

QString AskDataFileToImport(QWidget *parent)
{
    QFileDialog dialog(parent, u"Импорт данных"_s);
    dialog.setFileMode(QFileDialog::ExistingFile);
    dialog.setNameFilters({u"Финансово-экономические данные (*.fed *.FED)"_s, allFiles});
    dialog.setDefaultSuffix(u"fed"_s);
    return ask(dialog);
}

QString AskTextFileToSave(QWidget *parent, const QString &proposal)
{
    QFileDialog dialog(parent, u"Сохранить в файл"_s);
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    dialog.setNameFilters({u"Текстовые файлы (*.txt)"_s, allFiles});
    dialog.setDefaultSuffix(u"txt"_s);
    dialog.selectFile(proposal + u".txt"_s);
    return ask(dialog);
}
