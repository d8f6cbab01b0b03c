#pragma once

#include "registers/enterprises/Classifier.h"

// What the wizard knows of activities. A variant can be made without their classifier: it then has no titles.
class TdmInput {
public:
    TdmInput();

    QString describe(const QString &code) const { return m_okved.describe(code); }
    static int suggestedActivity(const QString &code); // as ProjectCreateStruct stores it

private:
    Classifier m_okved{Classifier::Okved};
};
