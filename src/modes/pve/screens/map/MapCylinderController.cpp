/*
 * Builds and runs the turning map of one league. OpenCylinderMap only queues the screen; Populate
 * then replaces the old map, places the nodes, derives their states from the player's progress and
 * starts the presentations. From then on OnFrame advances the spin and shows the scenery and nodes
 * from a single view. MapNodeScripts runs parallel to the nodes of `map`, and its scripts point
 * into them, so both are cleared and filled together. Repopulate serves a return to a map that has
 * already been built, and does nothing without one.
 */
#include "modes/pve/screens/map/MapCylinderController.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "modes/fightcards/IFightCards.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/rules/LeagueManager.h"
#include "modes/pve/screens/map/MapCylinderNodeScript.h"
#include "modes/pve/screens/map/MapCylinderSpinWithMouse.h"
#include "modes/pve/screens/map/MapGround.h"
#include "modes/pve/screens/map/MapPackage.h"
#include "modes/pve/screens/map/MapPresentations.h"
#include "modes/pve/screens/map/MapScenery.h"
#include "modes/pve/screens/map/PVEQuestInfoTileScript.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pve/tiles/DifficultyStrip.h"
#include "profile/PlayerInfoScript.h"
#include "resources/audio/SoundEffect.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/menus/MenuType.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"

COMPONENT(MapCylinderController);

namespace {

constexpr std::string_view screenName = "frontEnd_cylinder";

// The league matters only at difficulty 0. Difficulty 1 gets the hard tip, and anything above it
// the hell tip.
std::string DescribeLock(const LeagueData& league, int difficulty) {
    if (difficulty > 0) return QelLocalization::Get(difficulty == 1 ? "!!QUEST_HARDTIP" : "!!QUEST_HELLTIP");
    const std::string circuit = QuestDataManager::Instance().GetLeagueNameDictForCircuitToUnlock(league.ID);
    if (circuit.empty()) return QelLocalization::Get("!!MAP_LEAGUE_CLOSED");
    return FillText("!!LEAGUE_LOCKED_BODY", {{"target_circuit", circuit}});
}

/// A wrestler who can be recruited from one of the player's posters counts as well.
std::vector<WrestlerPtr> GetWrestlerListForEnterQuest() {
    const GRResourceData& resources = GRResourceData::Current();
    std::vector<WrestlerPtr> wrestlers(resources.GetWrestlers().begin(), resources.GetWrestlers().end());
    for (const PosterData* poster : PosterDataManager::Instance().GetDatabase()) {
        // `form` stays null for a poster that the player does not hold. The lambda reads through
        // it, so the test of `form` below has to come first.
        const WrestlerData* form = resources.GetPosterCount(poster) > 0 ? poster->WrestlerToRecruit : nullptr;
        const auto isSame = [form](const WrestlerPtr& wrestler) { return wrestler->Form->SSGroup == form->SSGroup; };
        // The search covers the wrestlers added by earlier posters too, so two posters of the same
        // SSGroup add one wrestler between them.
        if (form && std::ranges::none_of(wrestlers, isSame)) wrestlers.push_back(std::make_shared<WrestlerItem>(*form));
    }
    return wrestlers;
}

}  // namespace

void MapCylinderController::OpenCylinderMap(const QuestData* quest, int difficulty, const LeagueData* league) {
    // A league that is passed in wins over the quest's own. The message appears only when neither
    // gives one.
    if (quest && !league) league = quest->League;
    if (!league) {
        SimplePopupController::Instance()->ShowMessage("", "!!MAP_MISSING");
        return;
    }
    ScreenInfo info;
    info.Add("MenuType", MenuType::PVECylinderMap).Add("League", league);
    info.Add("TargetQuest", quest).Add("Difficulty", difficulty);
    // A map that replaces a closing one does not wait among the notices, where it would be dropped as a repeat.
    const Ref<UIScreen> oldMap = UIManager::Instance()->GetScreen(screenName);
    UIManager::Instance()->QueuePush(screenName, info, oldMap && oldMap->IsClosing());
}

bool MapCylinderController::IsOnTop() {
    const Ref<UIManager> screens = UIManager::Instance();
    const Ref<UIScreen> top = screens->TopScreen();
    return top && top->GetTemplateShortName() == screenName && !top->IsClosing() && screens->IsScreenTransitionIdle();
}

