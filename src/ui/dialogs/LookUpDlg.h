#pragma once

#include "model/variant/AnalysisSettings.h"
#include "widgets/Dialog.h"

class QComboBox;
class QSpinBox;
class QTabWidget;
class TProject;
class TViewManager;

// Non-modal dialog for the display settings of the current variant: periods, money unit, and what the analysis
// compares.
class TLookUpDlg : public Dialog {
public:
    explicit TLookUpDlg(QWidget *parent);

    void SetViewManager(TViewManager *views); // of the variant that has become current; nothing: none is open

protected:
    void updateControls() override;
    bool mayClose(bool confirmed) override;
    void showEvent(QShowEvent *event) override;

private:
    enum Mode { Dynamic, Comparison, OnDate };
    enum Method { InitialValues, Deviations, GrowthRates, Indices };
    using enum AnalysisSettings::Values;
    enum Basis { FirstPeriod = 1, PreviousPeriod = 2, FixedInterval = 3, Minimum = 6, Maximum = 7 };

    struct Settings {
        int kind = 0, from = 0, to = 0, currency = 0, scaleId = 0;
        int mode = Dynamic, method = InitialValues, values = PerPeriod, basis = 0, interval = 2, basePeriod = 0;
        bool operator==(const Settings &) const = default;
    };
    using Options = QList<Fields::Option>;

    Settings load() const;
    void reload();
    bool apply(); // false: an open cell has a text that can't be stored
    void fillPeriods(const TProject &project);
    void fillAnalysis(const TProject &project, int periodsBefore);
    static void refill(QComboBox *box, const Options &options, int &value, bool otherwiseLast = false);

    TViewManager *m_views = nullptr;
    Settings m_settings, m_stored;
    int m_listedKind = 0;
    QTabWidget *m_pages;
    QComboBox *m_kind, *m_from, *m_to, *m_currency, *m_scale, *m_method, *m_values, *m_basis, *m_basePeriod;
    QSpinBox *m_interval;
    QLabel *m_onDate = nullptr;
    QPushButton *m_apply, *m_reset;
};
