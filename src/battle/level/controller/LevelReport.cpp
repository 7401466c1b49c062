#include "battle/level/controller/LevelReport.h"

#include "battle/level/rules/LevelRun.h"
#include "battle/level/screens/LevelRewards.h"
#include "engine/base/Tolerating.h"
#include "net/protocol/LevelRecords.h"
#include "profile/tables/CurrencyData.h"

namespace {

JsonObject WriteAsTexts(const std::map<std::string, int>& tally) {
    JsonObject written;
    for (const auto& [name, count] : tally) written[name] = std::to_string(count);
    return written;
}

void FilterOutOneHealthPack(std::vector<RewardEntry>& rewards) {
    const auto hearts = std::ranges::find_if(
        rewards, [](const RewardEntry& reward) { return reward.IsCurrencyType(CurrencyCategoryEnum::HealthPack); });
    if (hearts != rewards.end() && --hearts->Amount < 1) rewards.erase(hearts);
}

}  // namespace

JsonObject LevelReport::GetPlayDetails(LevelRun& run) {
    const BlastTallies& tallies = run.game.GetBlastTallies();
    JsonObject blocks = WriteAsTexts(tallies.GetBlastedBlockInfo());
    blocks["moves_left"] = std::to_string(run.GetMovesLeft());
    blocks["power_used"] = std::to_string(run.power.powerUseCount);
    return {{"blast_block_info", std::move(blocks)},
            {"blast_combo_info", WriteAsTexts(tallies.GetBlastedComboInfo())},
            {"power_combo_tally", run.turns.GetPowerComboTally()}};
}

LevelRewards LevelReport::SortRewards(const LevelEndedMessage& answer) {
    LevelRewards rewards;
    std::vector<GrabBagOpenData> chestItems;
    const auto add = [&](const JsonObject& record) {
        const GrabBagOpenData item = GrabBagOpenData::FromJson(record);
        if (!item.bagID.empty()) {
            chestItems.push_back(item);
        } else if (std::optional<RewardEntry> reward = item.ToRewardEntry()) {
            reward->ObtainMethod = item.obtainMethod;
            LevelRewards::AddUp(reward->IsCharacterShard() ? rewards.shards : rewards.coins, *reward);
        }
    };
    for (const std::string& text : answer.rewards) {
        Tolerating("A reward of the level", [&] { add(ParseJsonOrThrow(text).as_object()); });
    }
    if (answer.returnsHeart) FilterOutOneHealthPack(rewards.coins);
    rewards.chests = GrabBagReassembled::ReassembleBags(chestItems);
    return rewards;
}
