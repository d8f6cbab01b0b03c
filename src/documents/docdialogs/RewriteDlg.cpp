#include "RewriteDlg.h"

#include <QLabel>

using namespace Qt::StringLiterals;

TRewriteDlg::TRewriteDlg(const QString &file, bool canAppend, QWidget *parent, bool *showHeader) : Dialog(u"Запрос"_s, parent)
{
    auto *question = new QLabel(u"Файл \"%1\" уже существует"_s.arg(file));
    question->setTextFormat(Qt::PlainText);
    question->setWordWrap(true);
    question->setMinimumWidth(320);
    add(question);
    Fields *fields = addFields();
    fields->heading(u"Ваш выбор"_s);
    QList<Fields::Option> choices{{Overwrite, u"Переписать"_s}};
    if (canAppend)
        choices << Fields::Option{Append, u"Дописать в конец"_s};
    fields->radios(m_choice, choices);
    if (showHeader)
        fields->check(u"Выводить шапку документа"_s, *showHeader);
    setHelp(10892);
}

std::optional<TRewriteDlg::Choice> TRewriteDlg::ask()
{
    return run() ? std::optional(Choice(m_choice)) : std::nullopt;
}
