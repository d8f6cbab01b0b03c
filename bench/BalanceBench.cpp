#include "model/ModelClasses.h"
#include "model/session/ProjectManager.h"
#include "ui/ViewClasses.h"
#include "ui/views/PrimaryGridForm.h"
#include "widgets/QtShell.h"

#include <benchmark/benchmark.h>

#include <QApplication>
#include <QKeyEvent>
#include <QTemporaryDir>

// What a user does most, in a balance sheet of ten years of months: from the key to the repainted window. A frame on
// the screen lasts 16 ms.

namespace {

class Balance {
public:
    Balance()
    {
        registerModelClasses();
        registerViews();
        qputenv("XDG_CONFIG_HOME", QFile::encodeName(folder.path()));
        manager.LoadGlobalInfo();
        manager.CreateProjectFromParams({.EntType = ProjectCreateStruct::Production,
            .IsFact = true,
            .TimeType = PeriodKind::Month,
            .FromTime = QDate(2012, 2, 1),
            .ToTime = QDate(2022, 1, 1)});
        form = static_cast<TPrimaryGridForm *>(manager.CurrentViewManager()->ShowView(2));
        form->resize(1600, 1000);
        QApplication::processEvents();
    }
    static void press(int key, const QString &text = {})
    {
        QKeyEvent event(QEvent::KeyPress, key, {}, text);
        QApplication::sendEvent(QApplication::focusWidget(), &event);
    }

    QTemporaryDir folder;
    QtShell shell;
    TProjectManager manager{shell, folder.path(), QStringLiteral(TEMPLATES)};
    TPrimaryGridForm *form;
};

void TypeAndEnter(benchmark::State &state)
{
    Balance balance;
    const GridCell cell = balance.form->current();
    int digit = 0;
    for (auto _ : state) {
        balance.form->grid().setCurrent(cell);
        digit = digit % 9 + 1;
        Balance::press(Qt::Key_0 + digit, QString::number(digit));
        Balance::press(Qt::Key_Return);
        balance.form->repaint();
        QApplication::processEvents();
    }
}

void NextPeriod(benchmark::State &state)
{
    Balance balance;
    for (auto _ : state) {
        balance.form->setPeriod(balance.form->period() % 120 + 1);
        balance.form->repaint();
        QApplication::processEvents();
    }
}

} // namespace

BENCHMARK(TypeAndEnter)->Unit(benchmark::kMillisecond);
BENCHMARK(NextPeriod)->Unit(benchmark::kMillisecond);

int main(int argc, char **argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
