#include "AnyWindow.h"

#include "model/cashflow/InputFlowItems.h"
#include "model/statements/FinLocalItems.h"

using namespace Qt::StringLiterals;

// Statements show one period. What their commands take away in others must not go unseen.

namespace {

const QString Replaces = u"Заменить ранее введенные данные других периодов?"_s,
              CopiesOverRow = u"Заменить последующие данные по текущей строке?"_s,
              EmptiesRow = u"Ячейка пуста. Удалить последующие данные по текущей строке?"_s,
              ClearsRow = u"Удалить данные по текущей строке?"_s,
              ClearsLater = u"Удалить данные по текущей строке, включая последующие периоды?"_s;

const QString RowCopy = u"Копирование данных по строке"_s, RowClearing = u"Удаление данных по строке"_s,
              PeriodCopy = u"Копирование по периоду"_s, CopyTo = u"Копирование в указанный период"_s,
              YearStartCopy = u"Копирование данных на начало года"_s;

class UnseenPeriods : public AnyWindow {
protected:
    // What the open cells hold in the periods that the window doesn't show now. Totals may follow their parts.
    struct Entry {
        Fixed value;
        bool mayFollow;
    };
    using Entries = std::map<std::tuple<int, const TVyrItem *, int>, Entry>;
    static Entries unseenIn(const TPrimaryGridForm &form, bool shownToo)
    {
        Entries entries;
        const TableModel &table = form.table();
        for (int row = table.fixedRows(); row < table.rowCount(); ++row) {
            const TReflector &line = *table.lineAt(row);
            const auto *flow = dynamic_cast<const TCustomFactFlowItem *>(static_cast<TVyrItem *>(line.row));
            const bool isOpening = flow && flow->sort() == TCustomFactFlowItem::Sort::Opening;
            for (int column = table.fixedCols(); column < table.colCount(); ++column) {
                for (int period : form.periodChoice()) {
                    const CellValue cell = table.at(line, column, period);
                    if (!cell.isOpen() || (period == form.period() && !shownToo))
                        continue;
                    const bool isTotal = table.spec().entry.pasted(*cell.row, cell.cell) == EntrySpec::Pasted::Last;
                    entries[{period, cell.row, cell.cell.code}] = {
                        cell.held.row->GetData(cell.held.cell.period, cell.held.cell.code), isOpening || isTotal};
                }
            }
        }
        return entries;
    }

    void chooseAnything(TPrimaryGridForm &form, const QString &text, std::mt19937 &random)
    {
        if (text != CopyTo)
            return choose(form, text);
        choose(form, text, [&random](QDialog &dialog) {
            for (QComboBox *choice : dialog.findChildren<QComboBox *>()) {
                choice->setCurrentIndex(int(random() % std::uint32_t(choice->count())));
                Q_EMIT choice->activated(choice->currentIndex());
            }
            okOf(dialog).isEnabled() ? dialog.accept() : dialog.reject();
        });
    }
};

} // namespace

TEST_F(UnseenPeriods, AreNotReplacedWithoutAQuestion)
{
    const int seeds = qEnvironmentVariableIsSet("TARVIK_SEEDS") ? qEnvironmentVariableIntValue("TARVIK_SEEDS") : 3;
    int asked = 0, silent = 0;
    for (int seed = 1; seed <= seeds; ++seed) {
        std::mt19937 random{std::uint32_t(seed)};
        TProject &facts = create(seed % 2 ? PeriodKind::Quarter : PeriodKind::Month, 2012, 2013);
        facts.SetBalanceViewType(BalanceView::Full);
        for (int view : {View::Balance, View::Report, View::ReportAddition, View::Shares, View::CashFlow,
                 View::BalanceAdditions, View::ReportAdditions}) {
            TPrimaryGridForm &form = window(view);
            shell.improvise = [](Answers offered) { return offered & Answer::Yes ? Answer::Yes : Answer::Ok; };
            for (int step = 0; step < 10; ++step) {
                const PeriodRange choice = form.periodChoice();
                form.setPeriod(choice.from + int(random() % std::uint32_t(choice.to - choice.from + 1)));
                enterAtRandom(form, random, 2);
                const QString any = std::array{RowCopy, RowClearing, PeriodCopy, CopyTo, YearStartCopy}[random() % 5];
                if (!commandOf(form, any))
                    continue;
                SCOPED_TRACE(testing::Message() << "seed " << seed << ", window " << view << ", step " << step
                                                << ", period " << form.period() << ", " << qPrintable(any));
                const Entries before = unseenIn(form, any == CopyTo);
                shell.texts.clear();
                chooseAnything(form, any, random);
                const Entries after = unseenIn(form, any == CopyTo);
                bool replaces = false, mayReplace = false;
                QString what;
                for (const auto &[key, entry] : before) {
                    if (entry.value == Fixed() || after.at(key).value == entry.value)
                        continue;
                    mayReplace = true;
                    if (!entry.mayFollow) {
                        replaces = true;
                        what = std::get<1>(key)->GetName();
                    }
                }
                shell.texts.removeAll(ClearsRow);
                const bool asks = !shell.texts.isEmpty();
                EXPECT_TRUE(!replaces || asks) << qPrintable(what) << " lost a number unseen";
                EXPECT_TRUE(!asks || mayReplace) << "a needless question: " << qPrintable(shell.texts.join(u'|'));
                ++(asks ? asked : silent);
            }
        }
    }
    EXPECT_GT(asked, 5 * seeds);
    EXPECT_GT(silent, 5 * seeds);
}

