#include "VarCreateParams.h"

#include "PeriodEdit.h"

#include "base/periods/PeriodCaption.h"

#include <QCheckBox>
#include <QComboBox>
#include <QLabel>

#include <algorithm>

using namespace Qt::StringLiterals;
using P = ProjectCreateStruct;

namespace {

// The options that this page owns among the variant's letters.
constexpr char16_t Beginning = u'j', AgriculturalTax = u'E', TaxFromStart = u'e', Liquidation = u'l';

int monthNumber(QDate date) { return date.year() * 12 + date.month() - 1; }
QDate monthOf(int number) { return number ? QDate(number / 12, number % 12 + 1, 1) : QDate(); }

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
    Fields *f = m_sources.fields = new Fields;
    auto *kinds = new QComboBox;
    kinds->addItems({u"Факт"_s, u"План"_s});
    m_sources.label = f->add({}, kinds);
    f->choice({}, m_sources.variant, {}, Beside)->setEnabled(false);
    m_sources.baseBox = f->check(u"Исполь&зовать как базовый"_s, m_sources.patternIsBase);
    m_sources.baseBox->setEnabled(false); // until a pattern is chosen
    m_sources.importBox = f->check(u"Импорт данны&х за:"_s, m_sources.imports);
    f->addWide(m_sources.dates = new QComboBox);
    connect(f, &Fields::edited, this, &Fields::edited);
    gap();
    addWide(f);
}

void TpgVarCreateParams::showSources()
{
    const bool isNew = m_mode == WizardMode::Create, hasPattern = isNew && !m_params.IsFact;
    m_sources.fields->setVisible(isNew || !m_params.IsFact);
    m_sources.label->setText(hasPattern ? u"Вариант-шаблон:"_s : u"&Базовый вариант:"_s);
    m_sources.patternIsBase = isNew && m_params.PlanKind == P::OperatingEnterpriseProject && m_params.BaseVarNum > 0;
    for (QWidget *part : std::initializer_list<QWidget *>{m_sources.baseBox, m_sources.importBox, m_sources.dates})
        part->setVisible(hasPattern);
    m_sources.fields->refresh();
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
    m_taxFromStart = m_taxFromStart && m_taxFromStartBox->isEnabled();
    m_taxFromStartBox->setChecked(m_taxFromStart);
    m_sources.dates->setEnabled(m_sources.imports);
}

void TpgVarCreateParams::showPeriods()
{
    const int firstYear = m_params.IsFact ? 1991 : 2000;
    m_first->show(m_periods.kind, m_periods.first, firstYear);
    m_last->show(m_periods.kind, m_periods.last, firstYear);
    m_first->setEnabled(m_mode == WizardMode::Create || m_params.IsFact);
}

// An enterprise that began to work later than the first year of the variant, up to the end of the first period.
void TpgVarCreateParams::offerBeginnings()
{
    const QDate end = m_periods.first.addMonths(monthsPerPeriod(m_periods.kind));
    VariantLists::Options options{{0, u"не учитывается"_s}};
    for (QDate month(m_periods.first.year(), 2, 1); month < end; month = month.addMonths(1))
        options.append({monthNumber(month), PeriodCaption(PeriodKind::Month, month.addMonths(1))});
    const bool isOffered =
        std::any_of(options.begin(), options.end(), [this](const Option &option) { return option.id == m_beginning; });
    if (!isOffered && m_periods.first == VariantPeriods::of(m_params).first) // the variant has had it so far
        options.append({m_beginning, PeriodCaption(PeriodKind::Month, monthOf(m_beginning + 1))});
    setOptions(m_beginningBox, options);
    if (m_beginningBox->findData(m_beginning) < 0)
        m_beginning = 0;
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
    const bool isPlan = !m_params.IsFact, paysTax = isPlan && m_params.EntType == P::Agriculture && m_agriculturalTax;
    const struct {
        char16_t letter;
        bool chosen;
    } owned[] = {
        {Beginning, m_beginning != 0},
        {AgriculturalTax, paysTax},
        {TaxFromStart, paysTax && m_taxFromStart},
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
    return m_mode == WizardMode::Change ? u"10191"_s : isProject ? u"PARAM_INV"_s : u"10194"_s;
}
