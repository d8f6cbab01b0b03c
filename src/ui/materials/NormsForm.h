#pragma once

#include "model/economy/resources/NormChoice.h"
#include "model/economy/resources/NormList.h"
#include "ui/economy/IOEcoForm.h"

// The norms of one resource: a row for each product that uses it, under the resource's own total. Where work in
// progress is planned, each period also shows what is spent in it.
class TExpensesNormativesForm : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;
    void FormCreate() override;

protected:
    virtual NormList *GetResourceHost(TVyrItem &resource) const;
    virtual bool CanUseProduct(const TVyrItem &) const { return true; }

    virtual void applyChoices(std::span<const NormChoice> choices) { applyNormChoices(*norms(), choices); }
    NormList *norms() const; // nothing once the resource has ended
    void chooseProducts();
    void askForFirstProducts(); // soon, when the resource has no norms; without any the window closes
    QString productsWord() const; // "продукции" or "работ, услуг"

    TableSpec describe(const ViewContext &context) const override;
    QString check() const override; // what the numbers mean
    QString GetShortTitle() const override;

private:
    Norm *normOf(const TVyrItem &product) const;
    bool hasNormIn(const TVyrItem &row) const;
    RowRule productRows(TVyrItem &total) const;
    SubColumn normColumn(const QString &caption, int code) const;
    void addWorkInProgress(TableSpec &table, const ViewContext &context) const;
    bool worksOutNorm() const; // from what is spent; else the other way round
    bool isEntered(const TVyrItem &product, const Cell &cell) const;
    void completeChart(TGraphicReflexList &chart) const;
    QList<ViewButton> buttons() const;

    void sortByName();
    void switchTree();
    void switchFactor();
    void editOpeningWork();
    void edit(const std::function<void()> &change);

    bool m_showTree = false;
};

class TMatNormativesForm final : public TExpensesNormativesForm {
public:
    using TExpensesNormativesForm::TExpensesNormativesForm;
    void FormCreate() override;

protected:
    QString baseName() const override;
};

class TVarExpensesNormativesForm final : public TExpensesNormativesForm {
public:
    using TExpensesNormativesForm::TExpensesNormativesForm;

protected:
    QString baseName() const override;
};
