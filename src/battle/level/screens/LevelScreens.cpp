#include "battle/level/screens/LevelScreens.h"

#include "battle/board/tables/LevelData.h"
#include "battle/level/controller/GRGame.h"
#include "battle/level/rules/LevelRun.h"
#include "battle/level/rules/tables/PowerData.h"
#include "battle/level/screens/LevelRewards.h"
#include "profile/PlayerInfoScript.h"
#include "profile/SamplePlayer.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/SSGroupData.h"
#include "superstars/tables/WrestlerData.h"

const LevelData* LevelScreens::GetPendingLevel() {
    return GameStateData::Current().CurrentLevelData;
}

bool LevelScreens::IsBlocked(const LevelData& level, const WrestlerItem& wrestler) {
    return std::ranges::count(level.BlockedCharactersList, wrestler.Form->SSGroupID, &SSGroupData::ID) > 0;
}

bool LevelScreens::CanCharge(const WrestlerData& form, std::span<const GemType> colors) {
    const PowerData* power = PowerDataManager::Instance().GetData(form.PowerID, AllowNull);
    return !power || colors.empty() || std::ranges::count(colors, power->ChargeGemType) > 0;
}

bool LevelScreens::IsHeartAtStake() {
    const Ref<GRGame> battle = GRGame::Instance();
    return !battle || battle->hasTakenHeart;
}

std::vector<RewardEntry> LevelScreens::GetDropsAtStake() {
    const Ref<GRGame> battle = GRGame::Instance();
    if (!battle || !battle->HasLevel()) return {};
    const LevelRun& run = battle->GetRun();
    const std::vector<int> captured = run.GetCollectedSpawnsEarned(false);
    std::vector<RewardEntry> drops;
    for (const int index : run.GetCollectedSpawnsEarned(true)) {
        const RewardEntry* drop = run.drops.GetReward(index);
        if (drop && std::ranges::count(captured, index) == 0) LevelRewards::AddUp(drops, *drop);
    }
    return drops;
}

ScreenInfo LevelScreens::MakeSample() {
    MakeSamplePlayer();
    GameStateData::Current().SetCurrentLevelData(GRPlayerData::Current().currentLevel);
    return {};
}
