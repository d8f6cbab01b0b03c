#include "VarCreateParams.h"

#include "PeriodEdit.h"

#include "base/periods/PeriodCaption.h"

#include <QCheckBox>
#include <QComboBox>
#include <QHBoxLayout>
#include <QLabel>

#include <algorithm>

using namespace Qt::StringLiterals;
using P = ProjectCreateStruct;

namespace {

// The options that this page owns among the variant's letters.
constexpr char16_t Beginning = u'j', AgriculturalTax = u'E', TaxFromStart = u'e', Liquidation = u'l';

int monthNumber(QDate date) { return date.year() * 12 + date.month() - 1; }
QDate monthOf(int number) { return number ? QDate(number / 12, number % 12 + 1, 1) : QDate(); }

// A control beside a list that has nothing to offer.
QWidget *unavailable(QWidget *control, QComboBox *emptyList)
{
    auto *pair = new QWidget;
    auto *line = new QHBoxLayout(pair);
    line->setContentsMargins({});
    line->addWidget(control);
    line->addWidget(emptyList, 1);
    pair->setEnabled(false);
    return pair;
}

} // namespace

TpgVarCreateParams::TpgVarCreateParams(ProjectCreateStruct &params, WizardMode mode) : m_params(params), m_mode(mode)
{
    if (mode == WizardMode::Change) {
        m_periods = VariantPeriods::of(params);
        m_interval = int(m_periods.kind);
        const auto has = [&](char16_t letter) { return params.FlagLetters.contains(letter); };
        m_beginning = has(Beginning) && params.BeginningWorkDate.isValid() ? monthNumber(params.BeginningWorkDate) : 0;
        m_agriculturalTax = has(AgriculturalTax);
        m_taxFromStart = has(TaxFromStart);
        m_liquidation = has(Liquidation);
    }

    shown(u"Предприятие:"_s, [this] { return m_params.EntName; });
    shown(u"Вариант:"_s, [this] { return m_params.PrjName.trimmed(); });
    if (mode == WizardMode::Change && params.IsFact)
        shown(u"Тип:"_s, u"Фактический вариант"_s);
    m_periodHeading = heading({});
    m_intervalBox = choice(u"&Интервал:"_s, m_interval, VariantLists::intervals());
    m_intervalBox->setEnabled(mode == WizardMode::Create);
    m_first = addPeriod(u"&С:"_s, m_periods.first, NewRow);
    m_last = addPeriod(u"П&о:"_s, m_periods.last, Beside);
    m_beginningBox = choice(u"&Начало работы:"_s, m_beginning, {});
    m_beginningBox->setToolTip(u"Учет даты начала функционирования предприятия"_s);
    gap();
    m_liquidationBox = check(u"&Ликвидация в конце прогнозного периода"_s, m_liquidation);
    m_agriculturalTaxBox = check(u"Плательщик &ЕСХН"_s, m_agriculturalTax);
    m_taxFromStartBox = check(u"ЕСХН с начала пл&анирования"_s, m_taxFromStart);
    addSources();
    setWidths(1, 1);
}

void TpgVarCreateParams::addSources()
{
    auto *kinds = new QComboBox;
    kinds->addItems({u"Факт"_s, u"План"_s});
    gap();
    m_sources.variant = unavailable(kinds, new QComboBox);
    m_sources.label = add({}, m_sources.variant);
    m_sources.patternIsBase = new QCheckBox(u"Исполь&зовать как базовый"_s);
    m_sources.patternIsBase->setEnabled(false);
    addWide(m_sources.patternIsBase);
    m_sources.import = unavailable(new QCheckBox(u"Импорт данны&х за:"_s), new QComboBox);
    addWide(m_sources.import);
}

void TpgVarCreateParams::showSources()
{
    const bool isNew = m_mode == WizardMode::Create, hasPattern = isNew && !m_params.IsFact;
    m_sources.label->setText(hasPattern ? u"Вариант-шаблон:"_s : u"&Базовый вариант:"_s);
    m_sources.label->setEnabled(false);
    m_sources.label->setVisible(isNew || !m_params.IsFact);
    m_sources.variant->setVisible(isNew || !m_params.IsFact);
    m_sources.patternIsBase->setChecked(
        isNew && m_params.PlanKind == P::OperatingEnterpriseProject && m_params.BaseVarNum > 0);
    m_sources.patternIsBase->setVisible(hasPattern);
    m_sources.import->setVisible(hasPattern);
}

PeriodEdit *TpgVarCreateParams::addPeriod(const QString &label, QDate &start, Place place)
{
    auto *edit = new PeriodEdit(place == NewRow ? VariantLists::Case::From : VariantLists::Case::To);
    add(label, edit, place);
    connect(edit, &PeriodEdit::edited, this, [this, &start](QDate date) {
        start = date;
        Q_EMIT edited();
    });
    return edit;
}

