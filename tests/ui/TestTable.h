#pragma once

#include "model/families/TreeFamily.h"
#include "model/objects/ClassRegistry.h"
#include "model/rows/DescItem.h"
#include "model/variant/Project.h"
#include "ui/views/TableModel.h"

// A small family: two groups with rows below, a total of all. Every row has an amount and a price for each period.
class TestFamily final : public TTreeFamily {
public:
    static constexpr int Number = 900;
    static constexpr ItemId wood{1, 10}, oak{1, 11}, ash{1, 12}, metal{1, 20}, steel{1, 21}, total{1, 90};

    TestFamily() : TTreeFamily(Number, 1) { }
    const char *className() const override { return "TTestFamily"; }

    void Parse() override
    {
        static constexpr ValueColumn columns[] = {
            {.code = 0, .column = 0, .firstPeriod = 0}, {.code = 2, .column = 1, .kind = Kind::Quantity}};
        static constexpr RowClass classes[] = {{"TTestRow", makeRow<TDescItem>, columns}};
        static const StdRow rows[] = {
            {.className = "TTestRow", .id = wood, .order = 1, .name = u"1. Дерево"},
            {.className = "TTestRow", .id = oak, .parent = wood, .order = 2, .name = u"Дуб"},
            {.className = "TTestRow", .id = ash, .parent = wood, .order = 3, .name = u"Ясень"},
            {.className = "TTestRow", .id = metal, .order = 4, .name = u"2. Металл"},
            {.className = "TTestRow", .id = steel, .parent = metal, .order = 5, .name = u"Сталь"},
            {.className = "TTestRow", .id = total, .order = 6, .name = u"Всего"},
        };
        registerRows(classes);
        ensureRows(rows);
        TTreeFamily::Parse();
    }
    void Evaluate(int from, int to) override
    {
        for (int period = from; period <= to; ++period) {
            Fixed sum;
            for (TVyrItem *group : {FindItem(wood), FindItem(metal)}) {
                Fixed part;
                for (const TVyrItem *row : group->branches())
                    part += row->value(period, 0);
                group->store(period, 0, part);
                sum += part;
            }
            FindItem(total)->store(period, 0, sum);
        }
    }
};

// A variant of 2011 in quarters that holds the family.
struct TestVariant {
    explicit TestVariant(PeriodKind kind = PeriodKind::Quarter, bool isFact = true)
    {
        project->isFact = isFact;
        project->timeType = kind;
        project->fromTime = QDate(2011, 1, 1).addMonths(monthsPerPeriod(kind));
        project->toTime = QDate(2012, 1, 1);
        project->InitPeriods();
        project->add(makeOwned<TestFamily>());
        project->ParseFamilies();
        project->calculator().run();
        project->SetDataChanged(false);
    }
    TVyrItem &row(ItemId id) { return requireRow(*project, {TestFamily::Number, id.group, id.ident}); }

    Owned<TProject> project = makeOwned<TProject>();
};
