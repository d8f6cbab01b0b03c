#include "Modal.h"

#include "widgets/TextEdits.h"

#include <gtest/gtest.h>

#include <QComboBox>
#include <QMenu>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

TEST(TextEdit, ShowsItsBeginningOnlyOnceAnotherFieldHasTheFocus)
{
    QWidget window;
    auto *field = new TextEdit(50), *named = new TextEdit(50);
    auto *names = new QComboBox;
    names->setLineEdit(named);
    names->addItem(u"Warehouse"_s);
    auto *layout = new QVBoxLayout(&window);
    layout->addWidget(field);
    layout->addWidget(names);
    window.show();
    window.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window));

    for (TextEdit *edit : {field, named}) {
        edit->setFocus();
        edit->setText(u"Warehouse"_s);
        edit->setSelection(0, 4);
        QContextMenuEvent asked(QContextMenuEvent::Keyboard, {}, edit->mapToGlobal(QPoint()));
        QApplication::sendEvent(edit, &asked);
        ASSERT_TRUE(QApplication::activePopupWidget());
        EXPECT_EQ(edit->selectedText(), u"Ware");
        QApplication::activePopupWidget()->close();
    }
    named->end(false);
    names->showPopup();
    EXPECT_EQ(named->cursorPosition(), 9);
    names->hidePopup();

    QWidget another;
    another.show();
    another.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&another));
    EXPECT_EQ(named->cursorPosition(), 9);
    window.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
    field->setFocus();
    EXPECT_EQ(named->cursorPosition(), 0);
}
