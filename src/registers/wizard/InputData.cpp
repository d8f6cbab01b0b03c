#include "InputData.h"

#include "registers/enterprises/CodeDialog.h"

#include "base/Error.h"

using namespace Qt::StringLiterals;

TdmInput::TdmInput()
{
    try {
        m_okved = Classifier::activities();
    } catch (const Error &error) {
        m_problem = error.text();
    }
}

bool TdmInput::pick(QString &code, QWidget *parent) const
{
    if (!m_problem.isEmpty())
        throw Error(m_problem);
    return CodeDialog::pick(u"ОКВЭД"_s, m_okved, code, parent);
}
