#include "base/libraries/Brennik.h"

#include "tests/widgets/Modal.h"

#include "base/files/SafeFile.h"
#include "base/libraries/EntryPoint.h"

#include <gtest/gtest.h>

#include <QCheckBox>
#include <QLabel>
#include <QLineEdit>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {

constexpr std::uint16_t buyer = 1 << TPartnerRecord::Buyer, supplier = 1 << TPartnerRecord::ResourceSupplier;

// The library as the program sees it: loaded by name, its dialogs driven by keys and buttons.
struct Brennik : testing::Test {
    Brennik()
    {
        list.Add({.ID = 0, .Name = u"Прочие контрагенты"_s, .Status = 0x3E});
        list.Add({.ID = 1, .Name = u"Алмаз"_s, .Status = buyer, .UseCount = {1}});
        list.Add({.ID = 2, .Name = u"Береза"_s, .Status = buyer | supplier});
        list.Add({.ID = 4, .Name = u"Вега"_s, .Status = buyer});
        EXPECT_TRUE(entryPoint<decltype(InitDLL)>(u"Brennik"_s, "InitDLL")(nullptr, ""));
    }
    bool manage(int mode = 0)
    {
        TSelectCustomers record{.EntNum = 1, .VarNum = 1, .EntType = 1, .PartnerList = &list};
        return entryPoint<decltype(ChoiceCustomers)>(u"Brennik"_s, "ChoiceCustomers")(&record, 0, mode);
    }
    bool choose(int role = TPartnerRecord::Buyer)
    {
        TSelectCustomersForItem record;
        record.PartnerList = &list;
        record.ItemEntType = 3;
        record.ListRole = role;
        return entryPoint<decltype(SelectCustomersToItem)>(u"Brennik"_s, "SelectCustomersToItem")(&record, 0, &chosen);
    }
    QString names() const
    {
        QStringList names;
        for (int index = 0; index < list.Count(); ++index)
            names << u"%1 %2 %3"_s.arg(list.Items(index).ID)
                         .arg(list.Items(index).Name)
                         .arg(list.Items(index).Status, 0, 16);
        return names.join(u"; "_s);
    }
    QString choice() const
    {
        QStringList names;
        for (const TPartnerSelRec &record : chosen)
            names << u"%1 %2 %3"_s.arg(record.LinkID).arg(record.PartnerID).arg(record.PartnerName);
        return names.join(u"; "_s);
    }

    TPartnersList list;
    RecordList chosen;
};

void seek(const QString &text) { QApplication::activeModalWidget()->findChild<QLineEdit *>()->setText(text); }

void addCustomer(const QString &name)
{
    inNextDialog([name](QDialog &card) {
        type(name);
        press(Qt::Key_Return); // a role is missing: it leads to them
        press(Qt::Key_Return);
        press(Qt::Key_Return);
        press(Qt::Key_Space);
        EXPECT_TRUE(card.findChild<QCheckBox *>()->isChecked());
        press(Qt::Key_Return);
    });
    click(u"&Добавить..."_s);
}

} // namespace

TEST_F(Brennik, ChangesTheListOnlyWhenConfirmed)
{
    const QString before = names();
    for (const QString &button : {u"Отмена"_s, u"OK"_s}) {
        EXPECT_EQ(names(), before);
        inNextDialog([&](QDialog &) {
            addCustomer(u"Астра"_s);
            seek(u"вега"_s);
            inNextDialog([](QDialog &) { click(u"&Да"_s); });
            click(u"&Удалить..."_s);
            seek(u"береза"_s);
            inNextDialog([](QDialog &) { type(u"Ясень"_s), click(u"OK"_s); });
            click(u"&Изменить..."_s);
            click(button);
        });
        EXPECT_EQ(manage(), button == u"OK");
    }
    EXPECT_EQ(names().toStdString(), "1 Алмаз 2; 5 Астра 202; 4 Вега 42; 0 Прочие контрагенты 3e; 2 Ясень 86");
}

TEST_F(Brennik, GivesNobodyTheNumberOfTheOthers)
{
    list.Clear();
    inNextDialog([](QDialog &) {
        addCustomer(u"Астра"_s);
        addCustomer(u"Бриз"_s);
        click(u"OK"_s);
    });
    manage();
    EXPECT_EQ(names().toStdString(), "1 Астра 202; 2 Бриз 202");
}

TEST_F(Brennik, LetsNobodyGoWhoIsUsed)
{
    inNextDialog([](QDialog &dialog) {
        const auto isEnabled = [&](const QString &text) {
            for (const QPushButton *button : dialog.findChildren<QPushButton *>()) {
                if (button->text() == text)
                    return button->isEnabled();
            }
            return false;
        };
        const struct {
            QString name;
            bool change, remove;
        } cases[] = {{u"алмаз"_s, true, false}, {u"вега"_s, true, true}, {u"прочие"_s, false, false}};
        for (const auto &c : cases) {
            seek(c.name);
            EXPECT_EQ(isEnabled(u"&Изменить..."_s), c.change) << c.name.toStdString();
            EXPECT_EQ(isEnabled(u"&Удалить..."_s), c.remove) << c.name.toStdString();
        }
        seek(u"алмаз"_s);
        inNextDialog([](QDialog &card) {
            EXPECT_FALSE(card.findChildren<QCheckBox *>()[0]->isEnabled());
            EXPECT_TRUE(card.findChildren<QCheckBox *>()[1]->isEnabled());
            click(u"Отмена"_s);
        });
        click(u"&Изменить..."_s);
        click(u"Отмена"_s);
    });
    manage();
}

