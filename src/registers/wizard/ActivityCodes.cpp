#include "ActivityCodes.h"

#include "base/Error.h"
#include "base/libraries/ProjectCreateStruct.h"

TdmInput::TdmInput()
{
    try {
        m_okved = Classifier::readFixedWidth(Classifier::Okved);
    } catch (const Error &error) {
        qWarning("%s", qPrintable(error.text())); // the user is told when picking a code
    }
}

int TdmInput::suggestedActivity(const QString &code)
{
    constexpr QStringView FarmingClass = u"01";
    return code.startsWith(FarmingClass) ? ProjectCreateStruct::Agriculture : ProjectCreateStruct::Production;
}