void MapCylinderController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, CylinderSpinScript, scenery, eventInfoScreen, strip, presentations, QuestNode, BossNode, QuestClickSound,
           QuestUnlockSound);
    ACTIONS(f, OnClickNode);
}

bool MapCylinderController::Populate(const LeagueData& league, int difficulty, const QuestData* target) {
    // This comes before the check of the layout, so that a league without a map leaves
    // CurrentLeague null. The screen reads that as the sign to close itself.
    CleanMap();
    // Every difficulty is played on the map of the normal one.
    const MapNodeTemplateData* layout = LeagueManager::GetLeagueMapTemplateData(league.ID, 0);
    if (!layout || !layout->HasLayout) return false;

    const Ref<MapPackage> package = MapPackage::Find(layout->BGTheme);
    shownDifficulty = difficulty;
    Campaign::SelectDifficulty(difficulty);
    CurrentLeague = &league;
    targetQuest = target;
    map = std::make_unique<LeagueMap>(*layout, difficulty);
    scenery->Build(*layout, *map, package);
    // The order matters from here on. The first quest is unlocked before the states are derived,
    // so that they take it into account, and the nodes are placed before the refresh, which walks
    // over their scripts.
    UnlockFirstQuest();
    PlaceNodes(package);
    RefreshMapVisualForAll();
    UpdateQuestLockTile();
    presentations->Start();
    // With no time passing, this puts everything in its place for the starting angle without
    // waiting for the next frame.
    ShowFrame(0);
    return true;
}

void MapCylinderController::Repopulate() {
    if (!map) return;
    if (presentations->FindNewWin()) {
        // A skip can be a first win too, in a league that has started anew. The map then selects the next quest.
        Populate(*CurrentLeague, shownDifficulty, nullptr);
        return;
    }
    // A screen above may have led to another difficulty.
    Campaign::SelectDifficulty(shownDifficulty);
    // A refresh resets the walk and the state of each node, which would disturb a presentation
    // that is under way.
    if (!presentations->IsRunning()) RefreshMapVisualForAll();
    // Selecting the same node again hands its newly derived state to the info tile.
    if (ClickedTile) Select(ClickedTile);
    presentations->Resume();
}

void MapCylinderController::CleanMap() {
    presentations->Stop();
    eventInfoScreen->CloseEventInfo();
    scenery->Clear();
    // The scripts hold plain pointers into the nodes of `map`, so they are let go before it is
    // destroyed.
    MapNodeScripts.clear();
    map.reset();
    CurrentLeague = nullptr;
}

void MapCylinderController::UnlockFirstQuest() {
    GRPVEProgressionData& progress = Campaign::Progress();
    // An empty map has no front node to read, and a locked league keeps even its first quest
    // closed.
    if (map->nodes.empty() || !progress.IsLeagueUnlocked(shownDifficulty, CurrentLeague)) return;
    const QuestData* first = map->nodes.front().quest;
    if (!progress.IsQuestUnlocked(shownDifficulty, first))
        progress.AddQuestToCompList(shownDifficulty, first, QuestStatus::neverPlayed);
    PlaySoundEffect(QuestUnlockSound);
}

void MapCylinderController::PlaceNodes(Ref<MapPackage> package) {
    CylinderSpin& spin = CylinderSpinScript->spin;
    // The range starts out empty and grows to the largest focus angle. If MinClamp is 0 and the
    // nodes focus at 10, 50 and 30, the map turns from 0 to 50; without nodes it cannot turn.
    spin.MaxClamp = spin.MinClamp;
    for (LeagueMap::Node& node : map->nodes) {
        const NodeRef script = (node.layout->IsBoss ? BossNode : QuestNode).Instantiate(scenery->GetObject());
        // The size before the push is the index that this script is about to get, which keeps
        // linearIndex equal to its place in MapNodeScripts.
        script->Populate(node, MapNodeScripts.size(), package->GetPathColor(node.layout->PathType));
        scenery->Add(script->GetObject(), node.ground);
        MapNodeScripts.push_back(script);
        spin.MaxClamp = std::max(spin.MaxClamp, node.GetAngleToFocus());
    }
    spin.SetAngle(spin.MinClamp);
}

