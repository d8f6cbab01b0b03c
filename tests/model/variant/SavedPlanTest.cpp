#include "tests/model/TestPlan.h"

#include "base/files/SafeFile.h"
#include "model/names/AssetRows.h"
#include "model/names/LoanRows.h"
#include "model/plan/assets/AssetCodes.h"

#include <QDir>

// A small plan with rows of a hundred classes, packed, as the program saves it today. If it can't be read any more,
// files hold another value than before: raise TProject::CurrentFormatVersion and read that value only from files that
// are not isFromBefore it ("To add" in ARCHITECTURE.md). The test then says how to replace the plan by one in the new
// format.
TEST(SavedPlan, OpensAndIsInTodaysFormat)
{
    const QString packed = QStringLiteral(TESTS "/model/variant/data/plan.z");
    const QTemporaryDir folder;
    const QString file = folder.filePath(QStringLiteral("000001.var"));
    SafeFile::replace(file, qUncompress(SafeFile::read(packed)));
    qputenv("TARVIK_DATA", TEMPLATES "/.."); // the units of measure
    const TestPlan plan(openVariant(file, &statementHost()));

    EXPECT_EQ(plan.problems(), std::vector<std::string>());
    EXPECT_EQ(plan.amounts(TotalRow::Revenue), (Numbers{7090000, 7589000}));
    EXPECT_EQ(plan.amounts(CostRow::Materials, Material::BoughtSum), (Numbers{541000, 566100}));
    EXPECT_EQ(plan.amounts(InvestmentRow::Total, InvestCode::Acquisition), (Numbers{750000, 0}));
    EXPECT_EQ(plan.amounts(LoanServiceRow::Repaid), (Numbers{300000, 1000000}));

    const auto asStored = makeOwned<TProject>(&statementHost());
    asStored->LoadFromFile(file);
    if (asStored->formatVersion == TProject::CurrentFormatVersion || HasFailure())
        return;
    const QString renewed = QDir::temp().filePath(QStringLiteral("plan.z"));
    plan->SaveToFile(file);
    SafeFile::replace(renewed, qCompress(SafeFile::read(file)));
    ADD_FAILURE() << "The plan is in an older format. Here it is in the new one:\nmv " << renewed.toStdString() << ' '
                  << packed.toStdString();
}
