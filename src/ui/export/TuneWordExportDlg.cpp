#include "TuneWordExportDlg.h"

#include "ExportSettings.h"

#include "model/session/ViewManager.h"
#include "ui/views/PrimaryForm.h"
#include "widgets/Dialog.h"

#include <QCheckBox>
#include <QComboBox>
#include <QHBoxLayout>
#include <QTabWidget>

using namespace Qt::StringLiterals;

namespace {

class TTuneWordExportDlg final : public Dialog {
public:
    TTuneWordExportDlg(const TPrimaryForm *view, QWidget *window) :
        Dialog(u"Экспорт таблицы в MS Office"_s, window), m_view(view), m_pages(new QTabWidget)
    {
        if (view)
            addViewPage();
        addCommonPage();
        addHeaderPage();
        add(m_pages);
    }

    void save()
    {
        m_common.page.left = double(m_left.toReal());
        m_common.page.right = double(m_right.toReal());
        m_common.page.top = double(m_top.toReal());
        m_common.page.bottom = double(m_bottom.toReal());
        m_common.Save();
        if (!m_view)
            return;
        quint32 leftOut = 0;
        for (qsizetype bit = 0; bit < m_kept.size(); ++bit)
            leftOut |= quint32(!m_kept[bit]) << bit;
        TVWParams{m_orientation == Landscape, m_columnsPerPage, leftOut}.Save(m_view->ViewKind(), m_choices.page);
    }

private:
    enum Orientation { Portrait, Landscape };
    static constexpr int MostColumnsPerPage = 16;

    static Fixed centimetres(double length) { return Fixed::fromReal(length).value_or(Fixed()); }

    // A page has one column of fields, or several side by side.
    QList<Fields *> addPage(const QString &caption, int columns = 1)
    {
        auto *page = new QWidget;
        auto *layout = new QHBoxLayout(page);
        QList<Fields *> made;
        for (int i = 0; i < columns; ++i) {
            made += new Fields;
            layout->addWidget(made.back(), 0, Qt::AlignTop);
            watch(made.back());
        }
        m_pages->addTab(page, caption);
        return made;
    }

    void addViewPage()
    {
        m_choices = m_view->exportChoices();
        const TVWParams params = TVWParams::Load(m_view->ViewKind(), m_choices.page);
        m_orientation = params.landscape && m_choices.landscapeAllowed ? Landscape : Portrait;
        m_columnsPerPage = std::clamp(params.columnsPerPage, 0, MostColumnsPerPage);
        for (qsizetype bit = 0; bit < m_choices.optional.size(); ++bit)
            m_kept += !(params.leftOut >> bit & 1);

        Fields *fields = addPage(u"Текущая таблица"_s).front();
        fields->heading(m_view->GetViewName());
        fields->choice(u"&Ориентация:"_s, m_orientation, {{Portrait, u"Книжная"_s}, {Landscape, u"Альбомная"_s}})
            ->setEnabled(m_choices.landscapeAllowed);
        QList<Fields::Option> counts{{0, u"Сколько поместится"_s}};
        for (int count = 1; count <= MostColumnsPerPage; ++count)
            counts << Fields::Option{count, QString::number(count)};
        fields->choice(u"&Столбцов на странице:"_s, m_columnsPerPage, counts)->setEnabled(m_choices.hasPeriods);
        if (!m_choices.optional.isEmpty())
            fields->heading(u"Выводить"_s);
        for (qsizetype bit = 0; bit < m_choices.optional.size(); ++bit) {
            if (const QString name = m_choices.optional[bit].simplified(); !name.isEmpty())
                fields->check(name.startsWith(u'-') ? name.sliced(1).trimmed() : name, m_kept[bit]);
        }
    }

    void addCommonPage()
    {
        Fields *fields = addPage(u"Общие"_s).front();
        fields->heading(u"Поля, см"_s);
        for (TNumInp *margin :
            {fields->number(u"&Левое:"_s, m_left), fields->number(u"&Правое:"_s, m_right, Fields::Beside),
                fields->number(u"&Верхнее:"_s, m_top), fields->number(u"&Нижнее:"_s, m_bottom, Fields::Beside)}) {
            margin->setMax(Fixed::whole(ExportSettings::WidestMargin));
            margin->setMin({});
        }
        fields->gap();
        fields->check(u"Выводить &заголовок отчета"_s, m_common.titleOn);
        m_title = fields->text(u"З&аголовок:"_s, m_common.page.reportTitle, 255);
        fields->check(u"Выводить &шапку документа"_s, m_common.showHeader);
        fields->check(u"О&ткрывать файл после экспорта"_s, m_common.openAfter);
        fields->heading(u"Экспорт в MS Excel"_s);
        fields->radios(m_common.workbookKind,
            {{ExportSettings::ActiveView, u"Текущая таблица"_s},
                {ExportSettings::ChosenViews, u"Выбор из открытых таблиц"_s}});
    }

    void addHeaderPage()
    {
        const QList<Fields *> columns = addPage(u"Сведения над таблицей"_s, 2);
        for (int field = 0; field < ExportSettings::HeaderFieldCount; ++field)
            columns[field * 2 / ExportSettings::HeaderFieldCount]->check(
                headerFieldLabel(field), m_common.fields[std::size_t(field)]);
    }

    void updateControls() override { m_title->setEnabled(m_common.titleOn); }

    const TPrimaryForm *const m_view;
    QTabWidget *const m_pages;
    QWidget *m_title = nullptr;

    ExportSettings m_common = ExportSettings::Load();
    Fixed m_left = centimetres(m_common.page.left), m_right = centimetres(m_common.page.right),
          m_top = centimetres(m_common.page.top), m_bottom = centimetres(m_common.page.bottom);
    ExportChoices m_choices;
    int m_orientation = Portrait, m_columnsPerPage = 0;
    QList<bool> m_kept;
};

} // namespace

void ShowWordExportDialog(const TViewManager &views, QWidget *window)
{
    TTuneWordExportDlg dialog(dynamic_cast<const TPrimaryForm *>(views.LastView()), window);
    if (dialog.run())
        dialog.save();
}
