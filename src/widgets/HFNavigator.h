#pragma once

#include "grid/GridCore.h"

#include <QMouseEvent>
#include <QWidget>

#include <map>

class QComboBox;
class QLabel;
class QToolButton;

// Four buttons for stepping through periods. Between them can stand a list, where a window shows one period at a time,
// or a panel with a date. It only emits signals.
class THFNavigator final : public QWidget {
    Q_OBJECT

public:
    THFNavigator();

    void setPeriods(const QStringList &captions, int current); // none: no list
    void setCaption(const QString &caption); // of the date panel, also while that is hidden
    void setShowDatePanel(bool shown);
    void enable(bool back, bool on);
    void ButtonPerform(GridStep step); // presses the button of that step, unless it is disabled

Q_SIGNALS:
    void stepped(GridStep step);
    void chosen(int index);
    void mouseDown(GridStep step, const QMouseEvent *event); // any button of the mouse
    void mouseUp(GridStep step, const QMouseEvent *event);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void addButton(const QString &text, const QString &hint, GridStep step);

    std::map<GridStep, QToolButton *> m_buttons;
    QComboBox *m_periods;
    QLabel *m_date;
};
