#include "ExportTables.h"

#include "ui/views/PrimaryForm.h"
#include "widgets/Dialog.h"
#include "widgets/MsgUtils.h"

#include <QPushButton>

using namespace Qt::StringLiterals;

namespace {

class SelectTablesDlg final : public Dialog {
public:
    SelectTablesDlg(const std::vector<TPrimaryForm *> &views, QWidget *window) :
        Dialog(u"Список экспорта в MS Excel"_s, window), chosen(qsizetype(views.size()), true)
    {
        Fields *fields = addFields();
        for (std::size_t i = 0; i < views.size(); ++i)
            fields->check(views[i]->GetViewName().replace(u'&', u"&&"_s), chosen[qsizetype(i)]);
    }

    QList<bool> chosen;

private:
    void updateControls() override { okButton->setEnabled(chosen.contains(true)); }
};

} // namespace

std::vector<TPrimaryForm *> SelectTablesForExcel(const std::vector<TPrimaryForm *> &views, QWidget *window)
{
    SelectTablesDlg dialog(views, window);
    std::vector<TPrimaryForm *> chosen;
    if (!dialog.run())
        return chosen;
    for (std::size_t i = 0; i < views.size(); ++i) {
        if (dialog.chosen[qsizetype(i)])
            chosen.push_back(views[i]);
    }
    return chosen;
}

void ShowXLExceedDlg(const QStringList &names)
{
    ShowWarning(u"В этих таблицах больше 255 столбцов, в MS Excel они не экспортируются:\n\n"_s + names.join(u'\n'));
}
