#include "RunningProgram.h"

#include "tests/documents/Unzip.h"
#include "tests/widgets/Modal.h"

#include "base/files/SafeFile.h"
#include "base/text/Cp1251.h"
#include "model/names/Views.h"
#include "ui/export/ExportSettings.h"

#include <gtest/gtest.h>

#include <QFileDialog>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {

void chooseFile(QDialog &files, const QString &path)
{
    files.findChild<QLineEdit *>(u"fileNameEdit"_s)->setText(path);
    files.accept();
}

struct ImportCommand : testing::Test {
    ImportCommand()
    {
        SafeFile::replace(folder.filePath(u"Variants/LPerson.dbs"_s),
            Cp1251::encode(u"ID_PERSON\tSHORTTITLE\r\n1\tДругое\r\n2\tПример\r\n").value());
        SafeFile::replace(folder.filePath(u"data.fed"_s),
            Cp1251::encode(u"[Версия]\n2.2\n[Предприятие]\nПример\n7700000000;00000000;20.30\nтыс. руб.\n3\n[Период]\n"
                           "01.01.2012\n31.03.2012\n[Баланс]\n1110;777\n1150;много\n")
                .value());
    }

    void importFile(const std::function<void(QDialog &)> &inProtocol)
    {
        inNextDialog([=, this](QDialog &files) {
            chooseFile(files, folder.filePath(u"data.fed"_s));
            inNextDialog([=](QDialog &names) {
                click(u"OK"_s);
                EXPECT_TRUE(names.isVisible());
                inNextDialog([](QDialog &) { click(u"OK"_s); }); // the register has found it by its name
                press(Qt::Key_Space);
                type(u"Факт "_s);
                click(u"OK"_s);
                inNextDialog(inProtocol);
            });
        });
        program.run("actImport");
    }

    const QTemporaryDir folder;
    RunningProgram program{folder.path()};
};

} // namespace

TEST_F(ImportCommand, OpensAVariantThatCanBeExported)
{
    importFile([this](QDialog &) {
        inNextDialog([this](QDialog &files) { chooseFile(files, folder.filePath(u"faults"_s)); });
        click(u"&Сохранить"_s);
        click(u"&Продолжить"_s);
    });
    EXPECT_EQ(Cp1251::decode(SafeFile::read(folder.filePath(u"faults.txt"_s))),
        u"    ПРОТОКОЛ ИМПОРТА ДАННЫХ БУХГАЛТЕРСКО-ЭКОНОМИЧЕСКОЙ ОТЧЕТНОСТИ\r\n\r\n"
        "  В процессе импорта данных обнаружены следующие ошибки:\r\n"
        "1. Недопустимое число <много> (строка 13).\r\n"_s);
    ASSERT_EQ(program.manager->Count(), 1);
    const TProject &project = *program.manager->GetCurrentProject();
    EXPECT_EQ(std::pair(project.entNum, project.prjName), std::pair(std::optional(2), u"Факт"_s));
    EXPECT_EQ(program.manager->CurrentViewManager()->LastView()->ViewKind(), View::Balance);

    ExportSettings settings = ExportSettings::Load();
    settings.openAfter = false;
    settings.workbookKind = ExportSettings::ActiveView;
    settings.Save();
    QTimer user;
    QObject::connect(&user, &QTimer::timeout, [this] {
        if (auto *dialog = qobject_cast<QDialog *>(QApplication::activeModalWidget()))
            qobject_cast<QFileDialog *>(dialog) ? chooseFile(*dialog, folder.filePath(u"a.xlsx"_s)) : dialog->accept();
    });
    user.start(5);
    program.run("actExportExcel");
    EXPECT_TRUE(unzip(SafeFile::read(folder.filePath(u"a.xlsx"_s)))["xl/worksheets/sheet1.xml"].contains("<v>777"));
}

TEST_F(ImportCommand, LeavesNoVariantWhenTheProtocolIsClosed)
{
    importFile([](QDialog &protocol) {
        EXPECT_TRUE(protocol.findChild<QPlainTextEdit *>()->toPlainText().endsWith(u"<много> (строка 13)."));
        protocol.close();
    });
    EXPECT_EQ(program.manager->Count(), 0);
}
