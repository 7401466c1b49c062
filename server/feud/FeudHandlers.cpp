#include "core/params/MiscParams.h"
#include "net/protocol/FightRecords.h"
#include "net/protocol/HealingRecords.h"
#include "server/battle/MatchRules.h"
#include "server/feud/Feuds.h"
#include "server/frame/Deeds.h"
#include "server/frame/Handlers.h"
#include "server/profile/StoredPlayer.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

FeudStateMessage GetFeudState(Call& call, const GetFeudStateRequest&) {
    return Feuds::Of(call).Answer();
}
HANDLER(GetFeudState);

SaveFeudRosterRequest::Reply SaveFeudRoster(Call& call, const SaveFeudRosterRequest& request) {
    Feuds::Of(call).SaveRoster(request.wrestlerIds);
    call.Send(Feuds::Of(call).Answer());
    return {};
}
HANDLER(SaveFeudRoster);

JoinFeudTeamRequest::Reply JoinFeudTeam(Call& call, const JoinFeudTeamRequest&) {
    Feuds::Of(call).Join();
    return {};
}
HANDLER(JoinFeudTeam);

LeaveFeudTeamRequest::Reply LeaveFeudTeam(Call& call, const LeaveFeudTeamRequest&) {
    Feuds::Of(call).Leave();
    return {};
}
HANDLER(LeaveFeudTeam);

ClaimOpponentRequest::Reply ClaimOpponent(Call& call, const ClaimOpponentRequest& request) {
    Feuds::Of(call).Claim(request);
    return {};
}
HANDLER(ClaimOpponent);

ReleaseOpponentRequest::Reply ReleaseOpponent(Call& call, const ReleaseOpponentRequest& request) {
    Feuds::Of(call).Release(request.opponentLineupId);
    return {};
}
HANDLER(ReleaseOpponent);

// If it is decided, it ends as soon as the last player has ended his fight.
EndBrawlRequest::Reply EndBrawl(Call&, const EndBrawlRequest&) {
    return {};
}
HANDLER(EndBrawl);

class FeudRules : public MatchRules {
public:
    void Start(Call& call, const StartMatchRequest&, const std::vector<std::string>& wrestlerIds) const override {
        Feuds::Of(call).BeginAttack(wrestlerIds);
    }

    std::vector<JsonValue> End(Call& call, const EndMatchRequest& report) const override {
        WrestlersHealedMessage team;
        for (const std::string& id : report.wrestlerIds) {
            WrestlerItem& wrestler = StoredPlayer::Of(call).RequireWrestler(id);
            if (report.win == 1) RestoreAfterWin(wrestler);
            team.wrestlers.push_back(wrestler.ToServerRecord());
        }
        call.Send(team);
        if (report.win == 1) Deeds::Tell(call, {"win", {"ff"}});
        const Feuds::AttackResult result = Feuds::Of(call).FinishAttack(report);
        return {team.wrestlers, result.warScore, result.breakdown};
    }

    void Abandon(Call& call) const override { Feuds::Of(call).AbandonAttack(); }

private:
    /// Each of the three loot boxes of a win gives back a share of the full health to those who still stand.
    static void RestoreAfterWin(WrestlerItem& wrestler) {
        if (wrestler.IsInjured()) return;
        int health = wrestler.GetCurrentHP();
        for (const int percent : MiscParams::LootBoxHealBonus()) health += wrestler.HP() * percent / 100;
        wrestler.health.SetShown(health, wrestler.GetHealthRules());
    }
};
MATCH_RULES("ff", FeudRules);

void PassFeudTime(Call& call) {
    Feuds::Of(call);
}
ON_TICK(PassFeudTime);

}  // namespace
