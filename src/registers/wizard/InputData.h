#pragma once

#include "registers/enterprises/Classifier.h"

class QWidget;

// The classifier of activities. A variant can also be made without it, so only picking from it needs it.
class TdmInput {
public:
    TdmInput();

    QString LookupTitle(const QString &code) const; // of the first that begins so, when there is none with that very code
    QString describe(const QString &code) const;
    bool pick(QString &code, QWidget *parent) const; // throws Error when the classifier can't be read

private:
    int locate(const QString &code) const;

    Classifier m_okved;
    QString m_problem;
};
