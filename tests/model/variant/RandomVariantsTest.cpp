#include "tests/model/OpenVariants.h"
#include "tests/model/forecast/Seeds.h"

#include <map>
#include <random>

// Variants are made, edited, saved, closed and opened again in any order: each keeps its own value, open and in its
// file.
class RandomVariants : public OpenVariants {
protected:
    void step()
    {
        static constexpr void (RandomVariants::*steps[])() = {&RandomVariants::make, &RandomVariants::edit,
            &RandomVariants::edit, &RandomVariants::save, &RandomVariants::saveAsNew, &RandomVariants::close,
            &RandomVariants::open, &RandomVariants::open, &RandomVariants::change, &RandomVariants::remove,
            &RandomVariants::copyThroughAFile};
        shell.answers.clear();
        (this->*steps[below(int(std::size(steps)))])();
    }

    void expectAll()
    {
        ASSERT_EQ(std::size_t(manager->Count()), m_open.size());
        std::set<int> numbers;
        for (const auto &[project, value] : m_open) {
            ASSERT_EQ(rate(*project).GetData(1, 0), Fixed::whole(value));
            ASSERT_TRUE(!project->varNum || numbers.insert(*project->varNum).second) << *project->varNum;
        }
        ASSERT_EQ(manager->Variants().list().size(), m_saved.size());
    }

    void begin(std::uint32_t seed)
    {
        m_random.seed(seed);
        start();
        m_open.clear();
        while (!m_saved.empty())
            remove();
    }

private:
    int below(int end) { return int(m_random() % std::uint32_t(end)); }
    TProject *any() { return m_open.empty() ? nullptr : manager->GetProjects(below(manager->Count())); }
    int anySaved() { return std::next(m_saved.begin(), below(int(m_saved.size())))->first; }
    void noteSaved(TProject &project) { m_saved[*project.varNum] = m_open[&project]; }

    void make()
    {
        if (m_open.size() < 6)
            m_open[&create("А")] = 0;
    }
    void edit()
    {
        if (TProject *project = any()) {
            const int value = m_open[project] = below(100000);
            project->command([&] { rate(*project).SetData(1, 0, Fixed::whole(value)); });
        }
    }
    void save()
    {
        TProject *const project = any();
        if (!project)
            return;
        const bool asks = project->secondary && project->varNum, agrees = below(3) > 0;
        if (asks) // whether it replaces the variant that it was
            shell.answers = {!agrees ? Answer::Cancel : below(2) ? Answer::Yes : Answer::No};
        ASSERT_EQ(manager->SaveProject(*project), agrees || !asks);
        if (agrees || !asks)
            noteSaved(*project);
    }
    void saveAsNew()
    {
        if (TProject *project = any()) {
            ASSERT_TRUE(manager->SaveAsNewVariant(*project, QStringLiteral("Б")));
            noteSaved(*project);
        }
    }
    void close()
    {
        TProject *const project = any();
        if (!project)
            return;
        const bool asks = project->GetDataChanged(), agrees = below(3) > 0;
        if (asks)
            shell.answers = {agrees ? Answer::No : Answer::Cancel};
        ASSERT_EQ(manager->CloseProject(*project), agrees || !asks);
        if (agrees || !asks)
            m_open.erase(project);
    }
    void open()
    {
        if (m_saved.empty())
            return;
        const int number = anySaved();
        const bool wasOpen = manager->FindProject(number);
        TProject *const project = manager->OpenVariant(number);
        ASSERT_TRUE(project);
        if (!wasOpen)
            m_open[project] = m_saved[number];
    }
    void change() // its characteristics
    {
        TProject *const project = any();
        if (!project)
            return;
        ProjectCreateStruct wishes;
        project->AskParam(wishes);
        wishes.ToTime = wishes.ToTime.addMonths(3 * below(3));
        const int value = m_open[project];
        m_open.erase(project);
        m_open[manager->ChangeVariantParams(*project, wishes)] = value;
    }
    void remove()
    {
        if (m_saved.empty())
            return;
        const int number = anySaved();
        m_open.erase(manager->FindProject(number));
        m_saved.erase(number);
        ASSERT_TRUE(manager->DeleteVariant(number));
    }
    void copyThroughAFile()
    {
        TProject *const project = any();
        if (!project || m_open.size() >= 6)
            return;
        ASSERT_TRUE(manager->SaveProjectToFile(*project, path("А.pln")));
        const int value = m_open[project];
        m_open[manager->LoadProjectFromFile(path("А.pln"), [](TProject &, ProjectCreateStruct &record) {
            record.EntNum = 3;
            return true;
        })] = value;
    }

    std::mt19937 m_random;
    std::map<TProject *, int> m_open;
    std::map<int, int> m_saved; // by number
};

TEST_F(RandomVariants, KeepWhatTheyHold)
{
    for (std::uint32_t seed : seeds(11)) {
        begin(seed);
        for (int i = 0; i < 100; ++i) {
            step();
            expectAll();
            ASSERT_FALSE(HasFailure()) << "seed " << seed << ", step " << i;
        }
    }
}
