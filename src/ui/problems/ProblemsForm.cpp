#include "ProblemsForm.h"

#include "base/periods/DayNumber.h"
#include "base/periods/PeriodCaption.h"
#include "base/settings/IniFile.h"
#include "base/settings/SettingsFolder.h"
#include "model/problems/ProblemsFilter.h"
#include "model/session/Problems.h"
#include "model/variant/Project.h"
#include "ui/export/ExportSettings.h"
#include "widgets/ChoiceBox.h"
#include "widgets/MsgUtils.h"

#include <QLabel>
#include <QPlainTextEdit>
#include <QScrollBar>
#include <QToolBar>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

namespace {

const QString FromKey = u"ProblemsFrom"_s, ToKey = u"ProblemsTo"_s;

QString sectionOf(const TProject &project) { return u"Project %1"_s.arg(project.varNum.value_or(0)); }

// The groups of checks that the user can hide in the problems setup.
constexpr struct {
    ProblemsFilter::Group group;
    const char16_t *caption;
    bool simplifiedTax = false;
} checkGroups[] = {{ProblemsFilter::Form1, u"Форма № 1"}, {ProblemsFilter::Form2, u"Форма № 2"},
    {ProblemsFilter::Form4, u"Форма № 4"}, {ProblemsFilter::Eva, u"EVA"},
    {ProblemsFilter::TaxRisk, u"Оценка риска налоговой проверки"},
    {ProblemsFilter::Property, u"Имущество и источники", true},
    {ProblemsFilter::IncomeAndExpenses, u"Доходы и расходы", true}, {ProblemsFilter::Other, u"Прочие"}};

// Those of this variant, and whether their problems are shown. A plan always shows all its problems.
QList<std::pair<QString, bool>> groupsOf(const TProject &project)
{
    QList<std::pair<QString, bool>> groups;
    for (const auto &[group, caption, simplifiedTax] : checkGroups) {
        if (project.isFact && simplifiedTax == project.IsSimplifiedTax())
            groups.append({QString::fromUtf16(caption), problemsFilter().shows(group)});
    }
    return groups;
}

QString sourcesText(const TProject &project)
{
    constexpr int LongestWithoutAll = 38;
    QStringList shown;
    for (const auto &[caption, isShown] : groupsOf(project)) {
        if (isShown)
            shown += caption;
    }
    const QString text = shown.join(u", "_s);
    return text.size() > LongestWithoutAll ? u"Все (%1)"_s.arg(text) : text;
}

} // namespace

void TfmProblems::FormCreate()
{
    auto *bar = new QToolBar;
    bar->addAction(u"Весь период"_s, this, [this] { guarded([this] { choose(offered()); }); });
    bar->addWidget(new QLabel(u" с "_s));
    bar->addWidget(m_from = new ChoiceBox);
    bar->addWidget(new QLabel(u"  по "_s));
    bar->addWidget(m_to = new ChoiceBox);
    bar->addWidget(m_groups = new QLabel);
    m_groups->setTextFormat(Qt::RichText);
    m_groups->setIndent(12);
    for (QComboBox *box : {m_from, m_to})
        box->setSizeAdjustPolicy(QComboBox::AdjustToContents);
    connect(m_from, &QComboBox::activated, this,
        [this] { guarded([this] { choose({chosen().from, std::max(chosen().from, chosen().to)}); }); });
    connect(m_to, &QComboBox::activated, this,
        [this] { guarded([this] { choose({std::min(chosen().from, chosen().to), chosen().to}); }); });

    m_text = new QPlainTextEdit;
    m_text->setReadOnly(true);
    m_text->setFrameShape(QFrame::NoFrame);
    body()->addWidget(bar);
    body()->addWidget(m_text);
    m_text->setFocus();
    UpdateView();
    TPrimaryForm::FormCreate();
}

void TfmProblems::UpdateView()
{
    FillPeriods();
    UpdateGroupLabels();
    FillText();
}

