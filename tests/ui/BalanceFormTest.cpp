#include "Windows.h"

#include "ui/statements/BalanceForm.h"

using namespace Qt::StringLiterals;

namespace {

struct Balance : Windows {
    TBalanceForm &open(PeriodKind kind, int from, int to, bool isFact = true)
    {
        create(kind, from, to, ProjectCreateStruct::Production, isFact);
        return show<TBalanceForm>(2);
    }
};

} // namespace

TEST_F(Balance, Opens)
{
    TBalanceForm &form = open(PeriodKind::Quarter, 2011, 2012);
    EXPECT_EQ(names(form).front(), u"I. ВНЕОБОРОТНЫЕ АКТИВЫ"_s);
}

TEST_F(Balance, SimplifiedTaxOpens)
{
    create(PeriodKind::Quarter, 2011, 2012, ProjectCreateStruct::SimplifiedTaxation);
    TPrimaryGridForm &form = show<TPrimaryGridForm>(606);
    EXPECT_EQ(names(form).front(), u"Доходы, всего"_s);
}
