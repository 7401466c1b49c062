#include "battle/fight/controller/FightController.h"

#include "battle/controller/BattleEvents.h"
#include "battle/fight/controller/BattleServerController.h"
#include "battle/fight/controller/DefeatAdvice.h"
#include "battle/fight/controller/PendingFight.h"
#include "battle/fight/hud/FightShow.h"
#include "battle/fight/rules/FightDirector.h"
#include "battle/fight/rules/FightSetup.h"
#include "battle/fight/rules/RevivalOffer.h"
#include "battle/fight/scene/WrestlerFightController.h"
#include "battle/fight/screens/PostMatchUtils.h"
#include "core/params/MiscParams.h"
#include "core/time/ServerClock.h"
#include "engine/base/Guard.h"
#include "engine/routines/PlayersAnswer.h"
#include "engine/scene/World.h"
#include "engine/storage/Preferences.h"
#include "engine/templates/Fields.h"
#include "frontend/loading/LoadingScreenController.h"
#include "frontend/loading/ScreenFades.h"
#include "loot/RewardManager.h"
#include "profile/PlayerInfoScript.h"
#include "profile/account/OfPlayer.h"
#include "resources/audio/QelMusicController.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/UIManager.h"

COMPONENT(FightController);

namespace {

using enum PlayerType;

constexpr int battlePlayList = 1;
constexpr std::string_view pauseMenu = "battle_pause_popup";

Routine Uncover(Completion uncovered) {
    ScreenFadeController::Instance()->HideBlackFade();
    while (LoadingScreenController::Instance()) {
        LoadingScreenController::HideWaitIndicator();
        co_await NextFrame();
    }
    uncovered.Done();
}

/// The player sees each opponent's whole entrance once a day.
FightShow::Options::Entrance ChooseEntrance(const PlayerState& opponent) {
    const std::string key = OfPlayer("EntranceSeen_" + opponent.Wrestler->Form->SSGroupID);
    const std::string today = QZUtils::ToIsoText(floor<std::chrono::days>(QZUtils::ServerTimeUtc()));
    const bool wasSeen = Preferences::GetString(key) == today;
    Preferences::SetString(key, today);
    return wasSeen ? FightShow::Options::Entrance::Brief : FightShow::Options::Entrance::Full;
}

bool IsAnyScreenOpen() {
    const Ref<UIManager> screens = UIManager::Instance();
    return screens->GetScreenCount() > 0 || !screens->IsScreenTransitionIdle();
}

RevivalOffer MakeRevivalOffer(const FightState& fight) {
    const TeamInfo& users = fight.teams.Get(User);
    const int xp = RevivalOffer::GetXP(GameStateData::Current().GetKind().GetXP(),
                                       GRResourceData::GetTotalTalentOfWrestlersOnTeam(true),
                                       GRResourceData::GetTotalTalentOfWrestlersOnTeam(false));
    return {.cost = MiscParams::GetResurrectionCost(users.players.front()->Wrestler->Form->Rarity, fight.Continues),
            .xp = xp,
            .lootCount = RewardManager::GetLootCount(fight.teams)};
}

}  // namespace

Event<FightDirector&>& FightController::OnFightMade() {
    return WorldService<Event<FightDirector&>>();
}

void FightController::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, show);
}

void FightController::OnFirstFrame() {
    StartRoutine(Lead());
}

void FightController::OnFrame() {
    if (director) director->Update();
}

// A fight lasts as long as the player likes, so the wait for its end is no `Until`, which would tell the log.
Routine FightController::Lead() {
    co_await Until([] { return PlayerInfoScript::IsReady(); });
    Analytics::SetBattleLoadingStart();
    if (!SetUp()) co_return;
    QelMusicController::Instance()->StartPlayListMusic(battlePlayList, false);
    Analytics::TrackBattleStart();
    while (!director->IsOver()) co_await NextFrame();
    Report();
}

