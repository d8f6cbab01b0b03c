#pragma once

#include "VariantPeriods.h"
#include "WizardFrame.h"

#include "base/libraries/VariantWizard.h"

class PeriodEdit;
class QCheckBox;
class QComboBox;

// The wizard's second page: the variant's periods and options.
class TpgVarCreateParams final : public TwndWizardPage {
public:
    TpgVarCreateParams(ProjectCreateStruct &params, WizardMode mode);

    void Activate() override;
    void updateControls() override;
    QWidget *firstField() override;
    Obstacle obstacle() const override;
    void Store() override;
    QString helpTopic() const override;

private:
    PeriodEdit *addPeriod(const QString &label, QDate &start, Place place);
    void showPeriods();
    void offerBeginnings();
    bool startsTheYear() const;
    void addSources();
    void showSources();

    ProjectCreateStruct &m_params;
    const WizardMode m_mode;

    int m_interval = int(PeriodKind::Quarter);
    std::optional<bool> m_isFact; // for which the periods were proposed
    VariantPeriods m_periods;
    int m_beginning = 0; // months since the year 0; 0: not taken into account
    bool m_agriculturalTax = false, m_taxFromStart = false, m_liquidation = false;

    QLabel *m_periodHeading;
    QComboBox *m_intervalBox, *m_beginningBox;
    PeriodEdit *m_first, *m_last;
    QCheckBox *m_agriculturalTaxBox, *m_taxFromStartBox, *m_liquidationBox;

    // Other variants from which this one starts. The program hands the wizard none, so their lists stay empty.
    struct {
        QLabel *label = nullptr;
        QWidget *variant = nullptr, *import = nullptr;
        QCheckBox *patternIsBase = nullptr;
    } m_sources;
};
