/*
 * Answers the client's campaign requests: reading progress, buying back used-up plays and skipping
 * fights for tickets. The two that change something resolve the quest through RequireQuest, name
 * the transaction and leave limits, charges and grants to PlayerCampaign, where a refusal ends the
 * whole request. A gift item can also move the player forward to a given quest.
 */
#include "loot/rules/RewardRecords.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/tables/CurrencyData.h"
#include "server/frame/Handlers.h"
#include "server/profile/StoredPlayer.h"
#include "server/pve/PlayerCampaign.h"

// A request's book and league follow from its quest, so the handlers do not read them.
namespace {

PVEProgressMessage GetPVEProgress(Call& call, const GetPVEProgressRequest&) {
    return PlayerCampaign::Of(call).DescribeProgress();
}
HANDLER(GetPVEProgress);

RefreshPVELimitRequest::Reply RefreshPVELimit(Call& call, const RefreshPVELimitRequest& request) {
    // A name that is not found becomes -1, and RequireQuest judges it like any other difficulty.
    const int difficulty = LeagueDifficulties::FindByName(request.difficulty).value_or(-1);
    StoredPlayer::Of(call).BeginTransaction("buy", "Quest");
    PlayerCampaign::Of(call).RefreshLimit(PlayerCampaign::RequireQuest(request.questId, difficulty));
    return {};
}
HANDLER(RefreshPVELimit);

SimulateMatchRequest::Reply SimulateMatch(Call& call, const SimulateMatchRequest& request) {
    const QuestData& quest = PlayerCampaign::RequireQuest(request.questId, request.difficulty);
    StoredPlayer::Of(call).BeginTransaction("rewards", "SimTickets");
    SimulateMatchRequest::Reply reply;
    for (const QuestPrizes& prizes : PlayerCampaign::Of(call).Skip(quest, request.matchCount)) {
        std::vector<RewardEntry> rewards = prizes.baseRewards;
        rewards.insert(rewards.end(), prizes.lootBoxes.begin(), prizes.lootBoxes.end());
        if (prizes.firstClearPrize) rewards.push_back(*prizes.firstClearPrize);
        // Rank XP travels as one more reward of its match, while faction XP is one sum over all
        // matches: three wins of 50 give 150.
        if (prizes.rankXP > 0) rewards.emplace_back(CurrencyIds::PlayerRankXP, prizes.rankXP);
        reply.rewards.push_back(RewardRecords::WriteAll(rewards));
        reply.factionXP += prizes.factionXP;
    }
    return reply;
}
HANDLER(SimulateMatch);

/// "Quest_<id>" brings the player up to that quest. The amounts 1, 2 and 3 stand for normal, hard and hell.
bool GiveQuest(Call& call, const std::string& itemId, int amount) {
    constexpr std::string_view prefix = "Quest_";
    if (!itemId.starts_with(prefix)) return false;
    PlayerCampaign& campaign = PlayerCampaign::Of(call);
    // Amount 2 becomes difficulty 1, since difficulties count from 0.
    campaign.WinAllBefore(PlayerCampaign::RequireQuest(itemId.substr(prefix.size()), amount - 1));
    call.Send(campaign.DescribeProgress());
    return true;
}
ON_GIFT(GiveQuest);

}  // namespace
