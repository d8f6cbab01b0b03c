#include "PlanByKeys.h"

namespace {

class NewPlan : public PlanByKeys {
protected:
    NewPlan() { startPlan(PeriodKind::Quarter, QDate(2013, 1, 1), 2); }

    static bool tellsHowToAdd(const Form &form)
    {
        return std::ranges::any_of(
            form.findChildren<QLabel *>(), [](const QLabel *label) { return label->text().contains(u"Ctrl+Ins"); });
    }
};

} // namespace

TEST_F(NewPlan, AnEmptyTableTellsHowItGetsARow)
{
    Form &products = window(View::Production);
    EXPECT_TRUE(tellsHowToAdd(products));
    add(products, {}, u"Стол"_s);
    EXPECT_FALSE(tellsHowToAdd(products));
}

TEST_F(NewPlan, TheCursorKeepsItsRowOnAnotherPage)
{
    add(window(View::Materials), u"Топливо"_s, u"Уголь"_s);
    EXPECT_EQ(page(View::Materials, 1).currentRow()->GetName(), u"Уголь"_s);
    goDownTo(front(), u"Энергия/Списано"_s);
    EXPECT_EQ(page(View::Materials, 0).currentRow()->GetName(), u"Энергия"_s);
}
