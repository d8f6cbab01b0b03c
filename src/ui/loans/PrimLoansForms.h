#pragma once

#include "model/loans/Agreement.h"
#include "ui/dialogs/Losses.h"
#include "ui/views/PrimaryGridForm.h"

class Dialog;
class Fields;
class QComboBox;
class QHBoxLayout;
class QToolButton;

// A window that shows one agreement at a time: the list of them, what is agreed about the chosen one, its schedule.
class TfmPrimaryLoans : public TPrimaryGridForm {
public:
    using TPrimaryGridForm::TPrimaryGridForm;
    void FormCreate() override;

    TVyrItem *currentAgreement() const; // nothing while there is none
    void select(const TVyrItem *agreement);

    // For a workbook of several windows, and from a hidden window, all agreements; else the current one.
    std::vector<Printout> printouts(ExportTarget target) const override;
    QString whyNoExport(ExportTarget target) const override;
    ExportChoices exportChoices() const override;

protected:
    struct CommandTexts {
        QString inMenu, ofButton; // the second is a hint, whose first word stands on the button
        QString menuHint = ofButton;
    };
    struct Wording {
        QString list;
        CommandTexts add, edit, remove;
        QString kinds; // "кредитные", as in "отсутствуют кредитные соглашения"
        bool numbersOnlySheet = false; // of a workbook
    };
    virtual Wording wording() const = 0;
    virtual std::vector<TVyrItem *> agreements() const = 0;
    virtual TableSpec schedule(TVyrItem &agreement) const = 0;
    virtual TableSpec blankSchedule() const { return {}; } // while there is no agreement
    virtual void addDescription() { } // by addDescriptionColumn
    virtual void completePrintout(Printout &printout, const TVyrItem &agreement, ExportTarget target) const = 0;
    virtual TableSpec printedSchedule(TVyrItem &agreement) const { return schedule(agreement); }

    // Each asks, and changes the variant by `change`.
    virtual void AddAgreement() = 0;
    virtual void EditAgreement(TVyrItem &agreement) = 0;
    virtual TVyrItem *neighbourOf(const TVyrItem &) const { return nullptr; } // chosen when it goes; else the last
    // Asks for other terms, again when the user doesn't want to lose what they would drop.
    bool asksForTerms(Dialog &dialog, const TVyrItem &agreement, const RowCommand &setTerms);
    void change(const std::function<const TVyrItem *()> &edit); // one command; the edit answers the agreement to show

    Fields &addDescriptionColumn();
    MoneyUnit unitOfVariant() const;
    AgreementTerm wholePlan() const;

    TableSpec describe(const ViewContext &context) const override;
    void described() override;
    QString check() const override;

    ItemId m_current;

private:
    QList<ViewButton> agreementCommands() const;
    void addList();
    void FillAgreements();
    void DeleteAgreement(TVyrItem &agreement);
    Printout ExportAgreement(TVyrItem &agreement, ExportTarget target) const;

    QComboBox *m_list = nullptr;
    std::vector<QToolButton *> m_listButtons; // as agreementCommands names them
    QHBoxLayout *m_descriptionLayout = nullptr;
    std::vector<Fields *> m_description;
};
