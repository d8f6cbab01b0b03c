#include "ProblemsSetup.h"

#include <QCheckBox>

using namespace Qt::StringLiterals;

namespace {

using F = ProblemsFilter;

constexpr struct {
    F::Group group;
    const char16_t *caption;
} groups[] = {
    {F::Form1, u"Форма № &1"},
    {F::Form2, u"Форма № &2"},
    {F::Form4, u"Форма № &4"},
    {F::Eva, u"EVA"},
    {F::TaxRisk, u"&Оценка риска налоговой проверки"},
    {F::Property, u"&Имущество и источники"},
    {F::IncomeAndExpenses, u"&Доходы и расходы"},
    {F::Other, u"&Прочие"},
};

constexpr struct {
    F::Group group; // without which there is nothing to compare
    F::Check check;
    const char16_t *caption;
} checks[] = {
    {F::Form1, F::YearBeginAndPeriodEnd1, u"Форма № 1: начало года и конец периода"},
    {F::Form2, F::AnalogAndReportPeriod2, u"Форма № 2: аналогичный и отчетный период"},
    {F::Form4, F::YearBeginAndPeriodEnd4, u"Форма № 4: аналогичный и отчетный период"},
};

} // namespace

TfmProblemsSetup::TfmProblemsSetup(const ProblemsFilter &filter, QWidget *parent) :
    Dialog(u"Настройка проблем"_s, parent), m_filter(filter)
{
    Fields *f = addFields();
    f->heading(u"Показывать ошибки и недочеты"_s);
    for (const auto &[group, caption] : groups) {
        m_groups[group] = filter.shows(group);
        f->check(QString::fromUtf16(caption), m_groups[group]);
    }
    f->heading(u"Сравнивать"_s);
    for (const auto &[group, check, caption] : checks) {
        m_checks[check] = filter.shows(check);
        m_checkBoxes[check] = f->check(QString::fromUtf16(caption), m_checks[check]);
    }
}

void TfmProblemsSetup::updateControls()
{
    for (const auto &[group, check, caption] : checks)
        m_checkBoxes[check]->setEnabled(m_groups[group]);
}

ProblemsFilter TfmProblemsSetup::filter() const
{
    ProblemsFilter chosen = m_filter;
    for (const auto &[group, caption] : groups)
        chosen.set(group, m_groups[group]);
    for (const auto &[group, check, caption] : checks)
        chosen.set(check, m_checks[check]);
    return chosen;
}
