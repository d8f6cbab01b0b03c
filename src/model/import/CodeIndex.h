#pragma once

#include <QHash>
#include <QString>

#include <array>

class TVyrItem;

// The rows that a section of a data file can name.
enum class Among {
    Sold, // products, services or goods
    Costs,
    DirectCosts,
    Materials, // those with purchases and stocks
    Resources, // the materials of services and other activity, which have a sum alone
    Staff,
    DirectStaff,
    OverheadStaff,
};

// The rows that an import has made or taken over, by the codes that the file has for them. Of equal codes the first
// holds.
class CodeIndex {
public:
    void add(const QString &code, TVyrItem &row);
    void remove(const TVyrItem &row);

    TVyrItem *find(Among rows, const QString &code) const { return m_rows[std::size_t(rows)].value(code); }
    bool hasAny(Among rows) const { return !m_rows[std::size_t(rows)].isEmpty(); }

private:
    std::array<QHash<QString, TVyrItem *>, std::size_t(Among::OverheadStaff) + 1> m_rows;
    QMultiHash<const TVyrItem *, QString> m_codes;
};
