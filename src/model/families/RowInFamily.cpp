#include "Family.h"

// What a row asks of its family, and the problems that it files there.

TVyrItem *TVyrItem::GetImportItem() const
{
    const ImportKey key = importKey();
    const VariantContext *context = variant();
    if (!key || !context)
        return nullptr;
    if (key.family != 0)
        return context->findRow(key);
    return GetFamily()->FindItem(ItemId::of(key.group, key.ident));
}

void TVyrItem::addProblem(Severity severity, int period, int number, const QString &text)
{
    TFamily *family = GetFamily();
    if (!family)
        throw EDataObjError(
            QStringLiteral("В классе %1 не задан объект-владелец (Owner)").arg(QLatin1StringView(className())));
    TErrorList &list = severity == Severity::Error ? family->errors : family->warnings;
    list.Add(
        {.MessageID = number, .DateIndex = period, .GroupNo = GetGroupNo(), .IdentNo = GetIdentNo(), .Text = text});
}

void TVyrItem::DeleteProblems(PeriodRange periods)
{
    if (TFamily *family = GetFamily())
        family->DeleteProblems(id(), periods);
}

void TVyrItem::DeleteErrorsWithId(const ProblemText &problem, PeriodRange periods)
{
    if (TFamily *family = GetFamily())
        family->errors.DeleteOf(GetGroupNo(), GetIdentNo(), periods.from, periods.to, problem.number);
}