TEST_F(UnseenPeriods, AreNamedByTheQuestion)
{
    create(PeriodKind::Quarter, 2012, 2012);
    TPrimaryGridForm &form = window(View::Report);
    const QString income = u"Прочие доходы"_s;
    const struct {
        std::array<int, 4> amounts;
        int period;
        QString command, question;
    } cases[] = {
        {{1, 2, 3, 4}, 1, RowClearing, ClearsLater},
        {{1, 0, 3, 0}, 1, RowClearing, ClearsLater},
        {{1, 1, 1, 1}, 1, RowClearing, ClearsLater},
        {{1, 2, 3, 4}, 4, RowClearing, ClearsRow},
        {{1, 2, 0, 0}, 2, RowClearing, ClearsRow},
        {{1, 2, 3, 4}, 1, RowCopy, CopiesOverRow},
        {{0, 0, 3, 0}, 1, RowCopy, EmptiesRow},
        {{1, 1, 0, 1}, 1, RowCopy, {}},
        {{1, 2, 3, 4}, 4, RowCopy, {}},
        {{1, 2, 3, 4}, 1, PeriodCopy, Replaces},
        {{0, 2, 3, 4}, 1, PeriodCopy, Replaces},
        {{1, 1, 3, 4}, 1, PeriodCopy, {}},
        {{1, 0, 3, 4}, 1, PeriodCopy, {}},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(testing::Message() << &c - cases);
        const auto amounts = [&] {
            std::array<int, 4> shown{};
            for (int period = 1; period <= 4; ++period) {
                form.setPeriod(period);
                shown[std::size_t(period - 1)] = int(valueAt(form, income));
            }
            form.setPeriod(c.period);
            return shown;
        };
        for (int period = 1; period <= 4; ++period) {
            form.setPeriod(period);
            enter(form, income, 0, c.amounts[std::size_t(period - 1)]);
        }
        form.setPeriod(c.period);
        select(form, income);
        shell.improvise = {};
        shell.answers = {Answer::No};
        shell.texts.clear();
        choose(form, c.command);
        EXPECT_EQ(shell.texts.join(u'|'), c.question);
        if (c.question.isEmpty())
            continue;
        EXPECT_EQ(amounts(), c.amounts);
        EXPECT_EQ(shell.last.isFinal, c.question != ClearsRow) << "Enter refuses";
        shell.answers = {Answer::Yes};
        choose(form, c.command);
        EXPECT_NE(amounts(), c.amounts);
    }
}

TEST_F(UnseenPeriods, AreNotNamedWhereTheColumnInSightIsFilled)
{
    create(PeriodKind::Year, 2012, 2012);
    TPrimaryGridForm &form = window(View::Report);
    const QString income = u"Прочие доходы"_s;
    enter(form, income, 0, 5);
    enter(form, income, 1, 7);
    select(form, income);
    shell.answers = {Answer::No};
    choose(form, CopyTo, [](QDialog &dialog) {
        QComboBox &column = *dialog.findChildren<QComboBox *>().last();
        column.setCurrentIndex(1);
        Q_EMIT column.activated(1);
        confirm(dialog);
    });
    EXPECT_EQ(shell.last.text, u"Заменить ранее введенные данные?");
}

// An amount per share is copied as it stands, also over the denomination of 1998.
TEST_F(UnseenPeriods, OfSharesAreComparedAsTheyAreCopied)
{
    create(PeriodKind::Quarter, 1997, 1998);
    TPrimaryGridForm &form = window(View::Shares);
    const QString nominal = u"Номинальная стоимость акции"_s;
    for (const auto &[earlier, later, question] : {std::tuple(1000, 1, CopiesOverRow), {500, 500, QString()}}) {
        form.go(GridStep::LastPeriod);
        enter(form, nominal, 0, later);
        form.go(GridStep::FirstPeriod);
        enter(form, nominal, 0, earlier);
        select(form, nominal);
        shell.answers = {Answer::No};
        shell.texts.clear();
        choose(form, RowCopy);
        EXPECT_EQ(shell.texts.join(u'|'), question);
    }
}
