#include "modes/pve/rules/LeagueDifficulties.h"

#include "core/params/MiscParams.h"

bool LeagueDifficulties::IsDifficultyOpen(int difficulty, QuestLineEnum questLine) {
    const auto isOpenIn = [&](const std::vector<bool>& open) {
        return difficulty >= 0 && difficulty < std::ssize(open) && open[difficulty];
    };
    switch (questLine) {
    case QuestLineEnum::Main:
    case QuestLineEnum::Tutorial: return isOpenIn(MiscParams::DifficultyAvailabilityPVEMain());
    case QuestLineEnum::Special:
    case QuestLineEnum::Event:
    case QuestLineEnum::Recurrent: return isOpenIn(MiscParams::DifficultyAvailabilityPVEMission());
    case QuestLineEnum::Daily: return isOpenIn(MiscParams::DifficultyAvailabilityPVEDaily());
    default: return false;
    }
}

bool LeagueDifficulties::CanLeagueUnlock(int difficulty, const League& league) {
    return !league.isFightCard && league.hasMap && IsDifficultyOpen(difficulty, league.questLine);
}

std::optional<int> LeagueDifficulties::FindByName(std::string_view name) {
    const auto found = std::ranges::find(names, name);
    return found == std::end(names) ? std::nullopt : std::optional(static_cast<int>(found - names));
}

std::string LeagueDifficulties::GetTableFileName(std::string_view table, int difficulty) {
    return std::string(table) + (difficulty == 0 ? "" : "_" + std::to_string(difficulty)) + ".json";
}
