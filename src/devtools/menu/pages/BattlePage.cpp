/*
 * Builds the "Battle" page from what is going on at the moment: tools for a level, tools for a
 * fight, or entries for the front end. Since the page is listed anew before an item runs, the
 * conditions checked while listing also guard the items. The fight switches are flags in
 * WrestlerAnimDebug; an item flips one and bends the current fight at once, and FightSwitches
 * bends it again before each wave.
 */
#include "battle/board/rules/flow/PZGame.h"
#include "battle/fight/controller/FightController.h"
#include "battle/fight/hud/FightShow.h"
#include "battle/fight/rules/FightDirector.h"
#include "battle/fight/rules/WaveEvents.h"
#include "battle/fight/scene/acts/Act.h"
#include "battle/fight/scene/acts/ActLibrary.h"
#include "battle/level/controller/GRGame.h"
#include "battle/level/controller/TempPlayer.h"
#include "battle/level/hud/wrestler/BattleCharacterController.h"
#include "battle/level/rules/tables/PowerupData.h"
#include "devtools/WrestlerAnimDebug.h"
#include "devtools/menu/DebugMenu.h"
#include "devtools/screens/TempPowerupPopup.h"
#include "engine/scene/World.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/UIManager.h"

namespace {

// The member pointer picks the flag that a powerup must have, so one loop serves both kinds:
// InGame with 5 of each during a level, PreGame with 1 of each outside.
void AddPowerups(bool PowerupData::*kind, int count) {
    for (const PowerupData* powerup : PowerupDataManager::Instance().GetDatabase()) {
        if (powerup->*kind) TempPlayer::Instance().AddPowerup(powerup->ID, count);
    }
    TempPlayer::Instance().Save();
    // A popup that is already open is set up again after the change; without one there is nothing
    // to do.
    if (const Ref<TempPowerupPopup> popup = TempPowerupPopup::FindInstance()) popup->Setup(true);
}

std::vector<DebugItem> ListLevelTools(GRGame& level) {
    // Worked out once for the whole list. Adding powerups and the acts do not depend on whose turn
    // it is, so they go without it.
    const std::string obstacle = level.CanAcceptUserInput(true) ? "" : "Only in the player's turn.";
    std::vector<DebugItem> items = {
        {"Shuffle Board", [] { GRGame::Instance()->GetGame().Shuffle(false); }, obstacle, true},
        {"Clear Board", [] { GRGame::Instance()->GetGame().Reshuffle(); }, obstacle, true},
        {"Win Battle", [] { GRGame::Instance()->CheatWinGame(); }, obstacle, true},
        {"Lose Battle", [] { GRGame::Instance()->CheatLoseGame(); }, obstacle, true},
        {"Restart Level", [] { GRGame::Instance()->UpdateServerWithEndLevelLoss(GameEndType::restart); }, obstacle,
         true},
        {"Add Powerups", [] { AddPowerups(&PowerupData::InGame, 5); }}};
    // The name is copied into each function, because the loop's own string is gone by the time the
    // item runs.
    for (const std::string act : BattleCharacterController::GetActs())
        items.push_back({"Act: " + act, [act] { BattleCharacterController::Instance()->ShowAct(act); }, "", true});
    return items;
}

/// Has each new wave of any fight follow the switches, once there is one that is on.
class FightSwitches : public Component {
public:
    void OnCreate() override {
        FightController::OnFightMade().Connect(this, [](FightDirector& fight) {
            // The handler is stored in the fight's own wave events, and it refers to that same
            // fight.
            fight.GetWaveEvents().OnPreWave.push_back([&fight](Completion done) {
                const WrestlerAnimDebug& debug = WorldService<WrestlerAnimDebug>();
                // With all switches off the fight is left alone. Done is called either way, since
                // whoever waits for this handler has to hear from it.
                if (debug.HasSwitchOn()) debug.Bend(fight.GetFight());
                done.Done();
            });
        });
    }
};
COMPONENT(FightSwitches);

// Makes an item whose name carries the state, so the list shows the new one after a click. It may
// only be offered while a fight is there, because running it reaches through the FightController
// without a test; ListBattleTools sees to that by asking HasBegun first.
DebugItem MakeFightSwitch(std::string_view name, bool WrestlerAnimDebug::*flag) {
    return {fmt::format("{}: {}", name, WorldService<WrestlerAnimDebug>().*flag ? "on" : "off"), [flag] {
                WrestlerAnimDebug& debug = WorldService<WrestlerAnimDebug>();
                debug.*flag = !(debug.*flag);
                // Called for switching off as well, unlike before a wave, so that the running
                // fight learns of either change.
                debug.Bend(FightController::Instance()->GetFight()->GetFight());
            }};
}

std::vector<DebugItem> ListFightTools() {
    std::vector<DebugItem> items = {
        MakeFightSwitch("All Moves Ready", &WrestlerAnimDebug::MaxOutDebugWrestlers),
        MakeFightSwitch("I Play the Opponents", &WrestlerAnimDebug::SuspendAI),
        MakeFightSwitch("Nobody Falls", &WrestlerAnimDebug::DisableDamage),
        MakeFightSwitch("Nobody Is Pinned", &WrestlerAnimDebug::DisablePinMeter),
        MakeFightSwitch("Nobody Kicks Out", &WrestlerAnimDebug::MakeHardToBreakPin),
        MakeFightSwitch("Opponents Always Tag", &WrestlerAnimDebug::ForceAITagUsage),
        MakeFightSwitch("Opponents Always Charged", &WrestlerAnimDebug::ForceAIAbilityUsage),
        {"Ladder Sequence", [] { FightShow::Instance()->TriggerLadderSequence(PlayerType::User); }, "", true}};
    for (const std::string& name : ActLibrary::Get().GetNames()) {
        // Holds do not end by themselves, and each wrestler finds his own version of an act by its common name.
        const Act* act = ActLibrary::Get().Find(name);
        // An unknown act counts as one that does not end, which also keeps the next line from
        // reading through a null pointer.
        const bool endsByItself = act && !act->loops && act->then.empty();
        // Also left out are paired acts without a hit and names with a slash, such as "a/b", which
        // are the versions of single wrestlers.
        if (!endsByItself || (act->isPaired && act->hitCount == 0) || name.find('/') != name.npos) continue;
        items.push_back({"Act: " + name, [name] { FightShow::Instance()->ShowAct(name); }, "", true});
    }
    return items;
}

// The order matters: the tools of a begun fight replace those of the level instead of joining
// them, and the later entries are added to whichever list is left.
std::vector<DebugItem> ListBattleTools() {
    std::vector<DebugItem> items;
    const Ref<GRGame> level = GRGame::Instance();
    if (level && level->HasLevel()) items = ListLevelTools(*level);
    const Ref<FightController> fight = FightController::Instance();
    if (fight && fight->HasBegun()) items = ListFightTools();
    // Only without any GRGame; during a level, ListLevelTools has its own item of this name for
    // the other kind of powerup.
    if (!level) items.push_back({"Add Powerups", [] { AddPowerups(&PowerupData::PreGame, 1); }});
    if (SceneFlowManager::InFrontEnd())
        items.push_back({"Board Prototype", [] { UIManager::Instance()->QueuePush("prototype_start"); }, "", true});
    // Outside a battle there are no cells to name and nothing to exit.
    if (!SceneFlowManager::InBattleScene()) return items;
    items.push_back({"Cell Names", [] { DebugMenu::Instance()->ToggleCellNames(); }, "", true});
    items.push_back({"Exit Battle", GRGame::LoadFrontEndScene, "", true});
    return items;
}
DEBUG_PAGE("Battle", ListBattleTools);

}  // namespace
