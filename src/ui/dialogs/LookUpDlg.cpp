#include "LookUpDlg.h"

#include "LookUpPeriods.h"

#include "base/money/Currency.h"
#include "base/periods/PeriodCaption.h"
#include "model/session/ProjectManager.h"

#include <QComboBox>
#include <QLabel>
#include <QPainter>
#include <QPushButton>
#include <QSignalBlocker>
#include <QSpinBox>
#include <QTabWidget>

using namespace Qt::StringLiterals;

namespace {

enum LookUpPage { CommonPage, FinancePage, EconomicsPage };
constexpr int helpOfPages[] = {10054, 10052, 10053};

// Whether a period holds data: a full dot or an empty one.
QIcon dot(const QComboBox &box, bool full)
{
    const int side = box.fontMetrics().xHeight();
    QPixmap picture(box.iconSize() * box.devicePixelRatioF()); // a smaller one would be stretched
    picture.setDevicePixelRatio(box.devicePixelRatioF());
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(box.palette().color(QPalette::PlaceholderText));
    painter.setBrush(full ? painter.pen().color() : Qt::transparent);
    painter.drawEllipse(QRectF(QPointF(), box.iconSize()).center(), side / 2.0, side / 2.0);
    return picture;
}

} // namespace

TLookUpDlg::TLookUpDlg(QWidget *parent) :
    Dialog(u"Параметры расчетов"_s, parent), m_pages(new QTabWidget), m_interval(new QSpinBox)
{
    setWindowFlag(Qt::Tool); // above the windows that it changes
    const auto project = [this]() -> const TProject * { return m_views ? &m_views->Project() : nullptr; };
    Fields *f = addFields();
    f->shown(u"Предприятие:"_s, [=] { return project() ? project()->entName : QString(); });
    f->shown(u"Вариант:"_s, [=] { return project() ? project()->prjName : QString(); });
    add(m_pages);

    const auto addPage = [this](const QString &caption) {
        Fields *page = addFields();
        page->setContentsMargins(8, 8, 8, 8);
        m_pages->addTab(page, caption);
        return page;
    };
    f = addPage(u"Общие установки"_s);
    f->heading(u"Денежная единица"_s);
    m_currency = f->choice(u"&Валюта:"_s, m_settings.currency, {});
    m_scale = f->choice(u"&Масштаб:"_s, m_settings.scaleId, {}, Fields::Beside);
    f->heading(u"Период просмотра"_s);
    m_kind = f->choice(u"&Интервал:"_s, m_settings.kind, {});
    m_from = f->choice(u"&с:"_s, m_settings.from, {});
    m_to = f->choice(u"п&о:"_s, m_settings.to, {}, Fields::Beside);
    f->setWidths(1, 1);

    f = addPage(u"Финансовый анализ"_s);
    f->heading(u"Просмотр"_s);
    f->radios(m_settings.mode, {{Dynamic, u"В &динамике"_s}, {Comparison, u"&Сравнение"_s}, {OnDate, u"&На дату"_s}});
    f->addWide(m_onDate = new QLabel);
    f->gap();
    m_values = f->choice(u"&Значения:"_s, m_settings.values, {});
    m_method = f->choice(u"&Метод расчета показателей:"_s, m_settings.method,
        {{InitialValues, u"Исходные значения"_s}, {Deviations, u"Абсолютные отклонения"_s},
            {GrowthRates, u"Относительные темпы изменения, %"_s},
            {Indices, u"Темпы (индексы) изменения показателей"_s}});
    m_basis = f->choice(u"Б&азовый период:"_s, m_settings.basis, {});
    f->add(u"Число периодов:"_s, m_interval);
    connect(m_interval, &QSpinBox::valueChanged, this, [this](int value) {
        m_settings.interval = value;
        updateControls();
    });

    f = addPage(u"Экономический анализ"_s);
    m_basePeriod = f->choice(u"Б&азовый период:"_s, m_settings.basePeriod, {});

    const auto offerHelp = [this](int page) { setHelp(helpOfPages[page]); };
    connect(m_pages, &QTabWidget::currentChanged, this, offerHelp);
    offerHelp(CommonPage);
    m_apply = addButton(u"П&рименить"_s, {}, [this] { apply(); });
    m_reset = addButton(u"С&брос"_s, {}, [this] { reload(); });
}

