#include "Modal.h"

#include "widgets/TextEdits.h"

#include <gtest/gtest.h>

#include <QComboBox>
#include <QMenu>
#include <QPushButton>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

TEST(TextEdit, KeepsOfAPastedTextAllThatCanBeStored)
{
    const struct {
        QString pasted, kept;
    } cases[] = {
        {u"Че\u0308рныи\u0306 чаи\u0306"_s, u"Чёрный чай"_s},
        {u"5\u20117\u202fкг"_s, u"5-7 кг"_s},
        {u"за\u0301мок, Cafe\u0301, 漢\u0306"_s, u"замок, Cafe, "_s},
        {u"\u0306и"_s, u"и"_s},
        {u"№ 1 — «А»"_s, u"№ 1 — «А»"_s},
        {u"Офис\r\n"_s, u"Офис"_s}, // a copied cell
        {u"Офис\nи склад "_s, u"Офис и склад "_s},
    };
    for (const auto &c : cases) {
        TextEdit line(50);
        line.setText(u"<>"_s);
        line.setCursorPosition(1);
        line.insert(c.pasted);
        EXPECT_EQ(line.text(), u'<' + c.kept + u'>');
        EXPECT_EQ(line.cursorPosition(), 1 + c.kept.size()) << c.kept.toStdString();

        MemoEdit memo(50, 2);
        memo.insertPlainText(c.pasted);
        EXPECT_EQ(memo.toPlainText(), c.kept);
    }
}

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

TEST(TextEdit, GoesOnWhereTheUserWasWhenTheProgramGivesTheFocusBack)
{
    QWidget window;
    auto *field = new TextEdit(50), *named = new TextEdit(50);
    auto *names = new QComboBox;
    names->setLineEdit(named);
    auto *button = new QPushButton;
    auto *layout = new QVBoxLayout(&window);
    layout->addWidget(field);
    layout->addWidget(names);
    layout->addWidget(button);
    window.show();
    window.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window));

    for (TextEdit *edit : {field, named}) {
        edit->setFocus();
        QTest::keyClicks(edit, u"Office"_s);
        button->setFocus();
        EXPECT_EQ(edit->cursorPosition(), 0);
        edit->setFocus();
        edit->show(u"Office"_s);
        QTest::keyClicks(edit, u" 2"_s);
        EXPECT_EQ(edit->text(), u"Office 2");

        button->setFocus();
        QWidget another;
        another.show();
        another.activateWindow();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&another));
        edit->setFocus(); // as long as that window isn't closed
        another.close();
        window.activateWindow();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
        QTest::keyClicks(edit, u"3"_s);
        EXPECT_EQ(edit->text(), u"Office 23");

        button->setFocus();
        edit->show(u"Warehouse"_s);
        edit->setFocus();
        EXPECT_EQ(edit->cursorPosition(), 0);
    }

    field->end(false);
    window.hide();
    field->show(u"Warehouse"_s); // for the next time that the window opens
    EXPECT_EQ(field->cursorPosition(), 0);

    MemoEdit memo(50, 2);
    memo.insertPlainText(u"Office"_s);
    memo.show(u"Office"_s);
    memo.insertPlainText(u" 2"_s);
    EXPECT_EQ(memo.toPlainText(), u"Office 2");
}

TEST(MemoEdit, KeepsTheWordsOfSeveralLinesApart)
{
    for (const QString &text : {u"Office\nand store"_s, u"Office\r\nand store"_s}) {
        MemoEdit memo(50, 2);
        memo.show(text);
        QTextCursor cursor = memo.textCursor();
        cursor.setPosition(7); // before the second line
        memo.setTextCursor(cursor);
        QTest::keyClick(&memo, Qt::Key_Delete);
        EXPECT_EQ(memo.toPlainText(), u"Office nd store");
    }
}
