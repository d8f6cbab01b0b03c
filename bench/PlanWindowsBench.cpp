#include "BenchVariants.h"
#include "LargePlan.h"

#include "model/economy/revenue/ProductCode.h"
#include "model/names/Views.h"
#include "model/session/ProjectManager.h"
#include "ui/ViewClasses.h"
#include "ui/views/PrimaryGridForm.h"
#include "widgets/QtShell.h"

#include <benchmark/benchmark.h>

#include <QApplication>
#include <QTemporaryDir>

// A price of the first month changes in a large plan, and four open windows show what follows from it.

namespace {

void EditPriceWithWindows(benchmark::State &state)
{
    const QTemporaryDir folder;
    qputenv("XDG_CONFIG_HOME", QFile::encodeName(folder.path()));
    QtShell shell;
    TProjectManager manager(shell, folder.path(), QStringLiteral(TEMPLATES));
    manager.LoadGlobalInfo();
    TProject &plan = *manager.CreateProjectFromParams(monthlyPlan(60));
    TVyrItem &product = LargePlan(plan, LargePlan::Enterprise, 500).lastProduct();
    for (int kind : {View::Forecast, View::Taxes, View::Costs, View::Sales})
        dynamic_cast<TPrimaryGridForm &>(*manager.CurrentViewManager()->ShowView(kind)).resize(800, 500);
    QApplication::processEvents();

    int price = 0;
    for (auto _ : state) {
        plan.command([&] { product.SetData(1, ProductCode::OnlyCustomerPrice, Fixed::whole(100 + ++price % 100)); });
        QApplication::processEvents();
    }
}

} // namespace

BENCHMARK(EditPriceWithWindows)->Unit(benchmark::kMillisecond);

int main(int argc, char **argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    registerModelClasses();
    registerViews();
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
