/*
 * Fills the battle state with two sample teams of three, so that a fight screen has wrestlers to
 * show.
 */
#include "battle/screens/fight/FightScreens.h"

#include "profile/PlayerInfoScript.h"
#include "roster/SampleRoster.h"

ScreenInfo FightScreens::MakeSample() {
    // Comes before the wrestlers are taken from the roster by their IDs.
    SampleRoster::Ensure();
    GameStateData& battle = PlayerInfoScript::Instance()->StateData;
    using SampleRoster::GetWrestler;
    battle.PlayerWrestlers = {GetWrestler("SS_mothwing"), GetWrestler("SS_oma"), GetWrestler("SS_comet")};
    battle.OpponentWrestlers = {GetWrestler("SS_lobster"), GetWrestler("SS_yeti"), GetWrestler("SS_phantom")};
    return {};
}
