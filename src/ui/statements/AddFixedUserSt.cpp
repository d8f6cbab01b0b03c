#include "AddFixedUserSt.h"

using namespace Qt::StringLiterals;

TAddFixedUserStDlg::TAddFixedUserStDlg(const QString &parent, const QList<Fields::Option> &rows, QWidget *window) :
    Dialog(u"Добавление статьи"_s, window), m_row(rows.front().id)
{
    addText(u"Выберите статью из выпадающего списка."_s);
    Fields *f = addFields();
    f->shown(u"Вставить в статью:"_s, parent);
    f->choice(u"&Название статьи:"_s, m_row, rows);
}
