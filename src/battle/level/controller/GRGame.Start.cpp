// From the first frame of the battle scene to the player's first move.

#include "battle/level/controller/GRGame.h"
#include "app/session/SessionEvents.h"
#include "battle/board/tables/LevelData.h"
#include "battle/board/view/BoardView.h"
#include "battle/controller/BattleEvents.h"
#include "battle/level/LevelBoards.h"
#include "battle/level/PracticeBoard.h"
#include "battle/level/controller/BoosterSupply.h"
#include "battle/level/controller/LevelReporter.h"
#include "battle/level/controller/StartHandshake.h"
#include "battle/level/controller/TrialCharacter.h"
#include "battle/level/hud/wrestler/BattleCharacterController.h"
#include "battle/level/rules/LevelRun.h"
#include "battle/level/rules/tables/PowerData.h"
#include "core/util/QelRandom.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "frontend/loading/LoadingScreenController.h"
#include "frontend/loading/ScreenFades.h"
#include "frontend/loading/SlideShowController.h"
#include "frontend/navigation/TopMenuController.h"
#include "modes/events/ILiveEvents.h"
#include "modes/events/IWinStreak.h"
#include "net/api/YKMultiplayer.h"
#include "profile/PlayerInfoScript.h"
#include "profile/inventory/ConsumableAmounts.h"
#include "resources/audio/QelMusicController.h"
#include "resources/bundles/BattleIconPreloader.h"
#include "services/platform/IAdverts.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/WrestlerData.h"
#include "ui/framework/notices/UIScreenNoticeNode.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/scenes/Homecoming.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"

namespace {

constexpr int battlePlayList = 1;

// A loading screen ends its own tips, but a battle that was loaded directly has only the tips over it.
void Uncover() {
    ScreenFadeController::Instance()->HideBlackFade();
    if (LoadingScreenController::Instance()) return LoadingScreenController::HideWaitIndicator();
    SlideShowController::Stop();
}

void LeaveWithMessage(std::string body) {
    SimplePopupController::Instance()->ShowServerErrorMessage("!!SERVER_ERROR", std::move(body),
                                                              GRGame::LoadFrontEndScene);
}

void AskToRetry(Completion retry) {
    SimplePopupController::Instance()->ShowPrompt({.title = "!!WARNING_CONNECTIONERROR",
                                                   .body = "!!LEVEL_START_TIMED_OUT",
                                                   .positiveCallback = retry,
                                                   .negativeCallback = [retry] { retry.Fail(); },
                                                   .buttonText = "!!BUTTON_RETRY",
                                                   .noButtonText = "!!BUTTON_RETURN",
                                                   .priority = PopupPriority::ServerError});
}

// A level that is tried again keeps the choice of the last one, but a booster may have run out since.
StartLevelRequest MakeStartRequest(const LevelData& level, const WrestlerItem* wrestler) {
    GRResourceData& inventory = GRResourceData::Current();
    std::erase_if(inventory.SelectedPreMatchConsumabelIDs,
                  [](const std::string& id) { return ConsumableAmounts::GetConsumableBoostAmount(id) < 1; });
    return {.posterId = wrestler ? wrestler->Form->Name() : "",
            .levelId = level.ID,
            .autoConsumableIds = inventory.SelectedPreMatchConsumabelIDs,
            .consumableIds = ConsumableAmounts::GetAvailableInMatchConsumableIDs(true, true),
            .trialOffers = inventory.TryBeforeYouBuyTrialOffers};
}

const PowerData* FindPower(const WrestlerItem* wrestler) {
    return wrestler ? PowerDataManager::Instance().GetData(wrestler->Form->PowerID, AllowNull) : nullptr;
}

Routine WaitUntilNoScreenIsOpen() {
    const Ref<UIManager> screens = UIManager::Instance();
    while (screens->GetScreenCount() > 0 || !screens->IsScreenTransitionIdle()) co_await NextFrame();
}

}  // namespace

Routine GRGame::Start() {
    gameState = GameState::Init;
    co_await Until([] { return PlayerInfoScript::IsReady(); });
    Analytics::SetBattleLoadingStart();
    Analytics::TrackLevelLoad("true_game_state_init");

    gameState = GameState::LoadingLevel;
    if (!SetUpLevel()) co_return;

    gameState = GameState::WaitForLevelLoad;
    const RoutineHandle pictures = StartRoutine(LoadPictures());
    if (!PracticeBoard::IsChosen()) {
        co_await AskServer();
        if (handshake->GetState() != StartHandshake::State::Accepted) co_return;
    }
    co_await EndOf(pictures);
    Analytics::TrackLevelLoad("level_loaded");
    Neighbour<IAdverts>().LoadRewardedVideo("DesperateBuy");
    co_await Introduce();
}

