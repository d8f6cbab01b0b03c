#include "ItemDialog.h"

#include "base/Shell.h"
#include "model/economy/CustomEcoItem.h"
#include "model/variant/Project.h"
#include "ui/dialogs/Losses.h"

#include <QButtonGroup>
#include <QPushButton>

void setFlag(ItemParams &params, int element, bool on)
{
    const EcoSet flags = params.flags.value_or(EcoSet());
    params.flags = on ? flags.with({element}) : flags.without({element});
}

void enableAll(const QButtonGroup &group, bool enabled)
{
    for (QAbstractButton *button : group.buttons())
        button->setEnabled(enabled);
}

std::uint32_t optionsOf(const TVyrItem &row)
{
    const auto *economic = dynamic_cast<const TCustomEcoItem *>(&row);
    return economic ? economic->GetOptions() : 0;
}

TCustomChangedDialog::TCustomChangedDialog(DialogSpec spec, ItemEdit edit, QWidget *window) :
    Dialog(spec.caption, window), m_spec(std::move(spec)), m_edit(std::move(edit))
{
    std::erase(m_spec.sections, nullptr);
    if (!m_spec.prompt.isEmpty())
        addText(m_spec.prompt);
    m_fields = addFields();
    for (const Section &section : m_spec.sections) {
        section->join(m_edit);
        section->addTo(*m_fields);
    }
    if (m_spec.helpTopic != 0)
        setHelp(m_spec.helpTopic);
    load();
}

void TCustomChangedDialog::load()
{
    m_loaded = {m_edit.parent, m_edit.restored};
    ItemParams shown;
    (m_edit.restored ? *m_edit.restored : m_edit.pattern()).AskParam(shown);
    for (const Section &section : m_spec.sections)
        section->load(shown);
    m_fields->refresh();
}

void TCustomChangedDialog::updateControls()
{
    for (const Section &section : m_spec.sections)
        section->update();
    if (m_loaded.first != m_edit.parent || m_loaded.second != m_edit.restored) {
        load();
        return updateControls();
    }
    okButton->setEnabled(std::ranges::all_of(m_spec.sections, &DialogSection::isComplete)
        && (!m_spec.needsChange || std::ranges::any_of(m_spec.sections, &DialogSection::isChanged)));
}

bool TCustomChangedDialog::mayClose(bool confirmed)
{
    if (!confirmed)
        return true;
    updateControls();
    return std::ranges::all_of(m_spec.sections, &DialogSection::confirm) && okButton->isEnabled() && mayLoseEntries();
}

bool TCustomChangedDialog::mayLoseEntries()
{
    if (m_edit.isNew())
        return true;
    const TVyrItem &row = *m_edit.row;
    const std::vector<Loss> losses =
        lossesBy(dynamic_cast<TProject &>(*row.variant()), onRow(row, [this](TVyrItem &copy) { apply(copy); }),
            m_spec.worksOutRow ? std::vector<const TVyrItem *>{&row} : std::vector<const TVyrItem *>());
    bool isAsked = losses.empty();
    for (const Section &section : m_spec.sections) {
        const QString question = losses.empty() && !section->asksAnyway() ? QString() : section->question();
        isAsked |= !question.isEmpty();
        if (question.isEmpty() || m_edit.shell->WarningOkCancel(question))
            continue;
        section->takeBack();
        return false;
    }
    return isAsked || m_edit.shell->WarningOkCancel(textOf(losses));
}

ItemParams TCustomChangedDialog::params(EcoSet flags) const
{
    ItemParams saved{.flags = flags};
    for (const Section &section : m_spec.sections)
        section->save(saved);
    return saved;
}

void TCustomChangedDialog::apply(TVyrItem &row) const
{
    const EcoSet before = row.GetEcoFlags();
    ItemParams saved = params(before);
    const EcoSet after = *std::exchange(saved.flags, std::nullopt);
    row.SetEcoFlags(before.without(after), false); // one by one: some flags pass on to the rows above or below
    row.SetEcoFlags(after.without(before), true);
    row.CreateParam(saved);
    finish(row);
}

void TCustomChangedDialog::finish(TVyrItem &row) const
{
    for (const Section &section : m_spec.sections)
        section->apply(row);
}