void TLookUpDlg::SetViewManager(TViewManager *views)
{
    if (std::exchange(m_views, views) == views)
        return;
    if (!views)
        hide();
    else
        reload(); // also while it is hidden: it takes its size from its texts before it is shown
}

void TLookUpDlg::showEvent(QShowEvent *event)
{
    if (m_views)
        reload();
    Dialog::showEvent(event);
    focusFirstField();
}

// Between the variant and the dialog

TLookUpDlg::Settings TLookUpDlg::load() const
{
    const TProject &project = m_views->Project();
    const LookUpWindow &window = project.lookUp();
    const AnalysisSettings &analysis = project.analysis;
    return {.kind = int(window.kind == PeriodKind::None ? project.periods().kind() : window.kind),
        .from = window.from,
        .to = window.to,
        .currency = project.GetCurrencyID(),
        .scaleId = window.scaleId,
        .mode = analysis.inDynamics,
        .method = analysis.type,
        .values = analysis.perPeriod,
        .basis = analysis.basis,
        .interval = std::max(std::abs(analysis.basicPeriod), 2),
        .basePeriod = analysis.basePeriod};
}

void TLookUpDlg::reload()
{
    m_settings = load();
    m_listedKind = m_settings.kind;
    for (Fields *fields : findChildren<Fields *>())
        fields->refresh();
    updateControls();
    m_stored = m_settings;
    updateControls();
}

bool TLookUpDlg::apply()
{
    if (!m_views->CommitEdits()) // a typed amount is in the money unit that was shown
        return false;
    TProject &project = m_views->Project();
    if (m_settings.from == m_settings.to)
        m_settings.mode = OnDate;
    project.analysis.inDynamics = m_settings.mode;
    project.analysis.perPeriod = m_settings.values;
    project.analysis.type = m_settings.method;
    project.analysis.basis = AnalysisSettings::Basis(m_settings.basis);
    project.analysis.basicPeriod = m_settings.basis == FixedInterval ? m_settings.interval : 0;
    project.analysis.basePeriod = m_settings.basePeriod;
    const auto scales = Currency::scales();
    const auto scale = std::find_if(
        scales.begin(), scales.end(), [this](const Currency::Scale &s) { return s.id == m_settings.scaleId; });
    m_views->SetLookUp({.kind = PeriodKind(m_settings.kind),
        .from = m_settings.from,
        .to = m_settings.to,
        .scale = scale == scales.end() ? 1 : scale->value,
        .scaleId = m_settings.scaleId});
    SendCommand(m_views, {.id = Vm::LookUpApplied});
    if (MessageWindow *main = m_views->Owner().MainWindow)
        main->post({.id = Vm::ProjectActivated, .arg = &project});
    reload();
    return true;
}

bool TLookUpDlg::mayClose(bool confirmed) { return !confirmed || apply(); }

// Lists

void TLookUpDlg::refill(QComboBox *box, const Options &options, int &value, bool otherwiseLast)
{
    const bool offered = std::any_of(
        options.begin(), options.end(), [value](const Fields::Option &option) { return option.id == value; });
    if (!offered)
        value = options.isEmpty() ? 0 : otherwiseLast ? options.back().id : options.front().id;
    Fields::setOptions(box, options);
    box->setCurrentIndex(box->findData(value));
    box->setEnabled(options.size() > 1);
}

