#include "RewriteDlg.h"

using namespace Qt::StringLiterals;

TRewriteDlg::TRewriteDlg(const QString &file, bool canAppend, QWidget *parent, bool *showHeader) :
    Dialog(u"Запрос"_s, parent)
{
    addText(u"Файл \"%1\" уже существует"_s.arg(file));
    Fields *fields = addFields();
    fields->heading(u"Ваш выбор"_s);
    QList<Fields::Option> choices{{Overwrite, u"Переписать"_s}};
    if (canAppend)
        choices << Fields::Option{Append, u"Дописать в конец"_s};
    fields->radios(m_choice, choices);
    if (showHeader)
        fields->check(u"Выводить шапку документа"_s, *showHeader);
    constexpr int HelpTopic = 10892;
    setHelp(HelpTopic);
}

std::optional<TRewriteDlg::Choice> TRewriteDlg::ask() { return run() ? std::optional(Choice(m_choice)) : std::nullopt; }
