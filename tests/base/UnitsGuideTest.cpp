#include "base/UnitsGuide.h"
#include "base/Error.h"
#include "base/files/SafeFile.h"

#include <gtest/gtest.h>

#include <QTemporaryDir>

TEST(UnitsGuide, ConvertsWithinAGroup)
{
    const QTemporaryDir folder;
    SafeFile::replace(folder.filePath(QStringLiteral("UNITSGROUP.dat")), "ID\tTITLE\r\n1\tMass\r\n2\tLength\r\n");
    const QString units = folder.filePath(QStringLiteral("UNITS.dat"));
    const QByteArray head = "CODE\tTITLE\tSHORT\tGROUPID\tBASIC\tKOEF\r\n";
    SafeFile::replace(
        units, head + "166\tKilogram\tkg\t1\t166\t1\r\n168\tTon\tt\t1\t166\t1000\r\n6\tMetre\tm\t2\t6\t1\r\n");
    const TUnitsGuideDrv guide(folder.path());
    const struct {
        int from, to;
        double factor;
    } cases[] = {{168, 166, 1000}, {166, 168, 0.001}, {166, 6, 0}, {166, 999, 0}, {-1, 166, 0}};
    for (const auto &c : cases)
        EXPECT_EQ(guide.GetConversionFactor(c.from, c.to), c.factor);
    EXPECT_EQ(guide.describe(168), u"Ton (t)");
    EXPECT_EQ(guide.describe(-1), u"не определена");
    EXPECT_EQ(guide.groups()[std::size_t(guide.FindUnitByCode(6)->group)], u"Length");

    SafeFile::replace(units, head + "166\tKilogram\tkg\t1\t166\t0\r\n");
    EXPECT_THROW(TUnitsGuideDrv{folder.path()}, Error);
}
