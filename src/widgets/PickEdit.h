#pragma once

#include <QWidget>

class QKeyEvent;
class QLineEdit;
class QTimer;
class QToolButton;

// A read-only field whose value is picked in a dialog: by the button, a double click or the space bar. Delete clears
// it. Typing also opens the dialog, with the typed text in its search field.
class PickEdit : public QWidget {
    Q_OBJECT

public:
    PickEdit();
    void setHint(const QString &hint); // of the button
    void show(const QString &text);

Q_SIGNALS:
    void asked();
    void emptied();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void changeEvent(QEvent *event) override;

private:
    bool takesKey(const QKeyEvent &press);
    void type(const QString &text);
    void ask();

    QString m_whole, m_typed;
    QLineEdit *m_text;
    QToolButton *m_button;
    QTimer *m_pause;
};
