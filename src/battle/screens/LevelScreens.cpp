/*
 * Answers questions about a level for the screens that show it, and sets up sample data for them.
 */
#include "battle/screens/LevelScreens.h"

#include "battle/board/tables/LevelData.h"
#include "core/gates/FeatureSwitches.h"
#include "profile/PlayerInfoScript.h"
#include "profile/SamplePlayer.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/SSGroupData.h"
#include "superstars/tables/WrestlerData.h"

const LevelData* LevelScreens::GetPendingLevel() {
    return PlayerInfoScript::Instance()->StateData.CurrentLevelData;
}

bool LevelScreens::IsShownAsHard(const LevelData* level) {
    return level && level->Difficulty == LevelDifficultyEnum::Hard && FeatureSwitches::HardLevelUI();
}

bool LevelScreens::IsBlocked(const LevelData& level, const WrestlerItem& wrestler) {
    // The list holds groups, so one entry blocks every wrestler whose form belongs to that group.
    return std::ranges::count(level.BlockedCharactersList, wrestler.Form->SSGroupID, &SSGroupData::ID) > 0;
}

ScreenInfo LevelScreens::MakeSample() {
    // The sample player has to come first, since the next line reads his current level.
    MakeSamplePlayer();
    PlayerInfoScript::Instance()->StateData.SetCurrentLevelData(GRPlayerData::Current().currentLevel);
    return {};
}
