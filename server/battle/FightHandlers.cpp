// The start and the end of a fight, its revivals, and the loot boxes that its stars have left locked.

#include <set>

#include "core/params/MiscParams.h"
#include "loot/rules/RewardRecords.h"
#include "modes/pve/rules/CampaignRoute.h"
#include "modes/pve/tables/QuestData.h"
#include "net/protocol/FightRecords.h"
#include "net/protocol/HealingRecords.h"
#include "profile/tables/CurrencyData.h"
#include "server/frame/Handlers.h"
#include "server/profile/StoredPlayer.h"
#include "server/pve/PlayerCampaign.h"
#include "store/tables/ItemParams.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

/// A fight that the server has accepted. Once it is won, the record stays for the sake of its loot boxes.
struct StoredFight {
    static constexpr std::string_view stateKey = "fight";
    bool isOpen = false;
    std::string questId = {};
    int difficulty = 0;
    /// The stored health with which each wrestler of the team has begun, by his id.
    std::map<std::string, int> healths = {};
    int resurrections = 0;
    std::vector<int> lockedBoxes = {};

    void Describe(WireFields& f) {
        f("isOpen", isOpen);
        f("questId", questId);
        f("difficulty", difficulty);
        f("healths", healths);
        f("resurrections", resurrections);
        f("lockedBoxes", lockedBoxes);
    }
};

const QuestData& GetQuest(const StoredFight& fight) {
    return PlayerCampaign::RequireQuest(fight.questId, fight.difficulty);
}

StoredFight& RequireOpenFight(Call& call) {
    StoredFight& fight = call.State<StoredFight>();
    if (!fight.isOpen) Refuse(ErrorCode::NotNow);
    return fight;
}

WrestlerItem& RequireFighter(Call& call, const StoredFight& fight, const std::string& wrestlerId) {
    if (!fight.healths.contains(wrestlerId)) Refuse(ErrorCode::BadRequest);
    return StoredPlayer::Of(call).RequireWrestler(wrestlerId);
}

// It is rounded down, because the client rounds its losses up.
int GetStoredHealth(const WrestlerItem& wrestler) {
    return static_cast<int>(int64_t{wrestler.GetCurrentHP()} * wrestler.HP_BASE() / std::max(wrestler.HP(), 1));
}

// A fight that was never reported is simply replaced. This server has no other players to fight.
StartMatchRequest::Reply StartMatch(Call& call, const StartMatchRequest& request) {
    if (request.matchType != "pve") Refuse(ErrorCode::NotNow);
    StoredFight& fight = call.State<StoredFight>();
    fight = {.isOpen = true, .questId = request.questId, .difficulty = request.difficulty};
    StartMatchRequest::Reply reply;
    std::vector<std::string> wrestlerIds;
    for (const auto& [wrestlerId, trainerIds] : request.wrestlerIds) {
        const WrestlerItem& wrestler = StoredPlayer::Of(call).RequireWrestler(wrestlerId);
        fight.healths[wrestlerId] = GetStoredHealth(wrestler);
        reply.wrestlers.push_back(wrestler.ToServerRecord());
        wrestlerIds.push_back(wrestlerId);
    }
    PlayerCampaign::Of(call).Start(GetQuest(fight), wrestlerIds);
    return reply;
}
HANDLER(StartMatch);

// The price goes by the team's first wrestler, whom only the client knows, and by the server's own count.
ResurrectRequest::Reply Resurrect(Call& call, const ResurrectRequest& request) {
    StoredFight& fight = RequireOpenFight(call);
    const int rarity = RequireFighter(call, fight, request.wrestlerId).Form->Rarity;
    StoredPlayer& player = StoredPlayer::Of(call);
    player.BeginTransaction("buy", "Continue");
    player.Charge(CurrencyIds::HardCurrency, MiscParams::GetResurrectionCost(rarity, fight.resurrections++));
    return {};
}
HANDLER(Resurrect);

// The loss counts from the health at the start. What has grown back since would turn a knock-out into a scratch.
// Beginners lose none, so that they can fight again at once.
void TakeDamage(Call& call, const StoredFight& fight, const EndMatchRequest& report) {
    const std::set<std::string_view> ids(report.wrestlerIds.begin(), report.wrestlerIds.end());
    if (ids.size() != report.wrestlerIds.size() || ids.size() != report.damageList.size())
        Refuse(ErrorCode::BadRequest);
    WrestlersHealedMessage changed;
    for (size_t i = 0; i < report.wrestlerIds.size(); ++i) {
        WrestlerItem& wrestler = RequireFighter(call, fight, report.wrestlerIds[i]);
        if (report.damageList[i] > 0 && !CampaignRoute::IsForBeginners(GetQuest(fight)))
            wrestler.SetCurrentHP(std::max(fight.healths.at(report.wrestlerIds[i]) - report.damageList[i], 0));
        changed.wrestlers.push_back(wrestler.ToServerRecord());
    }
    call.Send(changed);
}

std::vector<JsonValue> DescribePrizes(const QuestPrizes& prizes) {
    JsonArray list = RewardRecords::WriteAll(prizes.baseRewards);
    for (const RewardEntry& content : prizes.lootBoxes) list.push_back(RewardRecords::Write(content));
    list.push_back(prizes.rankXP);
    list.push_back(prizes.firstClearPrize ? JsonValue(RewardRecords::Write(*prizes.firstClearPrize)) : JsonValue(""));
    return {list, prizes.factionXP, prizes.baseRewards.size()};
}

EndMatchRequest::Reply EndMatch(Call& call, const EndMatchRequest& report) {
    StoredFight& fight = RequireOpenFight(call);
    if (report.matchType != "pve" || report.questId != fight.questId) Refuse(ErrorCode::NotNow);
    fight.isOpen = false;
    TakeDamage(call, fight, report);
    if (report.win != 1) {
        PlayerCampaign::Of(call).KeepOpponentHealth(GetQuest(fight), report.opponentDamageList);
        return {"pve", DescribePrizes({})};
    }

    const int stars = std::clamp(report.stars, 1, QuestData::MAX_LOOT_DROP);
    for (int box = stars; box < QuestData::MAX_LOOT_DROP; ++box) fight.lockedBoxes.push_back(box);
    StoredPlayer::Of(call).BeginTransaction("rewards", "PvE");
    return {"pve", DescribePrizes(PlayerCampaign::Of(call).Win(GetQuest(fight), stars))};
}
HANDLER(EndMatch);

OpenLockedLootBoxRequest::Reply OpenLockedLootBox(Call& call, const OpenLockedLootBoxRequest& request) {
    StoredFight& fight = call.State<StoredFight>();
    if (std::erase(fight.lockedBoxes, request.boxIndex) == 0) Refuse(ErrorCode::NotNow);
    const std::optional<ItemDataStrings> cost = ItemParams::LootOpenCost(request.boxIndex);
    if (!cost) Refuse(ErrorCode::NotNow);
    StoredPlayer& player = StoredPlayer::Of(call);
    player.BeginTransaction("buy", "Victory");
    player.Charge(cost->CurrencyID, cost->CurrencyAmount);
    const auto content = PlayerCampaign::Of(call).OpenLootBox(GetQuest(fight), request.boxIndex);
    if (!content) Refuse(ErrorCode::NotNow);
    return {{RewardRecords::Write(*content)}};
}
HANDLER(OpenLockedLootBox);

}  // namespace
