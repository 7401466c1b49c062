/*
 * A change of line-up alters the set-up and the teams, rebuilds the buffs from the set-up, and
 * ends in OnLineUpChanged, which renews targets, boost and log. The set-up thus stays the source
 * from which buffs and log format are made, and has to be changed before them.
 */
#include "battle/fight/rules/parts/FightWaves.h"

#include "battle/fight/rules/Fight.h"
#include "battle/fight/rules/sparring/AIvsAILog.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

constexpr int largestTeam = 5;

}  // namespace

// With logging on, the log reads the teams and the game's clock, so both must be ready by now.
FightWaves::FightWaves(Fight& fight, FightSetup setup) : fight(fight), setup(std::move(setup)) {
    StartLog();
}

// The wave number goes up before it is used as an index, without a check, so ask IsLastWave first.
void FightWaves::LoadNextWave() {
    *fight.buffs = FightBuffs(setup.MakeBuffSetup(++wave));
    fight.state.teams.UpdateOpponents(setup.waves[wave]);
    fight.state.teams.Get(PlayerType::Opponent).tagCooldown = 0;
    OnLineUpChanged();
}

bool FightWaves::CharacterJoin(std::string_view wrestlerID) {
    const WrestlerData* form = WrestlerDataManager::Instance().GetData(wrestlerID, AllowNull);
    const TeamInfo& team = fight.state.teams.Get(PlayerType::User);
    if (!form || FindUser(wrestlerID) || std::ssize(team.players) >= largestTeam) return false;

    const WrestlerPtr wrestler = setup.users.emplace_back(std::make_shared<WrestlerItem>(*form));
    *fight.buffs = FightBuffs(setup.MakeBuffSetup(wave));
    // AddUser runs as part of the argument, so he joins the team whether or not a stage listens.
    fight.cues.Tell(&FightStage::ShowLineUp, {&fight.state.teams.AddUser(wrestler), true});
    OnLineUpChanged();
    return true;
}

bool FightWaves::CharacterLeave(std::string_view wrestlerID) {
    PlayerState* leaver = FindUser(wrestlerID);
    if (!leaver) return false;
    const TeamInfo& team = fight.state.teams.Get(PlayerType::User);
    const bool isInRing = leaver == &team.GetActive();
    if (isInRing && (!team.HasAvailableTeammate() || fight.holds.GetHeld())) return false;

    if (isInRing) {
        // With `true` any standing partner will do, so the index is not -1 after the check above.
        PlayerState& partner = *team.players[fight.targets.GetBestTeammateIndex(PlayerType::User, true)];
        fight.targets.BringIntoRing(partner, TagRecord::Cause::Replaces);
    }
    std::erase(setup.users, leaver->Wrestler);
    *fight.buffs = FightBuffs(setup.MakeBuffSetup(wave));
    // Ownership moves here, which keeps `leaver` valid for the record below and for earlier ones.
    departed.push_back(fight.state.teams.RemoveUser(*leaver));
    fight.cues.Tell(&FightStage::ShowLineUp, {leaver, false});
    OnLineUpChanged();
    return true;
}

PlayerState* FightWaves::FindUser(std::string_view wrestlerID) const {
    for (const std::unique_ptr<PlayerState>& player : fight.state.teams.Get(PlayerType::User).players) {
        if (player->Wrestler->Form->ID == wrestlerID) return player.get();
    }
    return nullptr;
}

void FightWaves::OnLineUpChanged() {
    // The stored targets may still point at wrestlers who have just been replaced.
    fight.targets.RefreshTargets();
    fight.UpdateFightBoost();
    StartLog();
}

void FightWaves::StartLog() {
    if (!setup.enableAIvsAILogging) return;
    XvYMatchType format{static_cast<int>(fight.state.teams.Get(PlayerType::User).players.size())};
    // Empty places are not counted: a line-up of three with one null gives a wave of 2.
    for (const FightSetup::LineUp& opponents : setup.waves)
        format.opponentWaveSizes.push_back(
            static_cast<int>(std::ssize(opponents) - std::ranges::count(opponents, nullptr)));
    fight.log = std::make_unique<AIvsAILog>(fight.state.teams, format, fight.game.GetTime());
}