void MapCylinderController::RefreshMapVisualForAll() {
    const GRPVEProgressionData& progress = Campaign::Progress();
    const std::vector<WrestlerPtr> roster = GetWrestlerListForEnterQuest();
    for (const NodeRef script : MapNodeScripts) {
        LeagueMap::Node& node = *script->MapNodeData;
        const QuestStatus* status = progress.FindQuest(shownDifficulty, node.quest);
        // A quest without a record passes no star count at all, which SetProgress can tell apart
        // from a count of zero.
        node.SetProgress(status ? std::optional(status->star) : std::nullopt, node.quest->CanFightThisMatch(roster));
        script->RefreshOverlay();
    }
    // This ends any partly lit road, so that the lights follow only the states just derived.
    scenery->ground->SetWalk(nullptr, 0);
    strip->ShowLeague(*CurrentLeague, shownDifficulty);
}

void MapCylinderController::UpdateQuestLockTile() {
    const bool isLocked = !Campaign::Progress().IsLeagueUnlocked(shownDifficulty, CurrentLeague);
    strip->SetQuestLockedTile(isLocked, DescribeLock(*CurrentLeague, shownDifficulty));
}

MapCylinderController::NodeRef MapCylinderController::GetQuestNode(std::string_view questId) const {
    const LeagueMap::Node* node = map ? map->FindQuest(questId) : nullptr;
    // The nodes lie in one block and the scripts follow their order, so the distance from the
    // first node is the script's index: a node at data() + 2 belongs to MapNodeScripts[2].
    return node ? MapNodeScripts[node - map->nodes.data()] : nullptr;
}

void MapCylinderController::OnClickQuestNode(NodeRef node, bool isAutoSelecting) {
    if (!IsOnTop()) return;
    const std::optional<IFightCards::Standing> card = Neighbour<IFightCards>().GetStanding(CurrentLeague->ID);
    // With a fight card whose nextUnlockedQuestIndex is 3, a player's click selects nothing, not
    // even node 3, while the map's own selection of node 3 goes through.
    const bool maySelect = !card || (isAutoSelecting && node->linearIndex == card->nextUnlockedQuestIndex);
    if (maySelect && node != ClickedTile) {
        Select(node);
        if (node->MapNodeData->ProgressionStatus != MapProgression::Locked) PlaySoundEffect(QuestClickSound);
    }
    // The map turns to the node even when the selection was refused or the node was selected
    // already.
    CylinderSpinScript->spin.MoveTo(node->MapNodeData->GetAngleToFocus());
}

void MapCylinderController::Select(NodeRef node) {
    // Selecting the current node again skips the deselection and only refreshes its info.
    if (ClickedTile && ClickedTile != node) ClickedTile->SetSelected(false);
    ClickedTile = node;
    node->SetSelected(true);
    eventInfoScreen->Init(*node->MapNodeData->quest, node->MapNodeData->ProgressionStatus);
}

bool MapCylinderController::ShowQuestInfo(std::string_view questId) {
    const NodeRef node = GetQuestNode(questId);
    if (node && !ClickedTile) OnClickQuestNode(node, false);
    // The answer is false for an unknown quest, when another node is selected, and when the click
    // above was refused, as it is below another screen or with a fight card.
    return node && node == ClickedTile;
}

void MapCylinderController::OnFrame() {
    if (map) ShowFrame(World::GetClock().GetRealFrameTime());
}

void MapCylinderController::ShowFrame(float seconds) {
    CylinderSpin& spin = CylinderSpinScript->spin;
    spin.Advance(seconds);
    const CylinderView view{scenery->GetRect().GetLocalRect(), spin.GetAngle()};
    // The second argument is how far the map has turned: angle 25 in a range from 0 to 50 gives
    // 0.5. The lower bound of 1 avoids a division by zero when the range is empty.
    scenery->Show(view, (view.angle - spin.MinClamp) / std::max(spin.MaxClamp - spin.MinClamp, 1.0f), seconds);
    for (const NodeRef node : MapNodeScripts)
        node->UpdateVisibility(view.IsQuestNodeVisible(node->MapNodeData->ground));
}
