#include "RunningProgram.h"

#include "tests/documents/Unzip.h"
#include "tests/model/FullDisk.h"
#include "tests/model/NewVariants.h"
#include "tests/widgets/Modal.h"

#include "base/files/SafeFile.h"
#include "model/names/Groups.h"
#include "model/names/Views.h"
#include "ui/export/ExportSettings.h"
#include "ui/views/PrimaryForm.h"
#include "widgets/NumInp.h"

#include <gtest/gtest.h>

#include <QCheckBox>
#include <QComboBox>
#include <QFileDialog>
#include <QLineEdit>
#include <QMessageBox>
#include <QPlainTextEdit>
#include <QProgressDialog>
#include <QTemporaryDir>

#include <random>

using namespace Qt::StringLiterals;

namespace {

constexpr RowKey Intangibles{Family::Balance, StatementGroup::Balance, 1100};

struct ExportCommands : testing::Test {
    ExportCommands()
    {
        ExportSettings settings = ExportSettings::Load();
        settings.openAfter = false;
        settings.workbookKind = ExportSettings::ActiveView;
        settings.Save();
        project.entName = u"Завод"_s;
    }

    void enter(int period, int amount)
    {
        project.command([&] { requireRow(project, Intangibles).SetData(period, 0, Fixed::whole(amount)); });
    }
    // Runs the command, names the file, and confirms whatever comes after that. Answers the messages shown.
    QStringList exportTo(const char *command, const QString &name)
    {
        QStringList messages;
        QTimer user;
        QObject::connect(&user, &QTimer::timeout, [&] {
            auto *dialog = qobject_cast<QDialog *>(QApplication::activeModalWidget());
            if (auto *files = qobject_cast<QFileDialog *>(dialog))
                files->findChild<QLineEdit *>(u"fileNameEdit"_s)->setText(folder.filePath(name));
            if (auto *box = qobject_cast<QMessageBox *>(dialog)) {
                messages += box->text();
                box->defaultButton()->click();
            } else if (dialog && (dialog->inherits("QFileDialog") || dialog->windowTitle() == u"Запрос")) {
                dialog->accept();
            }
        });
        user.start(5);
        program.run(command);
        return messages;
    }
    QByteArray bytesOf(const QString &name) const { return SafeFile::read(folder.filePath(name)); }
    TPrimaryForm &show(int kind)
    {
        IView *const view = program.manager->CurrentViewManager()->ShowView(kind);
        QTest::qWait(0); // the main window follows
        return dynamic_cast<TPrimaryForm &>(*view);
    }

    QDialog &settingsDialog() const
    {
        const QList<QDialog *> dialogs = program.window->findChildren<QDialog *>();
        return **std::ranges::find(dialogs, u"Экспорт таблицы в MS Office"_s, &QDialog::windowTitle);
    }
    QComboBox &orientation() const { return *settingsDialog().findChild<QComboBox *>(); }
    void chooseOrientation(const QString &text) const
    {
        orientation().setCurrentText(text);
        Q_EMIT orientation().activated(orientation().currentIndex());
    }
    void enterMargins(const QStringList &lengths) const // left, right, top, bottom
    {
        const QList<TNumInp *> fields = settingsDialog().findChildren<TNumInp *>();
        for (qsizetype i = 0; i < lengths.size(); ++i) {
            fields.at(i)->selectAll();
            QTest::keyClicks(fields.at(i), lengths[i]);
        }
    }
    void tick(const QString &text) const
    {
        const QList<QCheckBox *> boxes = settingsDialog().findChildren<QCheckBox *>();
        const auto found = std::ranges::find(boxes, text, &QCheckBox::text);
        ASSERT_NE(found, boxes.end()) << qPrintable(text);
        (*found)->click();
    }

