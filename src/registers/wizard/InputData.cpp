#include "InputData.h"

#include "registers/enterprises/CodeDialog.h"

#include "base/DataFolder.h"
#include "base/Error.h"

using namespace Qt::StringLiterals;

TdmInput::TdmInput()
{
    try {
        m_okved = Classifier(TextTable::readFixedWidth(dataFolder(u"Templates"_s) + u"/OKVED.dbf"_s));
    } catch (const Error &error) {
        m_problem = error.text();
    }
}

int TdmInput::locate(const QString &code) const
{
    if (const int found = m_okved.find(code); found >= 0 || code.isEmpty())
        return found;
    const auto &all = m_okved.entries();
    const auto similar = std::find_if(all.begin(), all.end(), [&](const Classifier::Entry &entry) { return entry.code.startsWith(code); });
    return similar == all.end() ? -1 : int(similar - all.begin());
}

QString TdmInput::LookupTitle(const QString &code) const
{
    const int found = locate(code);
    return found < 0 ? QString() : m_okved.entries()[std::size_t(found)].title;
}

QString TdmInput::describe(const QString &code) const
{
    const QString title = LookupTitle(code);
    return title.isEmpty() ? code : code + u" — "_s + title;
}

bool TdmInput::pick(QString &code, QWidget *parent) const
{
    if (!m_problem.isEmpty())
        throw Error(m_problem);
    const int current = locate(code);
    CodeDialog dialog(u"ОКВЭД"_s, m_okved, current < 0 ? code : m_okved.entries()[std::size_t(current)].code, parent);
    if (!dialog.run())
        return false;
    code = dialog.code();
    return true;
}
