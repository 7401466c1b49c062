#include "modes/pve/screens/ModeSelectPVEController.h"

#include "core/Neighbour.h"
#include "engine/routines/Waits.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Toggle.h"
#include "frontend/navigation/MenuScreens.h"
#include "modes/fightcards/IFightCards.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/screens/map/MapCylinderController.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tiles/ModeSelectTiles.h"
#include "profile/PlayerInfoScript.h"
#include "profile/SamplePlayer.h"
#include "services/segmentation/SegmentationEvents.h"
#include "social/feud/IFeud.h"
#include "tutorial/TutorialTargets.h"
#include "tutorial/rules/TutorialFunctions.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/Ramp.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

int GetChosenDifficulty() {
    return GRPlayerData::Current().SelectedDifficulty;
}

/// Each book of the main line is represented by its first league that has quests at the difficulty.
std::vector<const LeagueData*> GetFirstLeagueInEachBook(int difficulty) {
    std::vector<const LeagueData*> firsts;
    for (const LeagueData* league : LeagueDataManager::Instance().GetDatabase()) {
        const bool isFirst = std::ranges::count(firsts, league->BookID, &LeagueData::BookID) == 0;
        if (isFirst && league->IsBook() && !league->GetQuests(difficulty).empty()) firsts.push_back(league);
    }
    const ITutorial& tutorial = Neighbour<ITutorial>();
    const bool isTutorialOver = tutorial.IsFTUEComplete() || tutorial.IsTutorialComplete("Backstage4_Statement2");
    std::erase_if(firsts, [&](const LeagueData* league) {
        return league->QuestLine != QuestLineEnum::Main ||
               (isTutorialOver && league->ID == LeagueData::tutorialLeagueId);
    });
    return firsts;
}

ScreenInfo MakeModeSelectPVESample() {
    MakeSamplePlayer();
    const LeagueData* league = LeagueDataManager::Instance().GetLeagues(QuestLineEnum::Main).front();
    for (const QuestData* quest : league->GetQuests(0)) Campaign::Progress().AddQuestToCompList(0, quest, 2);
    return ScreenInfo();
}

void CenteringChapterTile(const TutorialArguments& arguments) {
    const auto screen = UIManager::Instance()->TopScreen().As<ModeSelectPVEController>();
    if (screen) screen->CenteringPanel(arguments.GetText());
}

TutorialTargets::Things FindCircuit(std::string_view leagueId) {
    const auto screen = UIManager::Instance()->GetScreen<ModeSelectPVEController>();
    const Ref<PVEEventTileScript> tile = screen ? screen->GetEventTile(leagueId) : nullptr;
    return tile ? TutorialTargets::Things{tile->GetObject()} : TutorialTargets::Things();
}

const TutorialActions modeSelectActions{{"CenteringChapterTile", CenteringChapterTile}};
const TutorialTargetKeywords modeSelectTargets{{"Circuit", FindCircuit}};

}  // namespace

SCREEN("frontEnd_battle_pve", ModeSelectPVEController, MakeModeSelectPVESample);
MENU(PVECircuitSelect, "frontEnd_battle_pve");
MENU(PVECircuitSelect_Missions, "frontEnd_battle_pve");

void ModeSelectPVEController::SetUnlockSequence(PendingUnlocks unlocks) {
    WorldService<PendingUnlocks>() = std::move(unlocks);
}

void ModeSelectPVEController::SetFocusLeague(const LeagueData& league) {
    if (const auto screen = UIManager::Instance()->GetScreen<ModeSelectPVEController>()) screen->focusLeague = &league;
}

void ModeSelectPVEController::ProceedToCylinderMap(const LeagueData& league, int difficulty, const QuestData* target) {
    Campaign::SelectDifficulty(difficulty);
    MapCylinderController::OpenCylinderMap(target, difficulty, &league);
}

void ModeSelectPVEController::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(f, scrollRect, scrollContent, difficultyGroupObj, emptyNotice, warGamesTile, difficultyToggles);
    FIELDS(f, eventTileTemplate, autoScrollDuration);
    ACTIONS(f, OnToggleDifficulty);
}

Routine ModeSelectPVEController::PushRoutine(ScreenInfo info) {
    mode = info.TryGet<Mode>("mode");
    focusLeague = info.TryGet<const LeagueData*>("focusLeague");
    screenTitle = mode == Mode::PVE ? "!!FIGHT_HUB_TOURS" : "!!CAMPAIGN_EVENTS_TITLE";
    BeginVisit();
    co_await UIScreen::PushRoutine(info);
}

