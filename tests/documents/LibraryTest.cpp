#include "SampleDocument.h"

#include "tests/widgets/Modal.h"

#include "base/files/SafeFile.h"
#include "base/libraries/EntryPoint.h"
#include "documents/WriterLibrary.h"

#include <gtest/gtest.h>

#include <QDir>
#include <QFileDialog>
#include <QMessageBox>
#include <QPushButton>
#include <QTemporaryDir>

#include <csignal>
#include <sys/resource.h>

namespace {

// The libraries as the program sees them: loaded by name, a document filled and executed.
struct Library : testing::Test {
    Ref<IRTFExport> create(
        const QString &library, const QString &file, TRTFExportFile::Mode mode = TRTFExportFile::NewFile)
    {
        const TRTFExportParams params{.SettingsFile = folder.filePath(u"Settings.ini"_s),
            .File = {file.isEmpty() ? file : folder.filePath(file), mode}};
        Ref<IRTFExport> document;
        EXPECT_EQ(entryPoint<decltype(GetRTFExport)>(library, "GetRTFExport")(&params, &document), 0);
        document->SetOpenAfter(false);
        return document;
    }
    QByteArray content(const QString &file) const { return SafeFile::read(folder.filePath(file)); }

    const QTemporaryDir folder;
};

void click(QDialog &dialog, const QString &text)
{
    for (QPushButton *button : dialog.findChildren<QPushButton *>()) {
        if (button->text() == text)
            return button->click();
    }
    ADD_FAILURE() << text.toStdString();
}

// Waits for a message, also behind the window that shows the progress.
void inNextMessage(QString &text)
{
    QTimer::singleShot(0, qApp, [&text] {
        auto *message = qobject_cast<QMessageBox *>(QApplication::activeModalWidget());
        if (!message)
            return inNextMessage(text);
        text = message->text();
        click(*message, u"OK"_s);
    });
}

} // namespace

TEST_F(Library, WritesWhatTheNameAsksFor)
{
    const struct {
        QString library, file;
        QByteArray begin;
    } cases[] = {
        {u"Wexmara"_s, u"a.docx"_s, "PK"},
        {u"Solvane"_s, u"a.RTF"_s, "{\\rtf1"},
        {u"Wexmara"_s, u"a.htm"_s, "<!DOCTYPE"},
        {u"Solvane"_s, u"b.htm"_s, "<!DOCTYPE"},
    };
    for (const auto &c : cases) {
        const Ref<IRTFExport> document = create(c.library, c.file);
        fill(document);
        EXPECT_EQ(document->Execute(), IRTFExport::Written);
        EXPECT_TRUE(content(c.file).startsWith(c.begin)) << c.file.toStdString();
    }
}

TEST_F(Library, AsksForAFile)
{
    const Ref<IRTFExport> document = create(u"Solvane"_s, {});
    fill(document);
    inNextDialog([&](QDialog &dialog) {
        dynamic_cast<QFileDialog &>(dialog).selectFile(folder.filePath(u"chosen"_s));
        dynamic_cast<QFileDialog &>(dialog).selectNameFilter(u"HTML файлы (*.htm)"_s);
        QMetaObject::invokeMethod(&dialog, "filterSelected", Q_ARG(QString, u"HTML файлы (*.htm)"_s));
        dialog.accept();
    });
    EXPECT_EQ(document->Execute(), IRTFExport::Written);
    EXPECT_TRUE(content(u"chosen.htm"_s).contains("<table"));

    inNextDialog([&](QDialog &dialog) {
        // Where one was last.
        EXPECT_EQ(dynamic_cast<QFileDialog &>(dialog).directory().path(), QDir(folder.path()).path());
        dialog.reject();
    });
    EXPECT_EQ(document->Execute(), IRTFExport::Cancelled);
}

TEST_F(Library, AsksBeforeItOverwrites)
{
    SafeFile::replace(folder.filePath(u"a.rtf"_s), "{\\rtf1{\\fonttbl{\\f0 Arial;}}old}");
    const Ref<IRTFExport> document = create(u"Solvane"_s, u"a.rtf"_s);
    document->AddSection()->AddParagraph(u"new"_s);
    inNextDialog([](QDialog &question) { click(question, u"Отмена"_s); });
    EXPECT_EQ(document->Execute(), IRTFExport::Cancelled);
    EXPECT_EQ(content(u"a.rtf"_s), "{\\rtf1{\\fonttbl{\\f0 Arial;}}old}");

    inNextDialog([](QDialog &question) {
        for (QAbstractButton *choice : question.findChildren<QAbstractButton *>()) {
            if (choice->text() == u"Дописать в конец")
                choice->click();
        }
        click(question, u"OK"_s);
    });
    EXPECT_EQ(document->Execute(), IRTFExport::Written);
    EXPECT_TRUE(content(u"a.rtf"_s).contains("old"));
    EXPECT_TRUE(content(u"a.rtf"_s).contains("new"));

    inNextDialog([](QDialog &question) { click(question, u"OK"_s); });
    EXPECT_EQ(document->Execute(), IRTFExport::Written);
    EXPECT_FALSE(content(u"a.rtf"_s).contains("old"));
}

