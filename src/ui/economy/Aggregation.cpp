#include "Aggregation.h"

#include "base/Shell.h"
#include "model/variant/Project.h"
#include "ui/views/PrimaryGridForm.h"

#include <QListWidget>
#include <QPushButton>

using namespace Qt::StringLiterals;

namespace {

// Asks for the name of the sum row, and which rows go under it.
class TItemsAggregateDlg final : public Dialog {
public:
    TItemsAggregateDlg(const Aggregation &aggregation, std::vector<TVyrItem *> rows, int level, QWidget *window);

    QString name() const { return m_name.trimmed(); }
    std::vector<TVyrItem *> ticked() const;

protected:
    void updateControls() override;

private:
    const Aggregation &m_aggregation;
    const std::vector<TVyrItem *> m_rows;
    const int m_level;
    QString m_name;
    QListWidget *m_list;
};

TItemsAggregateDlg::TItemsAggregateDlg(
    const Aggregation &aggregation, std::vector<TVyrItem *> rows, int level, QWidget *window) :
    Dialog(aggregation.caption, window),
    m_aggregation(aggregation),
    m_rows(std::move(rows)),
    m_level(level),
    m_list(new QListWidget)
{
    constexpr int HelpTopic = 60438;
    for (const TVyrItem *row : m_rows)
        (new QListWidgetItem(row->GetName(), m_list))->setCheckState(Qt::Unchecked);
    m_list->setWordWrap(true);
    Fields *f = addFields();
    f->text(u"&Название суммарной статьи:"_s, m_name, LongestRowName);
    f->add(u"&Список статей для агрегирования:"_s, m_list);
    setHelp(HelpTopic);
    connect(m_list, &QListWidget::itemChanged, this, &TItemsAggregateDlg::updateControls);
    connect(m_list, &QListWidget::itemDoubleClicked, this, [](QListWidgetItem *line) {
        line->setCheckState(line->checkState() == Qt::Checked ? Qt::Unchecked : Qt::Checked);
    });
}

std::vector<TVyrItem *> TItemsAggregateDlg::ticked() const
{
    std::vector<TVyrItem *> rows;
    for (int i = 0; i < m_list->count(); ++i) {
        if (m_list->item(i)->checkState() == Qt::Checked)
            rows.push_back(m_rows[std::size_t(i)]);
    }
    return rows;
}

void TItemsAggregateDlg::updateControls()
{
    const std::vector<TVyrItem *> chosen = ticked();
    for (int i = 0; i < m_list->count(); ++i) {
        const TVyrItem &row = *m_rows[std::size_t(i)];
        QListWidgetItem &line = *m_list->item(i);
        const bool fits = chosen.empty() || line.checkState() == Qt::Checked || !m_aggregation.fitTogether
            || m_aggregation.fitTogether(*chosen.front(), row);
        const bool isOpen = fits && CanAggregate(row, m_level, m_aggregation.maxDepth);
        const QSignalBlocker quiet(m_list);
        line.setFlags(line.flags().setFlag(Qt::ItemIsEnabled, isOpen));
    }
    okButton->setEnabled(!name().isEmpty() && !chosen.empty());
}

TVyrItem &makeSumRow(const Aggregation &aggregation, TVyrItem &parent, const TItemsAggregateDlg &dialog)
{
    const std::vector<TVyrItem *> rows = dialog.ticked();
    ItemParams params;
    rows.front()->AskParam(params);
    params.name = dialog.name();
    params.code.reset();
    return aggregation.build(parent, params);
}

void aggregate(TPrimaryGridForm &form, const Aggregation &aggregation)
{
    TVyrItem &current = *form.currentRow();
    TVyrItem &parent = aggregation.parentFor ? *aggregation.parentFor(current) : *current.parent();
    std::vector<TVyrItem *> rows = parent.rowsBelow();
    std::erase_if(rows, [&](const TVyrItem *row) { return row->IsDeleted() || row->parent() != &parent; });
    if (rows.empty())
        return form.shell().ShowWarning(u"Доступные статьи для агрегирования отсутствуют"_s);
    TItemsAggregateDlg dialog(aggregation, rows, parent.GetLevel(), &form);
    if (!dialog.run())
        return;
    TVyrItem *sum = nullptr;
    form.GetProject().command([&] {
        sum = &makeSumRow(aggregation, parent, dialog);
        if (current.parent() == &parent)
            placeAt(*sum, current, 0);
        for (TVyrItem *row : dialog.ticked()) {
            row->SetParent(sum);
            if (aggregation.gathered)
                aggregation.gathered(*row);
        }
    });
    sum->SetMark(form.ViewKind(), true);
    showNewRow(form, *sum);
}

} // namespace

bool CanAggregate(const TVyrItem &row, int level, int maxLevel)
{
    return level < maxLevel
        && std::ranges::all_of(
            row.rowsBelow(), [&](const TVyrItem *below) { return CanAggregate(*below, level + 1, maxLevel); });
}

ViewButton aggregates(Aggregation aggregation)
{
    const RowTest hasSiblings = [](const TVyrItem &row) { return row.parent() && row.parent()->LiveChildCount() > 1; };
    return {.text = u"Агрегирование ..."_s,
        .run = [aggregation](TPrimaryGridForm &form) { aggregate(form, aggregation); },
        .enabled = changesRowThat(aggregation.enabled ? aggregation.enabled : hasSiblings)};
}
