/*
 * Carries a quest fight across several requests. Start stores which quest is fought, End checks
 * the report against that record and pays through PlayerCampaign, and a won fight leaves its
 * unearned loot boxes behind for OpenLockedLootBox to sell. The quest is looked up from the stored
 * id and difficulty each time, so later requests do not choose it.
 */
#include "server/pve/CampaignRules.h"

#include "battle/fight/rules/LootTiers.h"
#include "loot/rules/RewardRecords.h"
#include "modes/pve/rules/CampaignRoute.h"
#include "modes/pve/tables/QuestData.h"
#include "net/protocol/FightRecords.h"
#include "server/frame/Handlers.h"
#include "server/profile/StoredPlayer.h"
#include "server/pve/PlayerCampaign.h"
#include "store/tables/ItemParams.h"

namespace {

/// Once the fight is won, the record stays for the sake of its loot boxes.
struct StoredQuestFight {
    static constexpr std::string_view stateKey = "questFight";
    std::string questId = {};
    int difficulty = 0;
    // Indexes of the boxes that the win did not earn, counted from 0.
    std::vector<int> lockedBoxes = {};

    void Describe(WireFields& f) {
        f("questId", questId);
        f("difficulty", difficulty);
        f("lockedBoxes", lockedBoxes);
    }
};

const QuestData& GetFightQuest(Call& call) {
    const StoredQuestFight& fight = call.State<StoredQuestFight>();
    return PlayerCampaign::RequireQuest(fight.questId, fight.difficulty);
}

// The list is read by position: base rewards, loot boxes, rank XP, then the first clear prize or
// an empty string. The count at the end tells where the boxes begin: 2 base rewards and 3 boxes
// make 7 entries and a count of 2.
std::vector<JsonValue> DescribePrizes(const QuestPrizes& prizes) {
    JsonArray list = RewardRecords::WriteAll(prizes.baseRewards);
    for (const RewardEntry& content : prizes.lootBoxes) list.push_back(RewardRecords::Write(content));
    list.push_back(prizes.rankXP);
    list.push_back(prizes.firstClearPrize ? JsonValue(RewardRecords::Write(*prizes.firstClearPrize)) : JsonValue(""));
    return {list, prizes.factionXP, prizes.baseRewards.size()};
}

MATCH_RULES("pve", CampaignRules);

OpenLockedLootBoxRequest::Reply OpenLockedLootBox(Call& call, const OpenLockedLootBoxRequest& request) {
    // Erasing is also the check: a box that was never locked, or was bought already, removes
    // nothing and is refused.
    if (std::erase(call.State<StoredQuestFight>().lockedBoxes, request.boxIndex) == 0) Refuse(ErrorCode::NotNow);
    const std::optional<ItemDataStrings> cost = ItemParams::LootOpenCost(request.boxIndex);
    if (!cost) Refuse(ErrorCode::NotNow);
    StoredPlayer& player = StoredPlayer::Of(call);
    player.BeginTransaction("buy", "Victory");
    player.Charge(cost->CurrencyID, cost->CurrencyAmount);
    const auto content = PlayerCampaign::Of(call).OpenLootBox(GetFightQuest(call), request.boxIndex);
    // The price is charged by now, and the refusal undoes it together with the erased index.
    if (!content) Refuse(ErrorCode::NotNow);
    return {{RewardRecords::Write(*content)}};
}
HANDLER(OpenLockedLootBox);

}  // namespace

void CampaignRules::Start(Call& call, const StartMatchRequest& request,
                          const std::vector<std::string>& wrestlerIds) const {
    // This replaces the whole record, so locked boxes of the previous fight are gone.
    call.State<StoredQuestFight>() = {.questId = request.questId, .difficulty = request.difficulty};
    PlayerCampaign::Of(call).Start(GetFightQuest(call), wrestlerIds);
}

std::vector<JsonValue> CampaignRules::End(Call& call, const EndMatchRequest& report) const {
    StoredQuestFight& fight = call.State<StoredQuestFight>();
    if (report.questId != fight.questId) Refuse(ErrorCode::NotNow);
    if (report.win != 1) {
        // A loss grants nothing but answers in the same layout as a win.
        PlayerCampaign::Of(call).KeepOpponentHealth(GetFightQuest(call), report.opponentDamageList);
        return DescribePrizes({});
    }
    const int stars = std::clamp(report.stars, 1, QuestData::MAX_LOOT_DROP);
    const int boxes = std::max(stars, LootTiers::GetEarnedLootCountForNumDestroyedLootGems(report.lootGemsDestroyed));
    // Win opens the boxes below this number, and the rest stay for sale: with 2 earned, the locked
    // ones start at index 2.
    for (int box = boxes; box < QuestData::MAX_LOOT_DROP; ++box) fight.lockedBoxes.push_back(box);
    StoredPlayer::Of(call).BeginTransaction("rewards", "PvE");
    return DescribePrizes(PlayerCampaign::Of(call).Win(GetFightQuest(call), stars, boxes));
}

bool CampaignRules::CostsHealth(Call& call) const {
    return !CampaignRoute::IsForBeginners(GetFightQuest(call));
}
