#include "PlanInfo.h"

#include "VariantFiles.h"
#include "VariantText.h"

#include "base/text/Cp1251.h"
#include "model/session/VariantFolder.h"
#include "widgets/FileDialog.h"
#include "widgets/OpenFile.h"
#include "widgets/TextEdits.h"

#include <QPushButton>

using namespace Qt::StringLiterals;

TfmPlanInfo::TfmPlanInfo(const TProject &project, const VariantFolder &folder, QWidget *parent) :
    Dialog(u"Сведения о варианте"_s, parent),
    m_name(project.prjName),
    m_document(project.attachedFileName),
    m_notes(new LinesEdit)
{
    Fields *f = addFields();
    f->shown(u"Предприятие:"_s, project.entName);
    f->text(u"&Название:"_s, m_name, ProjectCreateStruct::LongestPrjName);
    f->shown(u"Вид:"_s, u"%1, %2"_s.arg(VariantText::kind(project), Activity::name(project.entType).toLower()));
    f->shown(u"Период:"_s, VariantText::periods(project));
    f->shown(u"Денежная единица:"_s, project.GetMoneyUnitCaption());
    f->gap();
    f->add(u"&Описание:"_s, m_notes);
    m_notes->setTabChangesFocus(true);
    m_notes->setPlainText(project.notes.trimmed());
    const auto nameOf = [](const QString &path) { return QFileInfo(path).fileName(); };
    const auto choose = [this, &folder](QString &path) {
        const QString start = path.isEmpty() ? usualFolder() : QFileInfo(path).path(),
                      chosen = FileDialog(this, u"Документ к варианту"_s, start).ask();
        if (const QString why = chosen.isEmpty() ? QString() : folder.whyNotDocument(chosen); !why.isEmpty())
            throw Error(why);
        path = chosen.isEmpty() ? path : chosen;
        return !chosen.isEmpty();
    };
    f->picked(u"&Документ:"_s, m_document, nameOf, choose);
    m_open = addButton(u"О&ткрыть документ"_s, {}, [this] { openFile(m_document); });
    f->setDisabled(project.readOnly);
    resize(560, 420);
}

void TfmPlanInfo::updateControls()
{
    m_open->setEnabled(QFile::exists(m_document));
    okButton->setEnabled(!m_name.trimmed().isEmpty());
}

bool TfmPlanInfo::mayClose(bool confirmed)
{
    return !confirmed || Cp1251::encode(m_notes->toPlainText())
        || refuse(m_notes, u"В описании есть символы, которые нельзя сохранить."_s);
}

void TfmPlanInfo::store(TProject &project) const
{
    const QString name = m_name.trimmed(), notes = m_notes->toPlainText().trimmed().replace(u'\n', u"\r\n"_s);
    if (name == project.prjName && notes == project.notes.trimmed() && m_document == project.attachedFileName)
        return;
    project.prjName = name;
    project.notes = notes.isEmpty() ? u" "_s : notes; // a file with none has a blank
    project.attachedFileName = m_document;
    project.SetDataChanged(true);
}