void ModeSelectPVEController::OnFocus() {
    UIScreen::OnFocus();
    BeginVisit();
}

void ModeSelectPVEController::BeginVisit() {
    Populate();
    if (mode == Mode::LTE) Analytics::TriggerInterstitialForRemoteVars("trigger.interstitial_events");
}

void ModeSelectPVEController::Populate() {
    const QuestLineEnum line = mode == Mode::PVE ? QuestLineEnum::Main : QuestLineEnum::Event;
    if (!LeagueDifficulties::IsDifficultyOpen(GetChosenDifficulty(), line)) Campaign::SelectDifficulty(0);
    const std::vector<const LeagueData*> leagues =
        mode == Mode::PVE ? GetFirstLeagueInEachBook(GetChosenDifficulty())
                          : LeagueDataManager::Instance().GetActiveEvents(true, true, {line});
    for (int difficulty = 0; difficulty < std::ssize(difficultyToggles); ++difficulty)
        difficultyToggles[difficulty]->GetObject().SetActive(LeagueDifficulties::IsDifficultyOpen(difficulty, line));
    difficultyToggles.at(GetChosenDifficulty())->SetOnWithoutNotify(true);
    difficultyGroupObj->SetActive(mode == Mode::PVE || !leagues.empty());

    PopulateEventTiles(leagues);
    warGamesTile->SetActive(mode == Mode::LTE);
    if (mode == Mode::LTE) {
        PopulateFightCards();
        SortLTE();
    }
    const bool hasFeud = mode == Mode::LTE && Neighbour<IFeud>().HasFeud();
    emptyNotice->SetActive(leagues.empty() && fcTiles.empty() && !hasFeud);
    if (!focusLeague && mode == Mode::PVE) focusLeague = Campaign::FindFurthestLeague(GetChosenDifficulty());
    if (!focusLeague && !leagues.empty()) focusLeague = leagues.front();
    focusing.Stop();
    focusing = StartRoutine(FollowUp(std::exchange(WorldService<PendingUnlocks>(), {})));
}

void ModeSelectPVEController::PopulateEventTiles(const std::vector<const LeagueData*>& leagues) {
    while (eventTiles.size() < leagues.size()) {
        eventTiles.push_back(eventTileTemplate.Instantiate(scrollContent));
        eventTiles.back()->OnClickEvent.Connect(this, &ModeSelectPVEController::OnClickTile);
    }
    for (size_t index = 0; index < eventTiles.size(); ++index) {
        eventTiles[index]->GetObject().SetActive(index < leagues.size());
        if (index < leagues.size())
            eventTiles[index]->Populate(CircuitTileCell::GetStarProgress(*leagues[index], Campaign::Progress()));
    }
}

void ModeSelectPVEController::PopulateFightCards() {
    fcTiles = Neighbour<IFightCards>().ShowCardTiles(*scrollContent, false);
    for (const Ref<ModeSelectPVETile>& tile : fcTiles)
        tile->OnClickEvent.Connect(this, &ModeSelectPVEController::OnClickTile);
}

// At the same priority an event stands before a fight card.
void ModeSelectPVEController::SortLTE() {
    std::vector<Ref<ModeSelectPVETile>> tiles(eventTiles.begin(), eventTiles.end());
    tiles.insert(tiles.end(), fcTiles.begin(), fcTiles.end());
    std::ranges::stable_sort(tiles, {}, [](const auto& tile) { return tile->GetLeague()->Priority; });
    for (const Ref<ModeSelectPVETile>& tile : tiles) tile->GetObject().SetAsLastSibling();
}

void ModeSelectPVEController::OnToggleDifficulty(bool isOn) {
    const auto chosen =
        std::ranges::find_if(difficultyToggles, [](const Ref<Toggle>& toggle) { return toggle->IsOn(); });
    const int difficulty = static_cast<int>(chosen - difficultyToggles.begin());
    if (!isOn || difficulty == GetChosenDifficulty()) return;
    Campaign::SelectDifficulty(difficulty);
    if (mode == Mode::PVE) focusLeague = nullptr;
    Populate();
}

void ModeSelectPVEController::OnClickTile(Ref<ModeSelectPVETile> tile) {
    focusing.Stop();
    focusing = StartRoutine(FocusingOnTile(tile, false));
}

