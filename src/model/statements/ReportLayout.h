#pragma once

#include <QStringList>

#include <vector>

class TFinLocalInFamily;
class TFinLocalInpItem;

// How the form of a period arranges the profit and loss report. The flags of its rows say that: a header starts a tab,
// and the rows behind it hold the captions of the columns. In the forms before 2000 the first of several tabs has two
// rows in each line, such as profits and losses.
struct ReportLayout {
    QStringList tabs;
    QStringList captions; // of the columns of the chosen tab
    std::vector<const TFinLocalInpItem *> lines; // without the rows of the user
    bool isPaired = false; // the second column shows the pairedRow of each line
};

ReportLayout reportLayout(const TFinLocalInFamily &report, int period, int tab = 0); // a tab that it lacks: the first

TFinLocalInpItem *pairedRow(const TFinLocalInpItem &line); // null if the form has none