// The board is read before the server is asked, so one that cannot be played costs no heart.
bool GRGame::SetUpLevel() {
    Analytics::TrackLevelLoad("load_level_start");
    GameStateData& pending = GameStateData::Current();
    GRResourceData& inventory = GRResourceData::Current();
    pending.Kind.reset();
    Homecoming::Set({ReturnLocation::MainMenu});
    inventory.UpdateLastCurrencies(false);
    wrestler = inventory.GetCurrentWrestler();
    try {
        // What stands in for a board that is missing is never active.
        if (!view->GetObject().IsActiveInHierarchy()) Throw("It has no board");
        if (PracticeBoard::IsChosen()) pending.SetCurrentLevelData(PracticeBoard::GetLevel().LevelIndex);
        levelData = pending.CurrentLevelData;
        if (!levelData) {
            Uncover();
            GameOver_NoMoreLevels();
            return false;
        }
        run = std::make_shared<LevelRun>(
            LevelSetup{.board = LevelBoards::Load(*levelData),
                       .seed = QelRandom::DrawGameSeed(),
                       .level = levelData,
                       .power = FindPower(wrestler.get()),
                       .payForBooster = PracticeBoard::IsChosen() ? Boosters::Payment() : BoosterSupply::Pay,
                       .isNeedlessDrop = BoosterSupply::IsNeedlessDrop});
    } catch (const std::exception& error) {
        Log::Error("The level cannot be played: {}", error.what());
        LeaveWithMessage("!!LEVEL_UNREADABLE");
        return false;
    }
    run->game.changed.Connect(this, &GRGame::TrackBoardAction);
    run->boosters.used.Connect(this, [this](const Booster& booster, CellIndex, float) {
        Analytics::TrackBoost(booster.id, Analytics::BoostTrackingType::Use, GetMovesLeft());
        Analytics::TrackBattleAction("use boost");
        Neighbour<ITutorial>().AdvanceTutorialState("battle");
    });
    if (!PracticeBoard::IsChosen()) Neighbour<ILiveEvents>().FollowLevel(*run, wrestler ? wrestler->Form->ID : "");
    return true;
}

Routine GRGame::AskServer() {
    HeartUseDisabled = TrialCharacter::IsLent();
    hasTakenHeart = !HeartUseDisabled && !TopMenuController::IsInfiniteHeartsActive();
    handshake = std::make_shared<StartHandshake>(MakeStartRequest(*levelData, wrestler.get()));
    Analytics::TrackLevelLoad("get_health_packs_start");
    co_await handshake->Run();
    while (handshake->GetState() == StartHandshake::State::TimedOut) {
        Outcome choice = Outcome::Dropped;
        co_await Answer(AskToRetry, &choice);
        if (choice != Outcome::Done) {
            LoadFrontEndScene();
            co_return;
        }
        co_await handshake->Run();
    }
    Analytics::TrackLevelLoad("get_health_packs_end");
    if (handshake->GetState() == StartHandshake::State::Refused) OnStartRefused(handshake->GetErrorCode());
}

void GRGame::OnStartRefused(int errorCode) {
    GRResourceData::Current().SelectedPreMatchConsumabelIDs.clear();
    if (errorCode == ErrorCode::LevelTooLow) LevelReporter::FetchLevel();
    const bool lacksHeart = errorCode == ErrorCode::TooLittleCurrency && GRResourceData::Current().HealthPack() < 1;
    LeaveWithMessage(lacksHeart ? "!!LEVEL_NO_HEART" : YKMultiplayer::DescribeRefusal(errorCode));
}

Routine GRGame::LoadPictures() {
    const Ref<BattleIconPreloader> icons = BattleIconPreloader::Instance();
    icons->Clear();
    std::vector<std::string> paths;
    for (int index = 0; index < run->drops.GetSpawnItemCount(); ++index)
        icons->CacheRewardEntrySprite(paths.emplace_back(run->drops.GetReward(index)->GetIconPath()));

    co_await BattleCharacterController::Instance()->LoadCharacterModel(wrestler.get());
    Analytics::TrackLevelLoad("character_model_loaded");

    co_await Until([icons] { return !icons->IsLoading(); });
    for (const std::string& path : paths) view->itemPictures.push_back(icons->GetCachedRewardEntrySprite(path));
}

Routine GRGame::Introduce() {
    Uncover();
    QelMusicController::Instance()->StartPlayListMusic(battlePlayList, false);
    view->Show(run->ShareGame());
    Analytics::TrackLevelLoad("puzzle_started");
    gameState = GameState::Waiting;
    while (run->GetPhase() != LevelPhase::Waiting || !view->IsSettled()) co_await NextFrame();

    gameState = GameState::PrePuzzleUI;
    co_await Answer(
        [](Completion closed) { UIScreenNoticeNode::CreateUIScreenNotice("battle_prepuzzle_popup", {}, closed); });

    gameState = GameState::Tutorial;
    if (GameStateData::Current().CurrentPuzzleMode != PuzzleMode::ToC)
        Neighbour<ITutorial>().TipEvent("Level", levelData->LevelIndex);
    co_await WaitUntilNoScreenIsOpen();

    gameState = GameState::Turn;
    run->Begin(TakePreGameBoosts());
    while (run->GetPhase() == LevelPhase::PreGamePowerups) co_await NextFrame();
    Analytics::TrackBattleStart();
    Neighbour<ITutorial>().ResetBlockCompletionForRepeat();
    Neighbour<ITutorial>().CheckTrigger("battle");
}

PreGameBoosts GRGame::TakePreGameBoosts() {
    if (PracticeBoard::IsChosen()) return {};
    const std::vector<std::string> boostIds = GRResourceData::Current().SelectedPreMatchConsumabelIDs;
    // They are paid for, so they also act if they cannot be presented.
    Guarded(this, "Presenting boosters", [&] {
        if (!boostIds.empty())
            UIManager::Instance()->QueuePush("battle_preboost", ScreenInfo().Add("boostIds", boostIds));
    });

    const IWinStreak::WinStreak streak =
        Neighbour<IWinStreak>().GetRunningWinStreak().value_or(IWinStreak::WinStreak());
    WinStreakAtStartOfLevel = streak.totalWins;
    return {.boosters = BoosterSupply::TakePreGameBoosters(),
            // A trial has a full power anyway, so it leaves the bonus of a watched video for the next level.
            .startsCharged = TrialCharacter::IsLent() || Neighbour<IAdverts>().TakePowerBonus(),
            .winStreakGems = std::string(streak.tierBoosts)};
}
