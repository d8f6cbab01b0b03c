#include "PrjWarningDlg.h"

#include "model/variant/Project.h"

#include <QPushButton>

using namespace Qt::StringLiterals;

TPrjWarningDlg::TPrjWarningDlg(const ProjectCreateStruct &variant, QWidget *parent) : Dialog(u"Внимание!"_s, parent)
{
    addText(u"Вариант, загруженный из файла, необходимо отождествить с одним из предприятий в списке программы "
            "или создать для него новое предприятие!!!"_s);
    Fields *f = addFields();
    const bool hasDetails = variant.OrgExtInfo && !variant.OrgExtInfo->okved.isEmpty();
    const std::pair<QString, QString> known[] = {{u"Предприятие:"_s, variant.EntName},
        {u"ОКВЭД:"_s, GetOKVEDCaption(hasDetails ? variant.OrgExtInfo->okved : variant.CodeOKVED)},
        {u"ОКПО:"_s, variant.CodeOKPO}, {u"ИНН:"_s, variant.CodeINN}};
    for (const auto &[label, text] : known)
        f->shown(label, text);
    cancelButton->hide();
    resize(480, 240);
}
