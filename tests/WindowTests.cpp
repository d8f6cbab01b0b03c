#include <gtest/gtest.h>

#include <QApplication>
#include <QTemporaryDir>

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>

extern "C" Q_DECL_EXPORT const char *__lsan_default_suppressions() { return "leak:libfontconfig\n"; }
#endif

// Runs the tests that open windows.
int main(int argc, char **argv)
{
    const QTemporaryDir settings; // never those of the person who runs the tests
    qputenv("XDG_CONFIG_HOME", QFile::encodeName(settings.path()));
    QApplication application(argc, argv);
    testing::InitGoogleTest(&argc, argv);
    const int result = RUN_ALL_TESTS();
#ifdef __SANITIZE_ADDRESS__
    // At the end of the program Qt's painting threads are ending too, and look like leaks now and then.
    __lsan_do_leak_check();
#endif
    return result;
}