Ref<PVEEventTileScript> ModeSelectPVEController::GetEventTile(std::string_view id) const {
    const auto shows = [&](const auto& tile) { return tile->GetObject().IsActiveSelf() && tile->Holds(id); };
    const auto found = std::ranges::find_if(eventTiles, shows);
    return found == eventTiles.end() ? nullptr : *found;
}

bool ModeSelectPVEController::CenteringPanel(std::string_view id) {
    const Ref<PVEEventTileScript> tile = GetEventTile(id);
    if (!tile) return false;
    focusing.Stop();
    focusing = StartRoutine(FocusingOnTile(tile, true));
    return true;
}

Routine ModeSelectPVEController::OpenPVE(const LeagueData* league) {
    const Ref<PVEEventTileScript> tile = league ? GetEventTile(league->ID) : nullptr;
    if (!tile) co_return;
    focusing.Stop();
    co_await FocusingOnTile(tile, true);
    if (const Ref<PVEChapterTileScript> chapter = tile->GetChapter(league->ID)) chapter->OnClickTile();
}

bool ModeSelectPVEController::EnterFightCard(std::string_view leagueId) {
    const auto found =
        std::ranges::find_if(fcTiles, [&](const auto& tile) { return tile->GetLeague()->ID == leagueId; });
    if (found != fcTiles.end()) (*found)->OnClickTile();
    return found != fcTiles.end();
}

Routine ModeSelectPVEController::FollowUp(PendingUnlocks unlocks) {
    const Ref<PVEEventTileScript> harderBook = GetEventTile(unlocks.difficultyLeagueId);
    const Ref<PVEEventTileScript> newBook = GetEventTile(unlocks.bookId);
    const Ref<PVEEventTileScript> bookOfChapter = GetEventTile(unlocks.leagueId);
    const Ref<PVEChapterTileScript> newChapter = bookOfChapter ? bookOfChapter->GetChapter(unlocks.leagueId) : nullptr;
    if (!harderBook && !newBook && !newChapter) {
        const Ref<PVEEventTileScript> focused = focusLeague ? GetEventTile(focusLeague->ID) : nullptr;
        co_await FocusingOnTile(focused, true);
        co_return;
    }

    // What has opened looks locked until its turn. No tap may end the presentation before that.
    const InputLock::Hold lock;
    if (newBook) newBook->SetLocked(true);
    if (newChapter) newChapter->SetLocked(true);
    co_await NextFrame();
    co_await Until([this] { return !introTween || !introTween->IsPlaying(); });
    if (const Ref<PVEChapterTileScript> chapter =
            harderBook ? harderBook->GetChapter(unlocks.difficultyLeagueId) : nullptr) {
        co_await FocusingOnTile(harderBook, true);
        co_await chapter->PlayUnlockHardTween(unlocks.difficulty);
    }
    if (newBook) {
        co_await FocusingOnTile(newBook, false);
        co_await newBook->PlayUnlockTween();
        co_await FocusingOnTile(newBook, true);
    }
    if (newChapter) {
        co_await FocusingOnTile(bookOfChapter, true);
        co_await newChapter->PlayUnlockTween();
    }
}

Routine ModeSelectPVEController::FocusingOnTile(Ref<ModeSelectPVETile> tile, bool unfolds) {
    if (!tile) co_return;
    focusLeague = tile->GetLeague();
    const Ref<PVEEventTileScript> book = tile.As<PVEEventTileScript>();
    for (size_t index = 0; index < eventTiles.size(); ++index) {
        const Ref<PVEEventTileScript> other = eventTiles[index];
        if (other == book && !unfolds) continue;
        // A tile that is still moving would refuse.
        while (other->IsTweening()) co_await NextFrame();
        other->SetExpandCollapse(other == book);
    }
    co_await ScrollTo(tile);
    co_await Until([book] { return !book || !book->IsTweening(); });
}

// The tiles above are still folding meanwhile, so the goal is measured anew in each frame.
Routine ModeSelectPVEController::ScrollTo(Ref<ModeSelectPVETile> tile) {
    const float start = scrollRect->GetOffset().y;
    const auto step = [this, tile, start](float fraction) {
        if (!tile || scrollRect->IsDragging()) return;
        const RectTransform& rect = tile->GetRect();
        const float top = -rect.GetOffsetMax().y;
        const float goal = std::clamp(top, 0.0f, std::max(scrollRect->GetRange().y, 0.0f));
        scrollRect->SetOffset({0, std::lerp(start, goal, glm::smoothstep(0.0f, 1.0f, fraction))});
    };
    const Callback<float> apply(this, step);
    co_await Ramp(0, 1, autoScrollDuration, apply);
}
