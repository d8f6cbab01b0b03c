#pragma once

#include "widgets/Dialog.h"

class QStackedWidget;

// One step of a wizard: fields that are filled in together.
class TwndWizardPage : public Fields {
public:
    // Why the wizard can't go on: an input is wrong, or still missing.
    struct Obstacle {
        QString text = {};
        bool isFault = false;
    };

    virtual void Activate() { } // before it is shown: pages before it may have changed what it depends on
    virtual void updateControls() { } // after every edit
    virtual QWidget *firstField() { return this; } // the field that gets the focus
    virtual Obstacle obstacle() const { return {}; } // why the wizard can't go on; no text when it can
    virtual void Store() { } // once the user has confirmed the last page
    virtual QString helpTopic() const { return {}; }
};

// A dialog that shows its pages one after another. Enter leads to the next one and, from the last, out of it.
class TwndWizardFrame : public Dialog {
public:
    TwndWizardFrame(const QString &caption, QWidget *parent);

protected:
    void AddPage(TwndWizardPage *page); // shows the first one
    void updateControls() override;
    bool mayClose(bool confirmed) override;

private:
    void ShowPage(int index);
    TwndWizardPage &page(int index) const;
    bool isLast() const;

    QStackedWidget *m_pages;
    QLabel *m_obstacle;
    QPushButton *m_back;
};