TEST_F(Brennik, OnlyShowsTheListOfAFactVariant)
{
    inNextDialog([](QDialog &dialog) {
        press(Qt::Key_Down);
        EXPECT_TRUE(dialog.isVisible());
        press(Qt::Key_Return);
    });
    EXPECT_FALSE(manage(1));
}

TEST_F(Brennik, TakesWhoIsNewInAFile)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"new.csm"_s);
    SafeFile::replace(
        path, "[\xCA\xEE\xED\xF2\xF0\xE0\xE3\xE5\xED\xF2\xFB]\r\nA;770112345678\r\n\xC0\xCB\xCC\xC0\xC7\r\nB\r\na\r\n");
    inNextDialog([&](QDialog &) {
        inNextDialog([&](QDialog &files) {
            files.findChild<QLineEdit *>()->setText(path);
            inNextDialog([](QDialog &message) {
                EXPECT_EQ(message.findChild<QLabel *>(u"qt_msgbox_label"_s)->text(),
                    u"Контрагент \"АЛМАЗ\" уже есть в списке (строка 3)\nКонтрагент \"a\" уже есть в списке (строка "
                    u"5)");
                inNextDialog([](QDialog &card) {
                    card.findChild<QCheckBox *>()->click();
                    click(u"OK"_s);
                });
                press(Qt::Key_Return);
            });
            press(Qt::Key_Return);
        });
        click(u"И&мпорт..."_s);
        click(u"OK"_s);
    });
    EXPECT_TRUE(manage());
    EXPECT_EQ(list.Count(), 6);
    EXPECT_EQ(list.FindByID(5)->INN, u"770112345678");
    EXPECT_EQ(list.FindByID(6)->Name, u"B");
}

TEST_F(Brennik, TakesAllOfAFileOrNone)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"many.csm"_s), before = names();
    constexpr int Many = 8200; // with four roles each, more than a variant can hold
    QByteArray lines = "[\xCA\xEE\xED\xF2\xF0\xE0\xE3\xE5\xED\xF2\xFB]\r\n";
    for (int i = 0; i < Many; ++i)
        lines += "Firm " + QByteArray::number(i) + "\r\n";
    SafeFile::replace(path, lines);
    inNextDialog([&](QDialog &) {
        inNextDialog([&](QDialog &files) {
            files.findChild<QLineEdit *>()->setText(path);
            inNextDialog([](QDialog &card) {
                for (QCheckBox *role : card.findChildren<QCheckBox *>())
                    role->click();
                inNextDialog([](QDialog &message) {
                    EXPECT_TRUE(message.findChild<QLabel *>(u"qt_msgbox_label"_s)->text().contains(u"32804"_s));
                    press(Qt::Key_Return);
                });
                click(u"OK"_s);
            });
            press(Qt::Key_Return);
        });
        click(u"И&мпорт..."_s);
        click(u"OK"_s);
    });
    EXPECT_TRUE(manage());
    EXPECT_EQ(names(), before);
}

TEST_F(Brennik, KeepsThePlacesOfThoseWhoStay)
{
    chosen = {{12, 4, u"Вега"_s}, {11, 0, u"Прочие потребители"_s}};
    inNextDialog([](QDialog &) {
        click(u"Исключить"_s); // Вега
        click(u"Исключить"_s); // the last one stays
        seek(u"а"_s);
        click(u"Добавить все"_s); // who is listed
        click(u"OK"_s);
    });
    EXPECT_TRUE(choose());
    EXPECT_EQ(choice().toStdString(), "12 4 Вега; 11 0 Прочие потребители; -1 1 Алмаз; -1 2 Береза");
    inNextDialog([](QDialog &) {
        click(u"Исключить"_s); // Алмаз
        click(u"OK"_s);
    });
    EXPECT_TRUE(choose());
    EXPECT_EQ(choice().toStdString(), "12 4 Вега; 11 0 Прочие потребители; -1 2 Береза");
}

TEST_F(Brennik, ConfirmsNothingWhereThereIsNoChoice)
{
    chosen = {{13, 0, u"Прочие поставщики"_s}};
    inNextDialog([](QDialog &dialog) {
        click(u"OK"_s);
        EXPECT_TRUE(dialog.isVisible());
        press(Qt::Key_Escape);
    });
    EXPECT_FALSE(choose(TPartnerRecord::AssetSupplier));
}

TEST_F(Brennik, ChoosesNameAfterName)
{
    inNextDialog([](QDialog &) {
        for (const QString &name : {u"вега"_s, u"алмаз"_s})
            type(name), press(Qt::Key_Return);
        click(u"Добавить"_s); // whom the list shows next
        press(Qt::Key_Return);
    });
    EXPECT_TRUE(choose());
    EXPECT_EQ(choice().toStdString(), "-1 1 Алмаз; -1 2 Береза; -1 4 Вега");
}

TEST_F(Brennik, OffersThoseOfTheRole)
{
    inNextDialog([](QDialog &) {
        type(u"пос"_s);
        press(Qt::Key_Return); // takes the one who was found
        press(Qt::Key_Return);
    });
    EXPECT_TRUE(choose(TPartnerRecord::ResourceSupplier | 0x80));
    EXPECT_EQ(choice().toStdString(), "-1 0 Прочие поставщики");
    const QString before = choice();
    inNextDialog([](QDialog &) {
        click(u"Добавить"_s);
        click(u"Отмена"_s);
    });
    EXPECT_FALSE(choose());
    EXPECT_EQ(choice(), before);
}
