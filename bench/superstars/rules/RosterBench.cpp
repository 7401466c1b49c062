/*
 * Times two kinds of work on random rosters: sorting 500 wrestlers by talent, set against sorting
 * as many plain numbers, and asking 1,000 wrestlers for their talent and stats, both after a
 * change and without one. One random generator runs through all of it, so the order of the
 * measurements decides what each of them gets. The tables must be loaded before a roster is made,
 * since the wrestlers' forms come from them.
 */
#include <random>

#include "Figure.h"
#include "core/tables/ContentFolder.h"
#include "core/tables/Tables.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/rules/WrestlerSorting.h"

namespace {

/// Wrestlers of all forms, at all levels and gear tiers.
std::vector<WrestlerPtr> MakeRoster(int count, std::mt19937& dice) {
    const auto& forms = WrestlerDataManager::Instance().GetDatabase();
    std::vector<WrestlerPtr> roster;
    for (int index = 0; index < count; ++index) {
        WrestlerItem& wrestler = *roster.emplace_back(std::make_shared<WrestlerItem>(*forms[dice() % forms.size()]));
        // The form sets the highest level, so the level is drawn after the wrestler is made: a
        // maximum of 30 gives 1 to 30.
        wrestler.SetLevel(1 + static_cast<int>(dice() % wrestler.MaxLevel()));
        wrestler.GearLevel = 1 + static_cast<int>(dice() % 5);
        // A number from 0 to 63 sets or clears each of the six lowest bits at random.
        wrestler.GearSlotState = dice() % 64;
    }
    return roster;
}

/// Each call sorts a copy of another shuffle, because a processor learns one order by heart.
template <class Element, class Sort>
double MeasureSorting(std::vector<Element> list, std::mt19937& dice, Sort sort) {
    std::vector<std::vector<Element>> shuffles;
    // The shuffles are made beforehand, so that the clock sees none of the shuffling.
    for (int index = 0; index < 64; ++index) {
        std::ranges::shuffle(list, dice);
        shuffles.push_back(list);
    }
    size_t next = 0;
    return MeasureSeconds([&] {
        // The copy is timed with the sort, for numbers and wrestlers alike. After the 64th shuffle
        // the first comes round again.
        list = shuffles[next++ % shuffles.size()];
        sort(list);
        // Without a use of the result, the compiler could drop the sort.
        benchmark::DoNotOptimize(list.data());
    });
}

void MeasureSortingByTalent(std::mt19937& dice) {
    const std::vector<WrestlerPtr> roster = MakeRoster(500, dice);
    std::vector<int> talents;
    // The baseline sorts the very talents by which the wrestlers are compared, so both sorts face
    // the same ties.
    for (const WrestlerPtr& wrestler : roster) talents.push_back(wrestler->Talent());
    const WrestlerComparer byTalent(std::vector<SortEntry>{{SortTypeEnum::Talent}});

    const double numbers = MeasureSorting(talents, dice, [](std::vector<int>& list) { std::ranges::sort(list); });
    const double wrestlers = MeasureSorting(roster, dice, [&](std::vector<WrestlerPtr>& list) { byTalent.Sort(list); });
    Figure{"500 wrestlers sorted by talent", wrestlers * 1e6, "us", "as many numbers", numbers * 1e6, "at most 5 times",
           wrestlers <= 5 * numbers}
        .Print();
}

void MeasureStats(std::mt19937& dice) {
    const std::vector<WrestlerPtr> roster = MakeRoster(1000, dice);
    const auto askAll = [&](int moreXp) {
        for (const WrestlerPtr& wrestler : roster) {
            wrestler->Xp += moreXp;
            benchmark::DoNotOptimize(wrestler->Talent());
            for (int stat = 0; stat < wrestlerStatCount; ++stat)
                benchmark::DoNotOptimize(wrestler->GetStat(WrestlerStat(stat)));
        }
    };
    // One point of experience, given and taken in turn, makes every wrestler work everything out again.
    int moreXp = -1;
    // The first call turns -1 into 1, so experience goes up first and the next call takes the
    // point back. It never falls below where it started.
    const double fresh = MeasureSeconds([&] { askAll(moreXp = -moreXp); });
    // Adding 0 leaves the experience as it is, so the wrestlers can answer from what they know.
    const double known = MeasureSeconds([&] { askAll(0); });
    Figure{"talent and stats of 1,000 wrestlers from scratch",
           fresh * 1e3,
           "ms",
           "once known",
           known * 1e3,
           "within a frame of 16 ms",
           fresh <= 0.016}
        .Print();
}

FIGURES(WrestlerFigures) {
    Tables::LoadAll(ContentFolder::Demo());
    // The fixed seed makes the generator give the same numbers in each run.
    std::mt19937 dice(1);
    MeasureSortingByTalent(dice);
    MeasureStats(dice);
    Tables::UnloadAll();
}

}  // namespace
