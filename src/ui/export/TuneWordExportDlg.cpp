#include "TuneWordExportDlg.h"

#include "model/session/ViewManager.h"

#include <QCheckBox>
#include <QComboBox>
#include <QHBoxLayout>
#include <QLabel>
#include <QTabBar>
#include <QTabWidget>

using namespace Qt::StringLiterals;

namespace {

constexpr int MostColumnsPerPage = 16, LongestReportTitle = 255;

Fixed centimetres(double length) { return Fixed::fromReal(length).value_or(Fixed()); }

QList<Fields::Option> columnCounts()
{
    QList<Fields::Option> counts{{0, u"Сколько поместится"_s}};
    for (int count = 1; count <= MostColumnsPerPage; ++count)
        counts << Fields::Option{count, QString::number(count)};
    return counts;
}

} // namespace

TTuneWordExportDlg::TTuneWordExportDlg(QWidget *parent) :
    Dialog(u"Экспорт таблицы в MS Office"_s, parent), m_pages(new QTabWidget), m_tablePage(new QWidget)
{
    setWindowFlag(Qt::Tool); // above the windows that it follows
    new QHBoxLayout(m_tablePage);
    m_pages->addTab(m_tablePage, u"Текущая таблица"_s);
    addCommonPage();
    addHeaderPage();
    add(m_pages);
}

void TTuneWordExportDlg::start(const TViewManager &views)
{
    m_common = m_commonBefore = ExportSettings::Load();
    m_left = centimetres(m_common.page.left);
    m_right = centimetres(m_common.page.right);
    m_top = centimetres(m_common.page.top);
    m_bottom = centimetres(m_common.page.bottom);
    m_replaced.clear();
    m_table.reset();
    SetViewParams(&views);
    for (Fields *fields : findChildren<Fields *>())
        fields->refresh();
    focusFirstField(); // before it is shown: a button that still has the focus would become the default
    show();
    activateWindow();
}

void TTuneWordExportDlg::SetViewParams(const TViewManager *views)
{
    if (!views)
        return hide();
    const auto *view = dynamic_cast<const TPrimaryForm *>(views->LastView());
    m_pages->setTabEnabled(m_pages->indexOf(m_tablePage), view);
    std::optional<Table> active;
    if (view)
        active = Table{view->ViewKind(), view->GetViewName(), view->exportChoices()};
    if (active && std::exchange(m_table, active) != active)
        fillTablePage();
}

// A page has one column of fields, or several side by side.
QList<Fields *> TTuneWordExportDlg::addPage(const QString &caption, int columns)
{
    auto *page = new QWidget;
    auto *layout = new QHBoxLayout(page);
    QList<Fields *> made;
    for (int i = 0; i < columns; ++i) {
        made += new Fields;
        layout->addWidget(made.back(), 0, Qt::AlignTop);
        watch(made.back());
        connect(made.back(), &Fields::edited, this, &TTuneWordExportDlg::saveCommon);
    }
    m_pages->addTab(page, caption);
    return made;
}

void TTuneWordExportDlg::addCommonPage()
{
    Fields *fields = addPage(u"Общие"_s, 1).front();
    fields->heading(u"Поля, см"_s);
    for (TNumInp *margin :
        {fields->number(u"&Левое:"_s, m_left), fields->number(u"&Правое:"_s, m_right, Fields::Beside),
            fields->number(u"&Верхнее:"_s, m_top), fields->number(u"&Нижнее:"_s, m_bottom, Fields::Beside)}) {
        margin->setMax(Fixed::whole(ExportSettings::WidestMargin));
        margin->setMin({});
    }
    fields->setWidths(1, 1);
    fields->gap();
    fields->check(u"Выводить &заголовок отчета"_s, m_common.titleOn);
    m_title = fields->text(u"З&аголовок:"_s, m_common.page.reportTitle, LongestReportTitle);
    fields->check(u"Выводить &шапку документа"_s, m_common.showHeader);
    fields->check(u"О&ткрывать файл после экспорта"_s, m_common.openAfter);
    fields->heading(u"Экспорт в MS Excel"_s);
    fields->radios(m_common.workbookKind,
        {{ExportSettings::ActiveView, u"Текущая таблица"_s},
            {ExportSettings::ChosenViews, u"Выбор из открытых таблиц"_s}});
}

