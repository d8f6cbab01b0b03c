#include "ImportCommand.h"

#include "MainPlanForm.h"
#include "OrgMans.h"
#include "VariantFiles.h"

#include "base/files/SafeFile.h"
#include "base/text/Cp1251.h"
#include "model/import/FedImport.h"
#include "model/session/ProjectManager.h"

#include <QPlainTextEdit>
#include <QPushButton>

using namespace Qt::StringLiterals;

namespace {

class ImportWindows final : public ImportDialogs {
public:
    explicit ImportWindows(TMainPlanForm &form) : m_form(form) { }

    bool AskImportVariantName(ProjectCreateStruct &wishes) override
    {
        TImportAskNameDlg dialog(m_form.manager(), wishes, &m_form);
        if (!dialog.run())
            return false;
        wishes = dialog.wishes();
        return true;
    }

    bool ShowImportProtocol(const QStringList &errors, bool hasVariant) override
    {
        return TImportErrorDlg(errors, hasVariant, &m_form).run();
    }

private:
    TMainPlanForm &m_form;
};

QString branchCaption(const ProjectCreateStruct &wishes)
{
    if (!wishes.CodeOKVED.isEmpty())
        return GetOKVEDCaption(wishes.CodeOKVED);
    return wishes.ExtraCode.isEmpty() ? QString() : GetOKONXCaption(wishes.ExtraCode);
}

} // namespace

void ImportDataFile(TMainPlanForm &form)
{
    const QString fileName = AskDataFileToImport(&form);
    ImportWindows windows(form);
    if (!fileName.isEmpty())
        ImportFromFedFile(form.manager(), fileName, windows);
}

TImportAskNameDlg::TImportAskNameDlg(TProjectManager &manager, const ProjectCreateStruct &wishes, QWidget *parent) :
    Dialog(u"Импорт данных"_s, parent), m_wishes(wishes)
{
    const auto choose = [this, &manager, ofFile = wishes](QString &enterprise) {
        ProjectCreateStruct chosen = ofFile;
        if (!OrgMans::EditProjectEnterprise(manager, chosen, this))
            return false;
        chosen.PrjName = m_wishes.PrjName;
        m_wishes = chosen;
        enterprise = chosen.EntName;
        if (m_wishes.PrjName.isEmpty())
            m_variantName->setFocus();
        return true;
    };
    Fields *f = addFields();
    f->heading(u"Исходное предприятие"_s);
    f->shown(u"Название:"_s, wishes.EntName);
    f->shown(u"ОКПО:"_s, wishes.CodeOKPO);
    f->shown(u"ИНН:"_s, wishes.CodeINN);
    f->shown(u"Отрасль:"_s, branchCaption(wishes));
    f->heading(u"Новый вариант"_s);
    f->picked(u"&Предприятие:"_s, m_enterprise, std::identity(), choose)->setHint(u"Выбор предприятия"_s);
    m_variantName = f->text(u"&Вариант:"_s, m_wishes.PrjName, ProjectCreateStruct::LongestPrjName);
    resize(520, sizeHint().height());
}

ProjectCreateStruct TImportAskNameDlg::wishes() const
{
    ProjectCreateStruct named = m_wishes;
    named.PrjName = named.PrjName.trimmed();
    return named;
}

void TImportAskNameDlg::updateControls()
{
    okButton->setEnabled(!m_enterprise.isEmpty() && !m_wishes.PrjName.trimmed().isEmpty());
}

TImportErrorDlg::TImportErrorDlg(const QStringList &errors, bool hasVariant, QWidget *parent) :
    Dialog(u"Протокол импорта данных"_s, parent), m_text(protocolText(errors))
{
    constexpr int LeastLines = 12, MostLines = 24, Letters = 90;
    auto *memo = new QPlainTextEdit(m_text.chopped(1));
    memo->setReadOnly(true);
    memo->setTabChangesFocus(true);
    memo->setTextInteractionFlags(Qt::TextSelectableByMouse | Qt::TextSelectableByKeyboard);
    const int lines = std::clamp(memo->blockCount(), LeastLines, MostLines);
    memo->setMinimumSize(Letters * fontMetrics().averageCharWidth(), (lines + 1) * fontMetrics().lineSpacing());
    add(memo);
    addButton(u"&Сохранить"_s, u"Сохранение протокола в файле"_s, [this] { save(); });
    okButton->setText(u"&Продолжить"_s);
    okButton->setEnabled(hasVariant);
}

void TImportErrorDlg::save()
{
    const QString fileName = AskTextFileToSave(this, u"Протокол импорта"_s);
    if (!fileName.isEmpty())
        SafeFile::replace(fileName, Cp1251::encode(QString(m_text).replace(u'\n', u"\r\n"_s)).value());
}