bool TfmProblems::handle(VmMessage &message)
{
    switch (message.id) {
    case Vm::ProblemsChanged: UpdateGroupLabels(); [[fallthrough]];
    case Vm::UpdateGrid: FillText(); return true;
    default: return TPrimaryForm::handle(message);
    }
}

// The opening moment comes first, but for statements that begin with a year: their first period holds it.
PeriodRange TfmProblems::offered() const
{
    const TDateManager &periods = GetProject().periods();
    const bool beginsWithYear = periods.GetDate(0).month() == 1;
    return {GetProject().isFact && beginsWithYear ? 1 : 0, periods.lastIndex()};
}

PeriodRange TfmProblems::chosen() const { return {m_from->currentData().toInt(), m_to->currentData().toInt()}; }

QString TfmProblems::caption(int period) const
{
    return PeriodCaption(GetProject().periods().kind(), GetProject().periods().GetDate(period));
}

void TfmProblems::select(PeriodRange periods)
{
    m_from->setCurrentIndex(m_from->findData(periods.from));
    m_to->setCurrentIndex(m_to->findData(periods.to));
}

void TfmProblems::FillPeriods()
{
    const PeriodRange all = offered();
    const IniFile settings(ProjectsIniPath());
    const auto isStored = [&](const QString &key, int period) {
        return settings.real(sectionOf(GetProject()), key)
            == DayNumber::fromDate(GetProject().periods().GetDate(period));
    };
    PeriodRange stored = all;
    m_from->clear();
    m_to->clear();
    for (int period = all.from; period <= all.to; ++period) {
        m_from->addItem(caption(period), period);
        m_to->addItem(caption(period), period);
        stored.from = isStored(FromKey, period) ? period : stored.from;
        stored.to = isStored(ToKey, period) ? period : stored.to;
    }
    select({stored.from, std::max(stored.from, stored.to)});
}

void TfmProblems::choose(PeriodRange periods)
{
    select(periods);
    FillText();
    SavePeriod();
}

void TfmProblems::SavePeriod() const
{
    const TProject &project = GetProject();
    if (project.IsNewVariant())
        return;
    storeSettings(ProjectsIniPath(), [&](IniFile &settings) {
        const bool isWhole = chosen().from == offered().from && chosen().to == offered().to;
        for (const auto &[key, period] : {std::pair(FromKey, chosen().from), std::pair(ToKey, chosen().to)}) {
            if (isWhole)
                settings.remove(sectionOf(project), key);
            else
                settings.set(sectionOf(project), key, double(DayNumber::fromDate(project.periods().GetDate(period))));
        }
    });
}

void TfmProblems::FillText()
{
    PeriodRange periods = chosen();
    if (periods.from == offered().from)
        periods.from = 0;
    const QString text = problemLines(GetProject(), periods).join(u'\n');
    if (text == m_text->toPlainText())
        return;
    const int scrolled = m_text->verticalScrollBar()->value();
    m_text->setPlainText(text);
    m_text->verticalScrollBar()->setValue(scrolled);
}

void TfmProblems::UpdateGroupLabels()
{
    const QString grey = palette().color(QPalette::Disabled, QPalette::WindowText).name();
    QStringList labels;
    for (const auto &[name, isShown] : groupsOf(GetProject()))
        labels += isShown ? u"<b>%1</b>"_s.arg(name) : u"<font color='%1'>%2</font>"_s.arg(grey, name);
    m_groups->setText(labels.join(u" · "_s));
}

std::vector<Printout> TfmProblems::printouts(ExportTarget) const
{
    const TProject &project = GetProject();
    Printout printout{.title = GetViewName(),
        .fields = headerFields(project, {}, project.GetMoneyUnitCaption()),
        .heading = u"Ошибки за период с %1 по %2"_s.arg(caption(chosen().from), caption(chosen().to)),
        .landscape = TVWParams::Load(ViewKind(), 0).isLandscape()};
    if (project.isFact)
        printout.fields.push_back({u"Учитывать данные"_s, sourcesText(project)});
    for (const QString &line : m_text->toPlainText().split(u'\n', Qt::SkipEmptyParts))
        printout.paragraphs += line.trimmed();
    return {printout};
}
