/*
 * Fills the shared game state and player data with fixed sample values, so that a screen can be
 * shown without a real fight before it. The returned info is empty, because the data travels
 * through those shared objects.
 */
#include "battle/fight/screens/FightScreens.h"

#include "modes/pve/tables/QuestData.h"
#include "profile/PlayerInfoScript.h"
#include "roster/SampleRoster.h"
#include "superstars/tables/XPTableData.h"

ScreenInfo FightScreens::MakeSample() {
    SampleRoster::Ensure();
    GameStateData& battle = GameStateData::Current();
    using SampleRoster::GetWrestler;
    battle.PlayerWrestlers = {GetWrestler("SS_mothwing"), GetWrestler("SS_oma"), GetWrestler("SS_comet")};
    battle.OpponentWrestlers = {GetWrestler("SS_lobster"), GetWrestler("SS_yeti"), GetWrestler("SS_phantom")};
    battle.SetActiveQuest(QuestDataManager::Instance().GetData("Q_Book_1_B_003")->ToBattleQuest());
    GRPlayerData::Current().RankXPTable = XPTableDataManager::Instance().GetData("PlayerRank");
    GRPlayerData::Current().RankXP = 32;
    return {};
}
