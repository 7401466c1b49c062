// The start and the end of a fight of any type, and its revivals.

#include <set>

#include "core/params/MiscParams.h"
#include "net/protocol/FightRecords.h"
#include "net/protocol/HealingRecords.h"
#include "profile/tables/CurrencyData.h"
#include "server/battle/MatchRules.h"
#include "server/frame/Deeds.h"
#include "server/frame/Handlers.h"
#include "server/profile/StoredPlayer.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

/// A fight that the server has accepted.
struct StoredFight {
    static constexpr std::string_view stateKey = "fight";
    bool isOpen = false;
    std::string matchType = "pve";
    /// The stored health with which each wrestler of the team has begun, by his id.
    std::map<std::string, int> healths = {};
    int resurrections = 0;

    void Describe(WireFields& f) {
        f("isOpen", isOpen);
        f("matchType", matchType);
        f("healths", healths);
        f("resurrections", resurrections);
    }
};

std::map<std::string, std::unique_ptr<MatchRules>, std::less<>>& GetMatchRules() {
    static std::map<std::string, std::unique_ptr<MatchRules>, std::less<>> rules;
    return rules;
}

const MatchRules& RequireRules(std::string_view matchType) {
    const MatchRules* rules = MatchRules::Find(matchType);
    if (!rules) Refuse(ErrorCode::NotNow);
    return *rules;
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

// A fight that was never reported is replaced.
StartMatchRequest::Reply StartMatch(Call& call, const StartMatchRequest& request) {
    const MatchRules& rules = RequireRules(request.matchType);
    MatchRules::AbandonOpenFight(call);
    StoredFight& fight = call.State<StoredFight>();
    fight = {.isOpen = true, .matchType = request.matchType};
    StartMatchRequest::Reply reply;
    std::vector<std::string> wrestlerIds;
    for (const auto& [wrestlerId, trainerIds] : request.wrestlerIds) {
        const WrestlerItem& wrestler = StoredPlayer::Of(call).RequireWrestler(wrestlerId);
        fight.healths[wrestlerId] = GetStoredHealth(wrestler);
        reply.wrestlers.push_back(wrestler.ToServerRecord());
        wrestlerIds.push_back(wrestlerId);
    }
    rules.Start(call, request, wrestlerIds);
    return reply;
}
HANDLER(StartMatch);

// The price goes by the team's first wrestler, whom only the client knows, and by the server's own count.
ResurrectRequest::Reply Resurrect(Call& call, const ResurrectRequest& request) {
    StoredFight& fight = RequireOpenFight(call);
    if (!RequireRules(fight.matchType).AllowsRevival()) Refuse(ErrorCode::NotNow);
    const int rarity = RequireFighter(call, fight, request.wrestlerId).Form->Rarity;
    StoredPlayer& player = StoredPlayer::Of(call);
    player.BeginTransaction("buy", "Continue");
    player.Charge(CurrencyIds::HardCurrency, MiscParams::GetResurrectionCost(rarity, fight.resurrections++));
    return {};
}
HANDLER(Resurrect);

// The loss counts from the health at the start. What has grown back since would turn a knock-out into a scratch.
void TakeDamage(Call& call, const StoredFight& fight, const EndMatchRequest& report) {
    const std::set<std::string_view> ids(report.wrestlerIds.begin(), report.wrestlerIds.end());
    if (ids.size() != report.wrestlerIds.size() || ids.size() != report.damageList.size())
        Refuse(ErrorCode::BadRequest);
    const bool costsHealth = RequireRules(fight.matchType).CostsHealth(call);
    WrestlersHealedMessage changed;
    for (size_t i = 0; i < report.wrestlerIds.size(); ++i) {
        WrestlerItem& wrestler = RequireFighter(call, fight, report.wrestlerIds[i]);
        if (report.damageList[i] > 0 && costsHealth)
            wrestler.SetCurrentHP(std::max(fight.healths.at(report.wrestlerIds[i]) - report.damageList[i], 0));
        changed.wrestlers.push_back(wrestler.ToServerRecord());
    }
    call.Send(changed);
}

EndMatchRequest::Reply EndMatch(Call& call, const EndMatchRequest& report) {
    StoredFight& fight = RequireOpenFight(call);
    if (report.matchType != fight.matchType) Refuse(ErrorCode::NotNow);
    fight.isOpen = false;
    TakeDamage(call, fight, report);
    Deeds::Tell(call, {"battle", {report.matchType}});
    return {report.matchType, RequireRules(report.matchType).End(call, report)};
}
HANDLER(EndMatch);

}  // namespace

const MatchRules* MatchRules::Find(std::string_view matchType) {
    const auto found = GetMatchRules().find(matchType);
    return found == GetMatchRules().end() ? nullptr : found->second.get();
}

void MatchRules::AbandonOpenFight(Call& call) {
    StoredFight& fight = call.State<StoredFight>();
    if (!std::exchange(fight.isOpen, false)) return;
    if (const MatchRules* rules = Find(fight.matchType)) rules->Abandon(call);
}

bool MatchRules::Add(std::string_view matchType, std::unique_ptr<MatchRules> rules) {
    return GetMatchRules().emplace(matchType, std::move(rules)).second;
}
