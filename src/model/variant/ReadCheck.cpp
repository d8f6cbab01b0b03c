#include "ReadCheck.h"

ReadCheck::ReadCheck(const TFamily &evaluated) : m_evaluated(evaluated), m_before(std::exchange(current, this))
{
    for (const Read &read : reads(evaluated.variant()->GetIsFact())) {
        if (read.reader == evaluated.GetFamilyNo())
            m_listed.push_back(&read);
    }
}

ReadCheck::~ReadCheck()
{
    current = m_before;
    for (const auto &[row, column] : m_missing) {
        if (!m_stored.contains(row))
            unlisted().insert(QStringLiteral("%1 reads column %2 of %3/%4/%5")
                    .arg(m_evaluated.GetFamilyNo())
                    .arg(column)
                    .arg(row.first)
                    .arg(row.second.group)
                    .arg(row.second.ident));
    }
}

void ReadCheck::noteRead(const TVyrItem &row, int period, int column)
{
    const TFamily *source = row.GetFamily();
    if (!source || source == &m_evaluated || source->GetFamilyNo() >= Family::FirstGlobal)
        return;
    const bool isListed = std::ranges::any_of(m_listed, [&](const Read *read) {
        return read->source == source->GetFamilyNo() && read->concerns(row.id(), column, std::max(period, 0));
    });
    if (!isListed)
        m_missing.emplace(Place(source->GetFamilyNo(), row.id()), column);
}

void ReadCheck::noteStore(const TVyrItem &row)
{
    if (const TFamily *target = row.GetFamily(); target && target != &m_evaluated)
        m_stored.emplace(target->GetFamilyNo(), row.id());
}

std::set<QString> &ReadCheck::unlisted()
{
    static std::set<QString> reads;
    return reads;
}