void TLookUpDlg::updateControls()
{
    if (!m_views)
        return;
    const TProject &project = m_views->Project();
    const Currency::Entry &currency = Currency::byCode(m_settings.currency);
    Options scales;
    for (const Currency::Scale &scale : Currency::scales())
        scales.append({scale.id, QString::fromUtf16(scale.name)});
    refill(m_currency, {{currency.code, QString::fromUtf16(currency.name)}}, m_settings.currency);
    refill(m_scale, scales, m_settings.scaleId);
    fillPeriods(project);
    int before = 0;
    for (int i = 0; i < m_from->count(); ++i)
        before += m_from->itemData(i).toInt() >= m_settings.from && m_from->itemData(i).toInt() < m_settings.to;
    fillAnalysis(project, before);
    m_onDate->setText(m_settings.mode == OnDate ? m_to->currentText() : u" "_s); // empty, it keeps its height
    m_pages->setTabVisible(EconomicsPage, !project.IsSimplifiedTax());
    okButton->setEnabled(m_settings.from <= m_settings.to);
    m_apply->setEnabled(okButton->isEnabled() && m_settings != m_stored);
    m_reset->setEnabled(m_settings != m_stored);
}

void TLookUpDlg::fillPeriods(const TProject &project)
{
    Options kinds, periods, before;
    for (int kind = 1; kind <= int(project.periods().kind()); ++kind)
        kinds.append({kind, PeriodKindName(PeriodKind(kind))});
    refill(m_kind, kinds, m_settings.kind);
    if (std::exchange(m_listedKind, m_settings.kind) != m_settings.kind)
        m_settings.from = m_settings.to = 0; // all that there are
    for (const ShownPeriod &period : shownPeriods(project.periods(), PeriodKind(m_settings.kind)))
        periods.append({period.last, period.caption});
    refill(m_from, periods, m_settings.from);
    refill(m_to, periods, m_settings.to, true);
    for (int i = 0; i < int(periods.size()); ++i) {
        const bool isFilled = project.HasItemThat(std::min(periods[i].id, project.periods().lastIndex()));
        for (QComboBox *box : {m_from, m_to})
            box->setItemIcon(i, dot(*box, isFilled));
    }
    std::copy_if(periods.begin(), periods.end(), std::back_inserter(before),
        [this](const Fields::Option &period) { return period.id >= m_settings.from && period.id < m_settings.to; });
    refill(m_basePeriod, before, m_settings.basePeriod);
    m_basePeriod->setEnabled(!before.isEmpty());
}

void TLookUpDlg::fillAnalysis(const TProject &project, int periodsBefore)
{
    const QString average =
        project.IsSimplifiedTax() ? u"Усредненные по доходам и расходам"_s : u"Усредненные по форме 2"_s;
    Options values = {{PerPeriod, u"По периоду"_s}, {PerYear, u"Приведенные к году"_s},
        {SinceYearBegan, u"Нарастающим итогом в пределах года"_s}, {Average, average}};
    if (!project.isFact)
        values = {values[PerPeriod], values[SinceYearBegan]};
    else if (m_settings.mode == OnDate)
        values = {values[SinceYearBegan], values[Average]};
    refill(m_values, values, m_settings.values);

    const bool compares = m_settings.mode == Dynamic && m_settings.values != SinceYearBegan;
    if (!compares)
        m_settings.method = InitialValues;
    m_method->setCurrentIndex(m_settings.method);
    m_method->setEnabled(compares);

    Options bases;
    if (m_settings.method != InitialValues) {
        bases = {{FirstPeriod, u"Первый период анализа"_s}, {PreviousPeriod, u"Предыдущий период"_s}};
        if (periodsBefore > 1)
            bases.append({FixedInterval, u"Фиксированный интервал"_s});
        bases << Options{{Minimum, u"Минимальное значение"_s}, {Maximum, u"Максимальное значение"_s}};
    }
    refill(m_basis, bases, m_settings.basis);
    const QSignalBlocker quiet(m_interval);
    m_interval->setRange(2, std::max(periodsBefore, 2));
    m_interval->setValue(m_settings.interval);
    m_settings.interval = m_interval->value();
    m_interval->setEnabled(m_settings.basis == FixedInterval);
}