void TTuneWordExportDlg::addHeaderPage()
{
    const QList<Fields *> columns = addPage(u"Сведения над таблицей"_s, 2);
    for (int field = 0; field < ExportSettings::HeaderFieldCount; ++field)
        columns[field * 2 / ExportSettings::HeaderFieldCount]->check(
            headerFieldLabel(field), m_common.fields[std::size_t(field)]);
}

void TTuneWordExportDlg::fillTablePage()
{
    delete m_tableFields; // first: its fields point into the values below
    const ExportChoices &choices = m_table->choices;
    const TVWParams params = TVWParams::Load(m_table->viewKind, choices.page);
    m_orientation = params.isLandscape() && choices.landscapeAllowed ? Landscape : Portrait;
    m_columnsPerPage = std::clamp(params.columnsPerPage, 0, MostColumnsPerPage);
    m_kept.clear();
    for (qsizetype bit = 0; bit < choices.optional.size(); ++bit)
        m_kept += !(params.leftOut >> bit & 1);

    QList<Fields::Option> orientations{{Portrait, u"Книжная"_s}, {Landscape, u"Альбомная"_s}};
    if (choices.picksOrientation) {
        orientations.prepend({Automatic, u"По ширине таблицы"_s});
        m_orientation = params.landscape ? m_orientation : Automatic;
    }
    Fields *const fields = m_tableFields = new Fields;
    QLabel *const name = fields->heading(m_table->name);
    name->setTextFormat(Qt::PlainText);
    name->setWordWrap(true);
    fields->choice(u"&Ориентация:"_s, m_orientation, orientations)->setEnabled(choices.landscapeAllowed);
    fields->choice(u"&Столбцов на странице:"_s, m_columnsPerPage, columnCounts())->setEnabled(choices.isSplit);
    if (!choices.optional.isEmpty())
        fields->heading(u"Выводить"_s);
    for (qsizetype bit = 0; bit < choices.optional.size(); ++bit) {
        if (const QString line = choices.optional[bit].simplified(); !line.isEmpty())
            fields->check(line.startsWith(u'-') ? line.sliced(1).trimmed() : line, m_kept[bit]);
    }
    connect(fields, &Fields::edited, this, &TTuneWordExportDlg::saveTable);
    static_cast<QHBoxLayout *>(m_tablePage->layout())->addWidget(fields, 0, Qt::AlignTop);
    QWidget *before = m_pages->tabBar(); // new fields would come behind the buttons
    for (QWidget *field : fields->findChildren<QWidget *>(Qt::FindDirectChildrenOnly)) {
        if (field->focusPolicy() & Qt::TabFocus)
            setTabOrder(std::exchange(before, field), field);
    }
}

void TTuneWordExportDlg::saveCommon()
{
    m_common.page.left = double(m_left.toReal());
    m_common.page.right = double(m_right.toReal());
    m_common.page.top = double(m_top.toReal());
    m_common.page.bottom = double(m_bottom.toReal());
    m_common.Save();
}

void TTuneWordExportDlg::saveTable()
{
    const int kind = m_table->viewKind, page = m_table->choices.page;
    m_replaced.push_back({kind, page, TVWParams::Load(kind, page)});
    TVWParams params{.columnsPerPage = m_columnsPerPage};
    if (m_orientation != Automatic)
        params.landscape = m_orientation == Landscape;
    for (qsizetype bit = 0; bit < m_kept.size(); ++bit)
        params.leftOut |= quint32(!m_kept[bit]) << bit;
    params.Save(kind, page);
}

void TTuneWordExportDlg::updateControls() { m_title->setEnabled(m_common.titleOn); }

bool TTuneWordExportDlg::mayClose(bool confirmed)
{
    if (confirmed)
        return true;
    m_commonBefore.Save();
    for (auto old = m_replaced.rbegin(); old != m_replaced.rend(); ++old)
        old->params.Save(old->viewKind, old->page);
    return true;
}