TEST_F(Library, AppendsToAnEmptyFileAWholeDocument)
{
    SafeFile::replace(folder.filePath(u"a.rtf"_s), {});
    const Ref<IRTFExport> document = create(u"Solvane"_s, u"a.rtf"_s, TRTFExportFile::Append);
    fill(document);
    EXPECT_EQ(document->Execute(), IRTFExport::Written);
    EXPECT_TRUE(content(u"a.rtf"_s).startsWith("{\\rtf1"));
}

TEST_F(Library, LeavesTheOldFileWholeWhenItFails)
{
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    QFile elsewhere;
    const auto openElsewhere = [&](const QString &path) {
        elsewhere.setFileName(path);
        ASSERT_TRUE(elsewhere.open(QIODevice::ReadWrite));
    };
    const auto protect = [](const QString &path) { QFile::setPermissions(path, QFile::ReadOwner); };
    const auto fillDisk = [&](const QString &) {
        const rlimit full{1000, usual.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    };
    const auto cancel = [](const QString &) { inNextDialog([](QDialog &progress) { click(progress, u"Отмена"_s); }); };
    const auto nothing = [](const QString &) { };

    const struct {
        QString library, file;
        TRTFExportFile::Mode mode;
        std::function<void(const QString &)> prepare;
        QString message;
    } cases[] = {
        {u"Wexmara"_s, u"a.docx"_s, TRTFExportFile::Overwrite, protect, u"доступен только для чтения"_s},
        {u"Wexmara"_s, u"b.docx"_s, TRTFExportFile::Overwrite, openElsewhere, u"уже используется другим приложением"_s},
        {u"Wexmara"_s, u"c.docx"_s, TRTFExportFile::Overwrite, fillDisk, u"Недостаточно места"_s},
        {u"Wexmara"_s, u"d.docx"_s, TRTFExportFile::Overwrite, cancel, u"Вывод прерван пользователем"_s},
        {u"Wexmara"_s, u"e.docx"_s, TRTFExportFile::Append, nothing, u"Дозапись в конец"_s},
        {u"Wexmara"_s, u"f.doc"_s, TRTFExportFile::Overwrite, nothing, u"f.doc"_s},
        {u"Solvane"_s, u"g.rtf"_s, TRTFExportFile::Overwrite, fillDisk, u"Недостаточно места"_s},
        {u"Solvane"_s, u"h.rtf"_s, TRTFExportFile::Append, nothing, u"имеет неправильный формат"_s},
        {u"Solvane"_s, u"i.htm"_s, TRTFExportFile::Overwrite, fillDisk, u"Ошибка экспорта в HTML с кодом 65535"_s},
        {u"Solvane"_s, u"j.htm"_s, TRTFExportFile::Overwrite, protect, u"доступен только для чтения"_s},
    };
    for (const auto &c : cases) {
        const QString path = folder.filePath(c.file);
        SafeFile::replace(path, "old");
        const Ref<IRTFExport> document = create(c.library, c.file, c.mode);
        fill(document);
        c.prepare(path);
        QString message;
        inNextMessage(message);
        EXPECT_EQ(document->Execute(), IRTFExport::Failed) << c.file.toStdString();
        setrlimit(RLIMIT_FSIZE, &usual);
        elsewhere.close();
        EXPECT_TRUE(message.contains(c.message)) << message.toStdString();
        EXPECT_EQ(content(c.file), "old") << c.file.toStdString();
    }
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files).size(), qsizetype(std::size(cases))); // and nothing beside it
}

TEST_F(Library, KeepsLinkedPicturesBesideTheirDocument)
{
    const auto pictures = [&] { return QDir(folder.path()).entryList({u"*.png"_s}).join(u' '); };
    SafeFile::replace(folder.filePath(u"report_final.png"_s), "the user's own");
    SafeFile::replace(folder.filePath(u"report_003.png"_s), "the user's own");
    const QString expected[] = {u"report_001.png report_002.png report_003.png report_final.png"_s,
        u"report_003.png report_004.png report_005.png report_final.png"_s};
    for (const QString &files : expected) {
        const Ref<IRTFExport> document = create(u"Solvane"_s, u"report.rtf"_s, TRTFExportFile::Overwrite);
        const Ref<IRTFSection> section = document->AddSection();
        for (int picture = 0; picture < 2; ++picture) {
            QImage image(8, 8, QImage::Format_RGB32);
            image.fill(Qt::red);
            const Ref<IRTFPicture> linked = section->AddPicture();
            linked->SetPicture(image);
            linked->SetLinkMode(IRTFPicture::Linked);
        }
        EXPECT_EQ(document->Execute(), IRTFExport::Written);
        EXPECT_EQ(pictures(), files);
    }
}

TEST_F(Library, TellsWhyNoPageWasWritten)
{
    const auto write = entryPoint<decltype(DoHTMLExport)>(u"Zomara"_s, "DoHTMLExport");
    const Ref<IRTFExport> document = create(u"Wexmara"_s, {});
    EXPECT_EQ(quint32(write(folder.filePath(u"a.htm"_s), document.data())), 0x8000FFFF); // it has no section
    fill(document);
    EXPECT_EQ(quint32(write(folder.filePath(u"no folder/a.htm"_s), document.data())), 0x80004005);
}
