#include "ReportLayout.h"

#include "FinLocalInFamily.h"

namespace {

constexpr int FirstIdentOfLaterTabs = 1000;

// Goes through the rows that the form of one period names, in the order of their idents.
class ReportWalk {
public:
    ReportWalk(const TFinLocalInFamily &report, int period) : m_period(period)
    {
        for (const TVyrItem *item : report.rows()) {
            const auto *row = static_cast<const TFinLocalInpItem *>(item);
            if (!row->isUserRow() && !row->GetFinItemName(period).isEmpty())
                m_rows.push_back(row);
        }
        std::ranges::stable_sort(m_rows, {}, &TVyrItem::GetIdentNo);
    }

    ReportLayout layOut(bool isOldForm, int tab)
    {
        CollectTabSets();
        m_tab = tab < m_layout.tabs.size() ? tab : 0;
        m_layout.isPaired = isOldForm && m_layout.tabs.size() > 1 && m_tab == 0;
        for (std::size_t at = 0; at < m_rows.size();) {
            const bool isHidden = has(at, FinFlag::M) || has(at, FinFlag::H);
            at = isHidden ? at + 1 : isOldForm ? takeOldRow(at) : takeRow(at);
        }
        return m_layout;
    }

private:
    bool has(std::size_t at, FinFlag::Element flag) const { return m_rows[at]->hasFlag(m_period, flag); }
    std::size_t oneOrPair(std::size_t at) const { return has(at, FinFlag::Paired) ? 2 : 1; }

    void CollectTabSets()
    {
        for (std::size_t at = 0; at < m_rows.size() && !has(at, FinFlag::End); ++at) {
            if (!has(at, FinFlag::N))
                continue;
            m_layout.tabs << m_rows[at]->GetFinItemName(m_period);
            at += oneOrPair(at);
        }
    }

    // These three answer where the walk goes on.
    std::size_t takeCaptions(std::size_t header, std::size_t count)
    {
        const std::size_t end = std::min(header + 1 + count, m_rows.size());
        for (std::size_t at = header + 1; at < end; ++at)
            m_layout.captions << m_rows[at]->GetFinItemName(m_period);
        return end;
    }

    std::size_t takeOldRow(std::size_t at)
    {
        if (has(at, FinFlag::N)) {
            const bool isOfFirstTab = m_rows[at]->GetIdentNo() < FirstIdentOfLaterTabs;
            const bool isOwn = m_layout.tabs.size() <= 1 || isOfFirstTab == m_layout.isPaired;
            return isOwn ? takeCaptions(at, oneOrPair(at)) : at + 1 + oneOrPair(at);
        }
        if (has(at, FinFlag::Paired) == m_layout.isPaired)
            m_layout.lines.push_back(m_rows[at]);
        return at + oneOrPair(at);
    }

    std::size_t takeRow(std::size_t at)
    {
        constexpr std::size_t CaptionsOfBreakdown = 4;
        if (m_tab == 0 && has(at, FinFlag::End))
            return m_rows.size();
        if (m_tab == 1 && has(at, FinFlag::Paired)) { // the first tab, up to its end
            do
                ++at;
            while (at < m_rows.size() && !has(at, FinFlag::End));
            return at;
        }
        if (has(at, FinFlag::N) && has(at, FinFlag::Paired))
            return takeCaptions(at, 2);
        if (has(at, FinFlag::N) && m_period > 0 && m_rows[at]->hasFlag(m_period - 1, FinFlag::End))
            return takeCaptions(at, CaptionsOfBreakdown);
        m_layout.lines.push_back(m_rows[at]);
        return at + 1;
    }

    const int m_period;
    int m_tab = 0;
    std::vector<const TFinLocalInpItem *> m_rows;
    ReportLayout m_layout;
};

} // namespace

ReportLayout reportLayout(const TFinLocalInFamily &report, int period, int tab)
{
    return ReportWalk(report, period).layOut(report.variant()->editionAt(period) < FormEdition::Form2000, tab);
}

TFinLocalInpItem *pairedRow(const TFinLocalInpItem &line)
{
    return static_cast<const TFinLocalInFamily *>(line.GetFamily())->inputRow(line.GetIdentNo() + 1);
}
