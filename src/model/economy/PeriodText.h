#pragma once

#include "base/periods/DateManager.h"

#include <QString>

class TVyrObject;

// Periods as messages name them: "2005 г.", "1 кв. 2005 г.", "январе 2005 г.".

enum class MonthCase {
    Nominative, // "(январь 2005 г.)"
    Prepositional, // "в январе 2005 г."
    Genitive, // "на конец января 2005 г."
};

QString PeriodText(const TDateManager &calendar, int period, MonthCase form = MonthCase::Prepositional);
QString PeriodText(const TVyrObject &rowOrFamily, int period, MonthCase form = MonthCase::Prepositional);

// Several periods in one phrase: "марте - мае, сентябре 2005 г."; in the nominative: "март - май, сентябрь 2005 г.".
class TPeriodList {
public:
    void Add(int period) { m_periods.push_back(period); } // in ascending order
    bool isEmpty() const { return m_periods.empty(); }
    int first() const { return m_periods.front(); }
    int last() const { return m_periods.back(); }

    QString DoErrorDateText(const TDateManager &calendar, MonthCase form) const;

private:
    std::vector<int> m_periods;
};
