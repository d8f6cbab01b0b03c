#pragma once

#include "model/problems/ProblemsFilter.h"
#include "widgets/Dialog.h"

// Dialog that chooses which problems of fact variants are shown.
class TfmProblemsSetup final : public Dialog {
public:
    TfmProblemsSetup(const ProblemsFilter &filter, QWidget *parent);

    ProblemsFilter filter() const; // valid after OK

protected:
    void updateControls() override;

private:
    ProblemsFilter m_filter;
    std::array<bool, 8> m_groups = {};
    std::array<bool, 3> m_checks = {};
    std::array<QCheckBox *, 3> m_checkBoxes = {};
};
