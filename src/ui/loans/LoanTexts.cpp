#include "LoanTexts.h"

#include "AgreementFields.h"

using namespace Qt::StringLiterals;

namespace {

QString termText(const LoanItemCreateStruct &terms, const TDateManager &periods)
{
    if (!terms.isNewAgreement)
        return terms.longTerm ? u"долгосрочное"_s : u"краткосрочное"_s;
    return captionOfDate(periods, terms.term.start) + u" - "_s + captionOfDate(periods, terms.term.end);
}

QString budgetText(LendingBudget budget)
{
    const QStringList budgets = {u"федеральный"_s, u"региональный"_s, u"местный"_s};
    return u"Отчисления направляются в %1 бюджет"_s.arg(budgets[int(budget)]);
}

std::vector<PrintField> conditionsOf(const LoanItemCreateStruct &terms, const TDateManager &periods)
{
    return {
        {u"--- Условия соглашения ---"_s},
        {u"Начало выплаты процентов"_s, captionOfDate(periods, terms.interestStart)},
        {u"Режим начисления процентов"_s, terms.compound ? u"сложные проценты"_s : u"простые проценты"_s},
        {u"Годовая процентная ставка"_s, NumberText::text(terms.annualRate, 2, NumberText::Grouping::Thousands)},
    };
}

QString openingDebtText(const TLoanItem &debt)
{
    const Fixed amount = debt.GetData(0, TLoanItem::Balance).inUnits(debt.variant()->GetScaleValue());
    return DataPrecision().FormatValueSigned(
        Kind::Money, TDataPrecision::SignStyle::NegativeInBrackets, amount, TDataPrecision::Zero::Shown);
}

} // namespace

const LoanWords &loanWords(LoanKind kind)
{
    static const LoanWords words[] = {
        {u"Кредит"_s, u"Кредиты"_s, u"кредит"_s, u"Задолженность по кредиту"_s, u"Проценты по кредиту"_s},
        {u"Заем"_s, u"Займы"_s, u"заем"_s, u"Задолженность по займу"_s, u"Проценты по займу"_s},
        {u"Бюджетная ссуда"_s, u"Бюджетные ссуды"_s, u"бюджетная ссуда"_s, u"Задолженность по ссуде"_s,
            u"Проценты по ссуде"_s},
    };
    return words[int(kind)];
}

std::vector<PrintField> printedTerms(const TLoanItem &loan, ExportTarget target)
{
    const LoanItemCreateStruct terms = loan.terms();
    const TDateManager &periods = loan.variant()->periods();
    const LoanWords &words = loanWords(terms.kind);
    const bool inWorkbook = target == ExportTarget::Workbook;
    const QStringList uses = inWorkbook ? QStringList{u"текущее"_s, u"На инвестиции"_s}
                                        : QStringList{u"на другие цели"_s, u"на инвестиции"_s};

    std::vector<PrintField> lines = {
        {u"Название"_s, terms.name}, {u"Тип заемных средств"_s, inWorkbook ? words.name : words.inDocuments}};
    if (terms.isNewAgreement)
        lines.push_back({u"Название кредитующей организации"_s, terms.creditor});
    lines.push_back({u"Срок соглашения"_s, termText(terms, periods)});
    lines.push_back({u"Назначение заемных средств"_s, uses[terms.forInvestments]});
    if (terms.isNewAgreement) {
        lines.push_back({u"Валюта соглашения"_s, terms.unit.caption()});
        if (inWorkbook)
            lines.emplace_back(); // an empty row
        std::ranges::copy(conditionsOf(terms, periods), std::back_inserter(lines));
    }
    if (terms.kind == LoanKind::BudgetLoan)
        lines.push_back({budgetText(terms.budget)});
    if (!terms.isNewAgreement)
        lines.push_back({words.debt, openingDebtText(loan)});
    return lines;
}
