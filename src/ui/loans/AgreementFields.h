#pragma once

#include "model/loans/Agreement.h"
#include "ui/dialogs/MoneyUnitChoice.h"

// The parts that the dialogs of loan and leasing agreements share.

QString captionOfDate(const TDateManager &periods, QDate date); // of the period that it names, also outside the plan

// The same within a sentence: "с Января 2010 года по Март 2011 года".
QString startCaption(const TDateManager &periods, QDate date);
QString endCaption(const TDateManager &periods, QDate date);

// Two lists of periods that limit each other.
class TermChoice {
public:
    using Caption = QString (*)(const TDateManager &periods, QDate end);

    TermChoice(const TDateManager &periods, const AgreementTerm &term);

    void addTo(Fields &fields, Caption ofStart = captionOfDate, Caption ofEnd = captionOfDate);
    void update(); // after an edit

    PeriodRange chosen() const { return m_chosen; }
    AgreementTerm term() const; // a date stays as it was while its period does
    QList<Fields::Option> options(PeriodRange offered, Caption caption = captionOfDate) const;

private:
    const TDateManager &m_periods;
    const AgreementTerm m_before;
    PeriodRange m_chosen;
    int m_lastOffered; // of the plan or, if that is later, of the agreement
    Caption m_ofStart = nullptr, m_ofEnd = nullptr;
    QComboBox *m_start = nullptr, *m_end = nullptr;
};