    const QTemporaryDir folder;
    RunningProgram program{folder.path()};
    TProject &project = *program.manager->CreateProjectFromParams(
        wishesFor(true, ProjectCreateStruct::Production, PeriodKind::Year, QDate(2012, 1, 1), QDate(2014, 1, 1)));
};

} // namespace

TEST_F(ExportCommands, WriteTheActiveWindowInEveryFormat)
{
    enter(1, 777'000);
    for (const QString &name : {u"a.docx"_s, u"a.rtf"_s, u"a.htm"_s})
        EXPECT_EQ(exportTo("actExportDocument", name), QStringList());
    EXPECT_EQ(exportTo("actExportExcel", u"a.xlsx"_s), QStringList());
    EXPECT_EQ(exportTo("actExportText", u"a.txt"_s), QStringList());

    EXPECT_TRUE(unzip(bytesOf(u"a.docx"_s))["document.xml"].contains("777"));
    EXPECT_TRUE(unzip(bytesOf(u"a.xlsx"_s))["xl/worksheets/sheet1.xml"].contains("<v>777"));
    for (const QString &name : {u"a.rtf"_s, u"a.htm"_s, u"a.txt"_s})
        EXPECT_TRUE(bytesOf(name).contains("777")) << qPrintable(name);
    const QByteArray zip64Field("document.xml\x01\x00", 14);
    EXPECT_FALSE(bytesOf(u"a.docx"_s).contains(zip64Field)); // Word refuses it in a small file
}

TEST_F(ExportCommands, GiveANameWithADateTheExtensionOfItsType)
{
    const std::pair<const char *, QString> cases[] = {{"actExportDocument", u".docx"_s}, {"actExportExcel", u".xlsx"_s},
        {"actExportText", u".txt"_s}, {"actSaveToFile", u".fct"_s}};
    for (const auto &[command, extension] : cases) {
        exportTo(command, u"Баланс на 31.12.2025"_s);
        EXPECT_TRUE(QFile::exists(folder.filePath(u"Баланс на 31.12.2025"_s + extension))) << command;
    }
    exportTo("actExportDocument", u"Баланс за 2025 г.RTF"_s); // another type that is offered
    EXPECT_TRUE(bytesOf(u"Баланс за 2025 г.RTF"_s).startsWith("{\\rtf"));

    SafeFile::replace(folder.filePath(u"Завод.fct"_s), "old");
    const QStringList questions = exportTo("actSaveToFile", u"Завод"_s);
    EXPECT_TRUE(questions.value(0).contains(u"Завод.fct"_s)); // asked before it is replaced
}

TEST_F(ExportCommands, LeaveAnOldFileWholeAndSayWhy)
{
    const std::pair<const char *, QString> targets[] = {
        {"actExportDocument", u"b.docx"_s}, {"actExportExcel", u"b.xlsx"_s}, {"actExportText", u"b.txt"_s}};
    for (const auto &[command, name] : targets) {
        SafeFile::replace(folder.filePath(name), "old");
        {
            QFile elsewhere(folder.filePath(name));
            ASSERT_TRUE(elsewhere.open(QIODevice::ReadOnly));
            if (!SafeFile::whyNotReplaceable(elsewhere.fileName()).isEmpty()) { // not every file system can tell
                EXPECT_EQ(exportTo(command, name).size(), 1);
            }
        }
        {
            const FullDisk disk(1000);
            EXPECT_FALSE(exportTo(command, name).isEmpty()) << command;
        }
        QFile::setPermissions(folder.filePath(name), QFile::ReadOwner);
        EXPECT_TRUE(exportTo(command, name).value(0).contains(u"только для чтения"_s));
        EXPECT_EQ(bytesOf(name), "old");
    }
}

TEST_F(ExportCommands, FollowTheSettingsDialog)
{
    show(View::FactCosts);
    program.run("actWordExport");
    chooseOrientation(u"Альбомная"_s);
    enterMargins({u"2,54"_s, u"1,27"_s, u"5,08"_s, u"0"_s});
    tick(u"Вариант"_s);
    tick(u"Вид деятельности"_s);
    settingsDialog().accept();
    for (const QString &name : {u"a.docx"_s, u"a.rtf"_s, u"a.htm"_s})
        exportTo("actExportDocument", name);
    exportTo("actExportExcel", u"a.xlsx"_s);

    const QByteArray document = unzip(bytesOf(u"a.docx"_s))["document.xml"];
    const QByteArray sheet = unzip(bytesOf(u"a.xlsx"_s))["xl/worksheets/sheet1.xml"];
    const std::pair<QByteArray, const char *> pages[] = {
        {document, R"(w:w="16838" w:h="11906" w:orient="landscape")"},
        {document, R"(w:top="2880" w:right="720" w:bottom="0" w:left="1440")"},
        {bytesOf(u"a.rtf"_s), R"(\paperw16838\paperh11906\margl1440\margr720\margt2880\margb0\)"},
        {bytesOf(u"a.rtf"_s), R"(\lndscpsxn)"},
        {bytesOf(u"a.htm"_s), "595pt;margin:144pt 36pt 0pt 72pt"},
        {sheet, R"(orientation="landscape")"},
        {sheet, R"(left="1" right="0.5" top="2" bottom="0")"},
    };
    for (const auto &[file, setup] : pages)
        EXPECT_TRUE(file.contains(setup)) << setup;
    for (const QByteArray &texts : {document, unzip(bytesOf(u"a.xlsx"_s))["xl/sharedStrings.xml"]}) {
        EXPECT_TRUE(texts.contains("Предприятие: ") && texts.contains("Вид деятельности: "));
        EXPECT_FALSE(texts.contains("Вариант: "));
    }
}

TEST_F(ExportCommands, TheSettingsDialogFollowsTheActiveWindowAndCancelTakesAllBack)
{
    const auto isLandscape = [](const TPrimaryForm &form) {
        return form.printouts(ExportTarget::Document).at(0).landscape;
    };
    const TPrimaryForm &costs = show(View::FactCosts);
    program.run("actWordExport");
    chooseOrientation(u"Альбомная"_s);
    enterMargins({u"1"_s, u"1"_s, u"1"_s, u"1"_s});
    EXPECT_TRUE(isLandscape(costs));

    show(View::Balance); // an official form stays upright
    EXPECT_FALSE(orientation().isEnabled());
    show(View::FactProducts);
    EXPECT_EQ(orientation().currentText(), u"Книжная"_s);
    tick(u"Произведено"_s);
    EXPECT_EQ(TVWParams::Load(View::FactProducts, 0).leftOut, 0b10u);

    settingsDialog().reject();
    EXPECT_FALSE(isLandscape(costs));
    EXPECT_EQ(TVWParams::Load(View::FactProducts, 0).leftOut, 0u);
    EXPECT_EQ(ExportSettings::Load().page.left, PrintSettings().left);

    const QList<QPushButton *> buttons = settingsDialog().findChildren<QPushButton *>();
    (*std::ranges::find(buttons, u"Отмена"_s, &QPushButton::text))->setFocus(); // as the click on Cancel left it
    program.run("actWordExport");
    tick(u"Произведено"_s);
    QTest::keyClick(&settingsDialog(), Qt::Key_Return);
    EXPECT_EQ(TVWParams::Load(View::FactProducts, 0).leftOut, 0b10u);
}

TEST_F(ExportCommands, GiveEachPageOfAWindowASheetWithTheSameThreeFields)
{
    const std::vector<Printout> sheets = show(View::FactMaterials).printouts(ExportTarget::Workbook);
    ASSERT_EQ(sheets.size(), 2u);
    for (const Printout &sheet : sheets) {
        QStringList labels;
        for (const PrintField &field : sheet.fields)
            labels += field.label;
        EXPECT_EQ(labels, (QStringList{u"Предприятие"_s, u"Вариант"_s, u"Денежная единица"_s}));
    }
}

TEST_F(ExportCommands, TellNothingBeforeTheProgressWindowHasGone)
{
    ExportSettings settings = ExportSettings::Load();
    settings.workbookKind = ExportSettings::ChosenViews;
    settings.Save();
    program.manager->CreateProjectFromParams(
        wishesFor(false, ProjectCreateStruct::Production, PeriodKind::Quarter, QDate(2012, 1, 1), QDate(2013, 1, 1)));
    show(View::Loans); // without an agreement
    QStringList messages;
    QTimer user;
    QObject::connect(&user, &QTimer::timeout, [&] {
        auto *dialog = qobject_cast<QDialog *>(QApplication::activeModalWidget());
        if (const auto *box = qobject_cast<QMessageBox *>(dialog)) {
            messages += box->text();
            for (const QProgressDialog *progress : program.window->findChildren<QProgressDialog *>())
                EXPECT_LT(progress->value(), progress->minimum()); // it won't come up again
            box->defaultButton()->click();
        } else if (qobject_cast<QFileDialog *>(dialog)) {
            dialog->reject();
        } else if (dialog && !qobject_cast<QProgressDialog *>(dialog)) {
            dialog->accept(); // all tables
        }
    });
    user.start(5);
    program.run("actExportExcel");
    EXPECT_EQ(messages.size(), 1);
}

TEST_F(ExportCommands, TheProblemsWindowFollowsEditsAndTheChosenPeriods)
{
    TPrimaryForm &window = show(View::Problems);
    const auto text = [&] { return window.findChild<QPlainTextEdit *>()->toPlainText(); };
    EXPECT_EQ(text(), u"Нет проблем"_s);
    EXPECT_EQ(window.printouts(ExportTarget::Document).at(0).paragraphs, QStringList{u"Нет проблем"_s});

    enter(3, 500);
    EXPECT_TRUE(text().startsWith(u"      ОШИБКИ:\n\n     1. "_s)) << qPrintable(text());
    EXPECT_EQ(exportTo("actExportDocument", u"c.docx"_s), QStringList());
    EXPECT_TRUE(unzip(bytesOf(u"c.docx"_s))["document.xml"].contains("Ошибки за период с 2011 г. по 2013 г."));

    QTest::keyClick(window.findChildren<QComboBox *>().at(1), Qt::Key_Up);
    EXPECT_EQ(text(), u"За выбранный период ошибки и недочеты отсутствуют"_s);
    enter(3, 0);
    EXPECT_EQ(text(), u"Нет проблем"_s);
}

TEST_F(ExportCommands, TheProblemsWindowOpensByItsButtonAndSurvivesRandomUse)
{
    enter(3, 500);
    program.run("actProblems");
    auto &window = dynamic_cast<TPrimaryForm &>(*program.manager->CurrentViewManager()->LastView());
    ASSERT_EQ(window.ViewKind(), View::Problems);
    const QList<QComboBox *> limits = window.findChildren<QComboBox *>();
    const QPlainTextEdit &text = *window.findChild<QPlainTextEdit *>();
    const QString all = text.toPlainText();

    constexpr Qt::Key keys[] = {Qt::Key_Up, Qt::Key_Down, Qt::Key_Home, Qt::Key_End};
    std::mt19937 random(1);
    for (int step = 0; step < 200; ++step) {
        QTest::keyClick(limits[random() % 2], keys[random() % std::size(keys)]);
        ASSERT_LE(limits[0]->currentIndex(), limits[1]->currentIndex());
        const bool reachesTheError = limits[1]->currentIndex() == limits[1]->count() - 1;
        ASSERT_EQ(text.toPlainText() == all, reachesTheError) << "step " << step;
    }
    EXPECT_EQ(exportTo("actExportDocument", u"c.docx"_s), QStringList());
}