bool FightController::SetUp() {
    try {
        // What stands in for a stage or board that is missing is never active.
        if (!show->GetObject().IsActiveInHierarchy() || !show->HasBoard()) Throw("It has no stage");
        director = std::make_shared<FightDirector>(PendingFight::MakeSetup());
    } catch (const std::exception& error) {
        Log::Error("The fight cannot be staged: {}", error.what());
        StartRoutine(Uncover({}));
        SimplePopupController::Instance()->ShowServerErrorMessage(
            "!!ERROR_MATCH_START", "!!FIGHT_UNREADABLE", [] { SceneFlowManager::Instance()->LoadFrontEndScene(); });
        return false;
    }
    OnFightMade().Raise(*director);
    show->pauseTapped.Connect(this, &FightController::OnClickSettingsButton);
    show->teamTapped.Connect(this, &FightController::ShowDeployPopup);
    show->revivalOffered.Connect(this, &FightController::OnRevivalOffered);
    show->decided.Connect(this, &FightController::OnDecided);

    const MatchKind::Scenery scenery = GameStateData::Current().GetKind().GetScenery();
    show->Begin(director, {.arena = scenery.arena,
                           .screenPicture = scenery.screenPicture,
                           .entrance = ChooseEntrance(director->GetActive(Opponent)),
                           .isForTitle = scenery.isForTitle,
                           .canPause = !GameStateData::Current().IsInTutorialQuest(),
                           .uncover = {this, [this](Completion uncovered) { StartRoutine(Uncover(uncovered)); }}});
    return true;
}

bool FightController::HasBegun() const {
    if (!director || director->GetState().gameState == GameState::Intro) return false;
    return director->GetWave().wave > 0 || director->GetState().gameState != GameState::WrestlerEntrance;
}

void FightController::GiveUp() {
    director->GiveUp();
}

std::string FightController::GetCurrentWrestlerName() const {
    return director ? director->GetActive(director->GetCurrentSide()).Wrestler->Form->Name() : "";
}

Usefulness FightController::IsUsefulInBattle(const ConsumableData& consumable) const {
    return director ? director->IsUsefulInBattle(consumable) : Usefulness();
}

bool FightController::IsPauseMenuOpen() const {
    return UIManager::Instance()->IsOpen(pauseMenu);
}

void FightController::OnClickSettingsButton() {
    if (!HasBegun() || isDecided || director->GetPrompt() == FightPrompt::Revival || IsAnyScreenOpen()) return;
    if (!GameStateData::Current().IsInTutorialQuest()) UIManager::Instance()->QueuePush(pauseMenu);
}

void FightController::ShowDeployPopup(PlayerType side) {
    if (!IsAnyScreenOpen())
        UIManager::Instance()->QueuePush("battle_deploy", ScreenInfo().Add("Fight", director).Add("playerType", side));
}

void FightController::OnRevivalOffered() {
    StartRoutine(OfferRevival());
}

Routine FightController::OfferRevival() {
    ClosePopups();
    co_await Until([] { return !IsAnyScreenOpen(); });
    const FightState& fight = director->GetState();
    Outcome outcome = Outcome::Dropped;
    // An offer that cannot be shown counts as declined, or the fight would wait for ever.
    const auto ask = [&](Completion accepted) {
        Guarded(this, "Offering a revival", [&] {
            UIManager::Instance()->QueuePush("battle_resurrection_popup",
                                             ScreenInfo()
                                                 .Add("Offer", MakeRevivalOffer(fight))
                                                 .Add("Wrestler", fight.GetRevivable().Wrestler)
                                                 .Add("Accepted", accepted));
        });
    };
    if (!isDecided) co_await PlayersAnswer(ask, &outcome);
    if (outcome == Outcome::Done)
        co_await Answer([&](Completion paid) { BattleServerController::PayForResurrection(fight, paid); }, &outcome);
    outcome == Outcome::Done ? director->Revive() : director->DeclineRevival();
}

void FightController::OnDecided(const EndRecord&) {
    isDecided = true;
    ClosePopups();
}

// A push that is still on its way would open over the result.
void FightController::ClosePopups() {
    const Ref<UIManager> screens = UIManager::Instance();
    screens->ForceClearQueue();
    screens->QueuePopToClearStack();
}

void FightController::Report() const {
    const FightState& fight = director->GetState();
    const bool win = fight.gameEndType == GameEndType::win;
    std::vector<int> healths;
    for (const auto& player : fight.teams.Get(User).players) healths.push_back(player->HP);
    QelMusicController::Instance()->PlayVictoryMusic(win);
    if (!win) PostMatchUtils::Result().advice = GetDefeatAdvice(*director);
    BattleServerController::OnMatchOver(fight, {.winorlose = win,
                                                .starCount = RewardManager::GetStarCount(win, healths),
                                                .pinCount = director->GetPinsSuffered(Opponent),
                                                .pinnedCount = director->GetPinsSuffered(User)});
}
