#include "TaxViews.h"

#include "base/Shell.h"
#include "model/partners/PartnerItem.h"
#include "model/partners/TermsCodes.h"
#include "model/partners/TermsLines.h"
#include "model/session/ViewKinds.h"
#include "model/variant/Project.h"
#include "ui/partners/PayForm.h"
#include "ui/views/ViewButtons.h"

using namespace Qt::StringLiterals;

namespace {

// Where a counterparty's goods bear different rates, the plan spreads the VAT over its payments at their mean rate.
// Here the user corrects that.
class TfmAdjustNDS final : public TfmPayForm {
public:
    using TfmPayForm::TfmPayForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t{.family = Family::Partners};
        auto *const partner = dynamic_cast<TPartnerItem *>(&*c.item);
        if (!partner)
            return t;
        t.head = RowRule{.from = partner, .take = Take::Row, .codes = NoValues};
        for (const TPrognosDef &line : termsLines(partner->GetGroupNo(), c.project.GetEntType()))
            t.rows.push_back(vatLine(*partner, line));
        t.columns = {{.caption = u"НДС расчетный"_s, .kind = Kind::Money},
            {.caption = u"НДС скорректированный"_s, .kind = Kind::Money, .longest = u"скорректированный"_s}};
        t.look = vatLook;
        ViewButton reset = command(u"Сброс"_s, &TfmAdjustNDS::resetVat, isWritable);
        reset.hint = u"Восстановление расчетных значений"_s;
        t.buttons << reset;
        return t;
    }

    QString GetShortTitle() const override { return u"Коррект-ка НДС"_s; }

private:
    static RowRule vatLine(TPartnerItem &partner, const TPrognosDef &line)
    {
        RowRule rule{.from = &partner,
            .take = Take::Row,
            .caption = line.caption(partner),
            .codes = NoValues,
            .level = line.level(partner)};
        if (!line.term)
            return rule;
        const int term = *line.term;
        rule.codes = {TermsCode::computedVat(term), TermsCode::vat(term)};
        rule.editable = [term](const TVyrItem &row, const Cell &cell) {
            return term != Term::Whole && cell.code == TermsCode::vat(term)
                && row.GetData(cell.period, TermsCode::computedVat(term)) > Fixed()
                && static_cast<const TPartnerItem &>(row).CanAdjustNDS();
        };
        return rule;
    }

    // Corrections may move VAT between the payments, but their total is due in any case.
    static RowLook vatLook(const TVyrItem &row, const Cell &cell)
    {
        RowLook look{.name = row.GetName()};
        if (cell.code != TermsCode::vat(Term::Whole))
            return look;
        const Fixed difference =
            row.GetData(cell.period, cell.code) - row.GetData(cell.period, TermsCode::computedVat(Term::Whole));
        if (difference > Fixed::whole(1) || difference < Fixed::whole(-1))
            look.ink = CellLook::Ink::Fault;
        return look;
    }

    void resetVat()
    {
        auto *const partner = dynamic_cast<TPartnerItem *>(GetViewItem());
        if (partner && shell().ConfirmOkCancel(u"Будут использованы автоматически рассчитанные значения НДС."_s))
            GetProject().command([partner] { partner->resetVat(); });
    }
};

} // namespace

void registerVatCorrectionForm() { RegisterViewClass<TfmAdjustNDS>(View::VatCorrection); }
