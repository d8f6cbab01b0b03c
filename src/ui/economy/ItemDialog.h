#pragma once

#include "ui/dialogs/InsertRow.h"
#include "widgets/Dialog.h"

#include <memory>

class IShell;
class QButtonGroup;

inline constexpr int LongestRowName = 255;

// What a dialog of characteristics is about. Its sections keep `parent`, `name` and `restored` up to date.
struct ItemEdit {
    TVyrItem *row = nullptr; // that is changed; nothing: one is added
    TVyrItem *parent = nullptr; // of that row, or the place chosen for the new one
    TVyrItem *current = nullptr; // which a new one follows: that of the cursor, or the one just filled
    TVyrItem *otherGroup = nullptr; // that may be meant, and is offered too
    InsertRules rules = {};
    QString name = {};
    TVyrItem *restored = nullptr; // the deleted row that was chosen in place of a new one
    IShell *shell = nullptr; // for questions

    bool isNew() const { return !row; }
    TVyrItem &pattern() const { return row ? *row : *parent; } // whose characteristics the dialog starts from
    const VariantContext &variant() const { return *pattern().variant(); }
};

// Some fields of a dialog of characteristics, with their rules. A section saves only what the user could change.
class DialogSection {
public:
    virtual ~DialogSection() = default;

    void join(ItemEdit &edit) { m_edit = &edit; }
    virtual void addTo(Fields &fields) = 0; // once; all sections share the fields, so that their labels line up
    // Shows the params of the pattern. Adding a row, again whenever another parent or another deleted row is chosen.
    virtual void load(const ItemParams &) { }
    virtual void update() { } // enables and disables, after every edit
    virtual bool isComplete() const { return true; } // OK is enabled
    virtual bool isChanged() const { return true; }
    virtual bool confirm() { return true; } // asks what has to be asked at OK; false: the dialog stays
    // The dialog finds out whether its changes take typed numbers away, and names the rows. A section whose change it
    // is may ask in words of its own instead, and take the change back after a no.
    virtual QString question() const { return {}; }
    virtual bool asksAnyway() const { return false; } // that question, also when no typed numbers would go
    virtual void takeBack() { }
    virtual void save(ItemParams &) const { } // its flags are set: those of the row, or of a new one
    // What no param says; after them, within the same command. The row may be that of a copy of the variant.
    virtual void apply(TVyrItem &) const { }

protected:
    ItemEdit &edit() const { return *m_edit; }

private:
    ItemEdit *m_edit = nullptr;
};

using Section = std::shared_ptr<DialogSection>;

struct DialogSpec {
    QString caption = {};
    std::vector<Section> sections = {}; // from top to bottom; empty pointers are passed over
    int helpTopic = 0;
    bool needsChange = false; // OK waits until something differs
    bool worksOutRow = false; // changes have the numbers of the row worked out anew, also typed ones
    QString prompt = {}; // above the fields
};

// A dialog of characteristics: its sections, one below the other. It changes nothing itself.
class TCustomChangedDialog : public Dialog {
public:
    TCustomChangedDialog(DialogSpec spec, ItemEdit edit, QWidget *window);

    const ItemEdit &edit() const { return m_edit; }
    ItemParams params(EcoSet flags) const; // what the sections save, starting from these flags
    void apply(TVyrItem &row) const; // to the row that is changed or restored, within a command
    void finish(TVyrItem &row) const; // a new one that was made from the params

protected:
    void updateControls() override;
    bool mayClose(bool confirmed) override;

private:
    void load();
    bool mayLoseEntries();

    DialogSpec m_spec;
    ItemEdit m_edit;
    Fields *m_fields;
    std::pair<const TVyrItem *, const TVyrItem *> m_loaded; // parent and restored row
};

void setFlag(ItemParams &params, int element, bool on); // for the sections' save
void enableAll(const QButtonGroup &group, bool enabled);
std::uint32_t optionsOf(const TVyrItem &row); // of a product, goods or a material
