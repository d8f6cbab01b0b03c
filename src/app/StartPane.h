#pragma once

#include <QList>
#include <QWidget>

class QAction;
class QVBoxLayout;

// Stands in the main window while no data window does: the commands that lead on from here.
class StartPane final : public QWidget {
public:
    explicit StartPane(QWidget *place); // in whose middle it stays

    void offer(const QString &heading, const QList<QAction *> &actions);

protected:
    bool event(QEvent *event) override;
    void showEvent(QShowEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void centre();
    void takeKeys();

    QVBoxLayout *m_layout;
    QString m_heading;
    QList<QAction *> m_actions;
};
