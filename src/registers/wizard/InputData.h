#pragma once

#include "registers/enterprises/Classifier.h"

class QWidget;

// The classifier of activities. A variant can also be made without it, so only picking from it needs it.
class TdmInput {
public:
    TdmInput();

    QString LookupTitle(const QString &code) const { return m_okved.title(code); }
    QString describe(const QString &code) const { return m_okved.describe(code); }
    bool pick(QString &code, QWidget *parent) const; // throws Error when the classifier can't be read

private:
    Classifier m_okved;
    QString m_problem;
};
