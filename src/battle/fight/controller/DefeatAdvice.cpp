#include "battle/fight/controller/DefeatAdvice.h"

#include "battle/fight/rules/FightDirector.h"
#include "battle/fight/rules/combat/FightState.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "profile/inventory/GRResourceData.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/RPSData.h"

namespace {

/// His class lost to the opponent's, and the player has somebody whose class does not.
bool HasSentTheWrongClass(const FightDirector& fight) {
    const WrestlerData& opponent = *fight.GetActive(PlayerType::Opponent).Wrestler->Form;
    const auto loses = [&](const WrestlerData& form) { return RPS::IsStrongAgainst(opponent, form); };
    return loses(*fight.GetActive(PlayerType::User).Wrestler->Form) &&
           std::ranges::any_of(GRResourceData::Current().GetWrestlers(),
                               [&](const WrestlerPtr& wrestler) { return !loses(*wrestler->Form); });
}

}  // namespace

std::string GetDefeatAdvice(const FightDirector& fight) {
    if (const AbilityState* move = fight.GetMissedMove())
        return FillText("!!DEFEAT_MOVE_READY", {move->Item.Form->Name});
    const TeamInfo& users = fight.GetState().teams.Get(PlayerType::User);
    if (users.pinnedCount > users.pinnedKickoutCount) return QelLocalization::Get("!!DEFEAT_PINNED");
    if (HasSentTheWrongClass(fight)) return QelLocalization::Get("!!DEFEAT_CLASS");
    const bool isWeaker =
        GRResourceData::GetTotalTalentOfWrestlersOnTeam(true) < GRResourceData::GetTotalTalentOfWrestlersOnTeam(false);
    if (isWeaker) return QelLocalization::Get("!!DEFEAT_TALENT");
    const bool hasOthers = GRResourceData::Current().GetWrestlers().size() > users.players.size();
    return QelLocalization::Get(hasOthers ? "!!DEFEAT_CHOICE" : "!!DEFEAT_GROUPS");
}
