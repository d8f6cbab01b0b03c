#include "Modal.h"

#include "widgets/GuideSearch.h"
#include "widgets/ListView.h"

#include <gtest/gtest.h>

#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>

using namespace Qt::StringLiterals;

namespace {

struct Guide {
    explicit Guide(const QString &name) :
        search(list, name, [this](int row) {
            const QStringList &cells = rows[std::size_t(row)].cells;
            return GuideSearch::Entry{cells[0], {cells[1]}};
        })
    {
        list.setRows(rows);
    }
    int find(const QString &field, const QString &match, const QString &sought)
    {
        text().setText(sought);
        search.findChildren<QComboBox *>()[0]->setCurrentText(field);
        search.findChildren<QComboBox *>()[1]->setCurrentText(match);
        return list.current();
    }
    QLineEdit &text() const { return *search.findChild<QLineEdit *>(); }

    const std::vector<ListView::Row> rows = {{{u"01.2"_s, u"Рыбный лов, 15 видов"_s}}, {{u"15.1"_s, u"Лов рыбы"_s}}};
    ListView list{{{u"Код"_s}, {u"Наименование"_s}}};
    GuideSearch search;
};

} // namespace

TEST(GuideSearch, LooksWhereAndHowItIsTold)
{
    Guide guide(u"Fields"_s);
    EXPECT_EQ(guide.find(u"Код"_s, u"содержит"_s, u"15"_s), 1);
    EXPECT_EQ(guide.find(u"Наименование"_s, u"содержит"_s, u"15"_s), 0);
    EXPECT_EQ(guide.find(u"Наименование"_s, u"начинается с"_s, u"лов"_s), 1);
    EXPECT_EQ(guide.find(u"Код"_s, u"содержит"_s, u"лов"_s), -1);

    QStringList told;
    inNextDialog([&told](QDialog &box) {
        for (const QLabel *label : box.findChildren<QLabel *>())
            told += label->text();
        box.accept();
    });
    QTest::keyClick(&guide.text(), Qt::Key_Return);
    EXPECT_TRUE(told.contains(u"Запись с заданным кодом не найдена."));
}

TEST(GuideSearch, RemembersWhatWasSoughtInEachField)
{
    for (const auto &[field, sought] : {std::pair(u"Наименование"_s, u"лов"_s), std::pair(u"Код"_s, u"15"_s),
             std::pair(u"Наименование"_s, u"рыб"_s), std::pair(u"Наименование"_s, u"лов"_s)}) {
        Guide guide(u"History"_s);
        guide.find(field, u"содержит"_s, sought);
        guide.search.remember();
    }
    const Guide guide(u"History"_s);
    const QList<QAction *> earlier = guide.search.findChild<QMenu *>()->actions();
    ASSERT_EQ(earlier.size(), 2);
    earlier.back()->trigger();
    EXPECT_EQ(guide.text().text(), u"рыб");
}

TEST(GuideSearch, TakesOnlyWhatFitsTheShapeOfACode)
{
    const struct {
        QString field, typed, kept;
    } cases[] = {
        {u"Код"_s, u"1a5"_s, u"15"_s},
        {u"Код"_s, u"0.1.2"_s, u"01.2"_s},
        {u"Код"_s, u"0123456"_s, u"01.23.45"_s},
        {u"Наименование"_s, u"1a5"_s, u"1a5"_s},
    };
    for (const auto &c : cases) {
        Guide guide(u"Shape"_s);
        guide.search.setCodeShape(u"00.00.00"_s);
        guide.find(c.field, u"содержит"_s, {});
        QTest::keyClicks(&guide.text(), c.typed);
        EXPECT_EQ(guide.text().text(), c.kept);
    }
}
