#pragma once

#include "base/problems/ProblemsFilter.h"
#include "widgets/Dialog.h"

// Which problems of fact variants are told.
class TfmProblemsSetup final : public Dialog {
public:
    TfmProblemsSetup(const ProblemsFilter &filter, QWidget *parent);

    ProblemsFilter filter() const; // once it is confirmed

protected:
    void updateControls() override;

private:
    ProblemsFilter m_filter;
    std::array<bool, 8> m_groups = {};
    std::array<bool, 3> m_checks = {};
    std::array<QCheckBox *, 3> m_checkBoxes = {};
};
