#include "InputData.h"

#include "registers/enterprises/CodeDialog.h"

#include "base/DataFolder.h"
#include "base/Error.h"

using namespace Qt::StringLiterals;

TdmInput::TdmInput()
{
    try {
        m_okved = Classifier(TextTable::readFixedWidth(dataFolder(u"Templates"_s) + u"/OKVED.dbf"_s), 8);
    } catch (const Error &error) {
        m_problem = error.text();
    }
}

bool TdmInput::pick(QString &code, QWidget *parent) const
{
    if (!m_problem.isEmpty())
        throw Error(m_problem);
    CodeDialog dialog(u"ОКВЭД"_s, m_okved, code, parent);
    if (!dialog.run())
        return false;
    code = dialog.code();
    return true;
}