void TpgVarCreateParams::Activate()
{
    m_periodHeading->setText(m_params.IsFact ? u"Период анализа"_s : u"Период планирования"_s);
    const bool isPlan = !m_params.IsFact, isFarm = isPlan && m_params.EntType == P::Agriculture;
    m_liquidationBox->setVisible(isPlan);
    m_agriculturalTaxBox->setVisible(isFarm);
    m_taxFromStartBox->setVisible(isFarm);
    showSources();
    refresh();
}

void TpgVarCreateParams::updateControls()
{
    const auto interval = PeriodKind(m_interval);
    if (m_mode == WizardMode::Create && (m_isFact != m_params.IsFact || m_periods.kind != interval))
        m_periods = VariantPeriods::usual(interval, m_params.IsFact, QDate::currentDate());
    m_isFact = m_params.IsFact;
    showPeriods();
    offerBeginnings();
    m_taxFromStartBox->setEnabled(m_agriculturalTax && startsTheYear());
    m_taxFromStart = m_taxFromStart && startsTheYear();
    m_taxFromStartBox->setChecked(m_taxFromStart);
}

void TpgVarCreateParams::showPeriods()
{
    constexpr int FirstFactYear = 1991, FirstPlanYear = 2000;
    const int firstYear = m_params.IsFact ? FirstFactYear : FirstPlanYear;
    m_first->show(m_periods.kind, m_periods.first, firstYear);
    m_last->show(m_periods.kind, m_periods.last, firstYear);
    m_first->setEnabled(m_mode == WizardMode::Create || m_params.IsFact);
}

// A young enterprise may have begun to work in the first year of the variant: from February to the end of period 1.
// What is chosen stays when the variant starts at another time: the enterprise began when it did.
void TpgVarCreateParams::offerBeginnings()
{
    const QDate end = m_periods.first.addMonths(monthsPerPeriod(m_periods.kind));
    VariantLists::Options options{{0, u"не учитывается"_s}};
    for (QDate month(m_periods.first.year(), 2, 1); month < end; month = month.addMonths(1))
        options.append({monthNumber(month), PeriodCaption(PeriodKind::Month, month.addMonths(1))});
    const bool isOffered =
        std::any_of(options.begin(), options.end(), [this](const Option &option) { return option.id == m_beginning; });
    if (!isOffered)
        options.append({m_beginning, PeriodCaption(PeriodKind::Month, monthOf(m_beginning + 1))});
    setOptions(m_beginningBox, options);
    m_beginningBox->setCurrentIndex(m_beginningBox->findData(m_beginning));
    m_beginningBox->setEnabled(options.size() > 1 && m_params.BaseVarNum.value_or(0) <= 0);
}

bool TpgVarCreateParams::startsTheYear() const { return m_periods.first.month() == 1; }

QWidget *TpgVarCreateParams::firstField()
{
    return m_mode == WizardMode::Create ? static_cast<QWidget *>(m_intervalBox) : m_params.IsFact ? m_first : m_last;
}

TwndWizardPage::Obstacle TpgVarCreateParams::obstacle() const { return {m_periods.problem(m_params.IsFact), true}; }

void TpgVarCreateParams::Store()
{
    m_periods.store(m_params);
    m_params.LinkedVarNum.reset();
    if (m_mode == WizardMode::Create) {
        m_params.InTotal = 0;
        m_params.FlagLetters.clear();
    }
    m_params.BeginningWorkDate = monthOf(m_beginning);
    const bool isPlan = !m_params.IsFact, isFarm = isPlan && m_params.EntType == P::Agriculture;
    const struct {
        char16_t letter;
        bool chosen;
    } owned[] = {
        {Beginning, m_beginning != 0},
        {AgriculturalTax, isFarm && m_agriculturalTax},
        {TaxFromStart, isFarm && m_taxFromStart}, // it waits for the tax
        {Liquidation, isPlan && m_liquidation},
    };
    QString &letters = m_params.FlagLetters;
    for (const auto &option : owned) {
        letters.remove(option.letter);
        if (option.chosen)
            letters += option.letter;
    }
    std::sort(letters.begin(), letters.end());
}

QString TpgVarCreateParams::helpTopic() const
{
    const bool isProject =
        m_params.PlanKind == P::OperatingEnterpriseProject || m_params.PlanKind == P::NewEnterpriseProject;
    const QString changeTopic = u"10191"_s, projectTopic = u"PARAM_INV"_s, createTopic = u"10194"_s;
    return m_mode == WizardMode::Change ? changeTopic : isProject ? projectTopic : createTopic;
}
