#include "ExportRun.h"

#include "base/libraries/EntryPoint.h"
#include "base/settings/IniFile.h"
#include "documents/ERTFException.h"
#include "documents/docdialogs/FilteredTSaveDialog.h"
#include "documents/docdialogs/ProgressDlg.h"
#include "documents/docdialogs/RewriteDlg.h"
#include "documents/docmodel/DocumentItems.h"
#include "documents/docmodel/RTFExport.h"
#include "documents/writers/TargetFile.h"
#include "widgets/MsgUtils.h"

#include <QDesktopServices>
#include <QFileInfo>
#include <QUrl>

using namespace Qt::StringLiterals;

namespace {

QString folderKey(IRTFExport::FolderKind kind)
{
    const QString names[] = {u"Work Directory"_s, u"Graphics Directory"_s, u"Resume Directory"_s};
    return names[kind];
}

const QString htmlLibrary = u"Zomara"_s;

decltype(DoHTMLExport) *htmlWriter()
{
    constexpr char name[] = "DoHTMLExport";
    const QFunctionPointer function = findEntryPoint(htmlLibrary, name);
    if (!function)
        throw ERTFException(u"Не найден метод \"%1\" в DLL \"%2\""_s.arg(QLatin1StringView(name), htmlLibrary));
    return reinterpret_cast<decltype(DoHTMLExport) *>(function);
}

} // namespace

std::int32_t createDocument(const DocumentFormat &format, const TRTFExportParams *params, Ref<IRTFExport> *document)
{
    if (document)
        document->reset();
    if (!params || !document)
        return 1;
    const auto write = [&format, own = *params](
                           const IRTFExport &filled) { return ExportRun(format, own, filled).run(); };
    document->reset(new TRTFExport(format.columnsPerLandscapePart, write, format.pictureSize));
    if (params->HostWnd)
        (*document)->SetCaption(params->HostWnd->windowTitle().remove(u"[*]"_s).left(255));
    return 0;
}

ExportRun::ExportRun(const DocumentFormat &format, const TRTFExportParams &params, const IRTFExport &document) :
    m_format(format), m_params(params), m_document(document), m_file(params.File.FileName.trimmed())
{
}

IRTFExport::Result ExportRun::run()
{
    IRTFExport::Result result = IRTFExport::Failed;
    guarded([&] {
        const bool given = !m_file.isEmpty();
        if (!given)
            m_file = chooseFile();
        const std::optional<Mode> mode =
            m_file.isEmpty() ? std::nullopt : chooseMode(given ? m_params.File.WriteMode : TRTFExportFile::NewFile);
        if (!mode) {
            result = IRTFExport::Cancelled;
            return;
        }
        write(*mode);
        result = IRTFExport::Written;
    });
    if (result == IRTFExport::Written && m_document.GetOpenAfter())
        guarded([this] { open(); });
    return result;
}

QString ExportRun::chooseFile() const
{
    QStringList filters{m_format.filter};
    if (!m_document.GetNoHtml() && hasLibrary(htmlLibrary))
        filters << u"HTML файлы (*.htm)"_s;
    const QString section = u"EXPORT"_s, key = folderKey(m_document.GetFolderKind()),
                  folder = IniFile(m_params.SettingsFile).text(section, key);
    const QString file = TFilteredTSaveDialog(u"Записать экспорт в ..."_s, folder, filters, m_params.HostWnd).ask();
    if (!file.isEmpty() && !m_params.SettingsFile.isEmpty())
        storeSettings(m_params.SettingsFile,
            [&](IniFile &settings) { settings.set(section, key, QFileInfo(file).absolutePath()); });
    return file;
}

std::optional<ExportRun::Mode> ExportRun::chooseMode(TRTFExportFile::Mode wanted) const
{
    if (QFileInfo(m_file).size() == 0 || wanted == TRTFExportFile::Overwrite)
        return Overwrite;
    if (wanted == TRTFExportFile::Append)
        return Append;
    const auto choice = TRewriteDlg(m_file, m_format.canAppend && !isHtml(), m_params.HostWnd).ask();
    return !choice ? std::nullopt : std::optional(*choice == TRewriteDlg::Append ? Append : Overwrite);
}

bool ExportRun::isHtml() const { return QFileInfo(m_file).suffix().startsWith(u"htm"_s, Qt::CaseInsensitive); }

void ExportRun::write(Mode mode) const
{
    if (m_document.GetSectionCount() == 0)
        throw ERTFException(u"Нет данных для экспорта"_s);
    if (mode == Append && !m_format.canAppend)
        throw ERTFException(u"Метод \"Дозапись в конец\" не реализован в классе %1"_s.arg(m_format.className));
    if (mode == Append && isHtml())
        throw ERTFException(u"Дозапись в конец файла \"%1\" невозможна"_s.arg(m_file));
    checkReplaceable(m_file);
    if (isHtml())
        writeHtml();
    else if (QFileInfo(m_file).suffix().compare(m_format.extension, Qt::CaseInsensitive) == 0)
        writeOwnFormat(mode);
    else
        throw ERTFException(u"Неизвестный тип файла \"%1\""_s.arg(m_file));
}

void ExportRun::writeOwnFormat(Mode mode) const
{
    std::unique_ptr<ExportProgress> progress = std::make_unique<ExportProgress>();
    if (m_document.GetSectionCount() >= m_format.progressFrom)
        progress = std::make_unique<TProgressDlg>(m_document.GetSectionCount(), m_params.HostWnd);
    m_format.write(m_file, mode == Append, m_document, *progress);
}

void ExportRun::writeHtml() const
{
    if (m_document.GetNoHtml())
        throw ERTFException(u"Экспорт в HTML запрещен"_s);
    const std::int32_t result = htmlWriter()(m_file, &m_document);
    if (result < 0)
        throw ERTFException(u"Ошибка экспорта в HTML с кодом %1"_s.arg(result & 0xFFFF, 4, 10, QLatin1Char('0')));
}

void ExportRun::open() const
{
    const bool opened = QDesktopServices::openUrl(QUrl::fromLocalFile(m_file));
    if (isHtml())
        return;
    constexpr int NoProgramForFile = 31; // the usual code of this failure
    if (!opened)
        return ShowWarning(
            u"Программа WinWord не найдена на Вашем компьютере!\n\n"
            u"Ошибка с кодом %1 при выводе файла \"%2\""_s.arg(QString::number(NoProgramForFile), m_file));
    if (m_format.hasContents && hasContents(m_document))
        ShowInfo(u"Для актуализации оглавления \nпосле загрузки файла \nщелкните на нем мышью и нажмите клавишу F9"_s,
            u"Внимание!"_s);
}
