#include "FilteredTSaveDialog.h"

#include "widgets/MsgUtils.h"

using namespace Qt::StringLiterals;

namespace {

// "Все файлы (*)" has none.
QString extensionOf(const QString &filter)
{
    return filter.contains(u'.') ? filter.section(u'.', -1).chopped(1) : QString();
}

} // namespace

TFilteredTSaveDialog::TFilteredTSaveDialog(
    const QString &title, const QString &folder, const QStringList &filters, QWidget *parent) :
    FileDialog(parent, title, folder)
{
    setAcceptMode(AcceptSave);
    setFileMode(AnyFile);
    setOption(DontConfirmOverwrite); // it would look for the name without its extension
    setNameFilters(filters);
}

QString TFilteredTSaveDialog::withExtension(const QString &file) const
{
    const QString chosen = extensionOf(selectedNameFilter());
    const QString own = QFileInfo(file).suffix().toLower().replace(u"html"_s, u"htm"_s); // both are usual
    const QStringList filters = nameFilters();
    const bool isOffered = !own.isEmpty()
        && std::ranges::any_of(filters, [&](const QString &filter) { return extensionOf(filter) == own; });
    if (chosen.isEmpty() || isOffered)
        return file;
    return file + (file.endsWith(u'.') ? chosen : u'.' + chosen);
}

void TFilteredTSaveDialog::propose(const QString &name) { selectFile(withExtension(name)); }

QString TFilteredTSaveDialog::ask()
{
    const QString file = FileDialog::ask();
    return file.isEmpty() ? file : withExtension(file);
}

QString TFilteredTSaveDialog::askToReplace()
{
    for (QString file = ask();; file = ask()) {
        if (!QFile::exists(file) || ConfirmYesNo(u"Файл \"%1\" уже существует. Переписать его?"_s.arg(file)))
            return file;
    }
}
