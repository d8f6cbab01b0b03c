#pragma once

#include "model/rows/PeriodRange.h"
#include "ui/views/PrimaryForm.h"

class QComboBox;
class QPlainTextEdit;

// Lists the errors and warnings that the checks have found in the chosen periods of a variant.
class TfmProblems final : public TPrimaryForm {
public:
    using TPrimaryForm::TPrimaryForm;
    void FormCreate() override;

    void InvalidateView() override { FillText(); }
    bool handle(VmMessage &message) override;
    std::vector<Printout> printouts(ExportTarget target) const override;

private:
    void UpdateView() override;
    void FillPeriods();
    void FillText();
    void UpdateGroupLabels();
    void choose(PeriodRange periods);
    void SavePeriod() const;
    PeriodRange offered() const;
    PeriodRange chosen() const;
    void select(PeriodRange periods);
    QString caption(int period) const;

    QComboBox *m_from = nullptr, *m_to = nullptr;
    QLabel *m_groups = nullptr;
    QPlainTextEdit *m_text = nullptr;
};
