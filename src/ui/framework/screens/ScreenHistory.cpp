#include "ui/framework/screens/ScreenHistory.h"

#include <algorithm>

namespace {

using Entry = ScreenHistory::Entry;

/// The map comes back at the quest of the event from which the battle was started.
void AimMapAtEventQuest(ScreenHistory::Entries& entries) {
    const auto event = std::ranges::find(entries, "frontEnd_event", &Entry::screenShortName);
    const auto map = std::ranges::find(entries, "frontEnd_cylinder", &Entry::screenShortName);
    if (event == entries.end() || map == entries.end()) return;
    if (event->info.KeyExists("Quest") && !map->info.KeyExists("TargetQuest")) {
        map->info.AddFrom(event->info, "Quest", "TargetQuest");
    }
}

}  // namespace

bool ScreenHistory::Contains(std::string_view shortName) const {
    return std::ranges::count(entries, shortName, &Entry::screenShortName) > 0;
}

void ScreenHistory::Record(std::string shortName, ScreenInfo info) {
    if (!entries.empty() && entries.back().screenShortName == shortName) entries.pop_back();
    entries.push_back({std::move(shortName), info});
}

void ScreenHistory::ForgetDownTo(std::string_view shortName) {
    const auto newest = std::ranges::find(entries.rbegin(), entries.rend(), shortName, &Entry::screenShortName);
    entries.erase(newest == entries.rend() ? entries.begin() : std::prev(newest.base()), entries.end());
}

void ScreenHistory::ForgetOnly(std::string_view shortName) {
    const auto newest = std::ranges::find(entries.rbegin(), entries.rend(), shortName, &Entry::screenShortName);
    if (newest != entries.rend()) entries.erase(std::prev(newest.base()));
}

void ScreenHistory::SaveForBattle() {
    saved.clear();
    if (entries.empty()) return;
    const auto earlierVisit = std::ranges::find(std::next(entries.rbegin()), entries.rend(),
                                                entries.back().screenShortName, &Entry::screenShortName);
    saved.assign(earlierVisit.base(), entries.end());
    // The popup before a level belongs to that level, and would offer it again. A screen whose end somebody awaits
    // belongs to what he was doing.
    std::erase_if(saved, [](const Entry& entry) {
        return entry.screenShortName == "battle_prebattle_popup" || entry.info.GetPopRoutineCallback();
    });
}

ScreenHistory::Entries ScreenHistory::TakeSaved(std::string_view lastShortName) {
    Entries taken = std::exchange(saved, {});
    const auto last = std::ranges::find(taken, lastShortName, &Entry::screenShortName);
    if (last != taken.end()) {
        taken.erase(std::next(last), taken.end());
    } else if (!lastShortName.empty() && !taken.empty()) {
        // Whoever came another way goes back to where he was before the screen that began the battle.
        taken.pop_back();
    }
    AimMapAtEventQuest(taken);
    return taken;
}
