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
