// From the last move of a level to its result, and the way back into it with bought moves.

#include "battle/level/controller/GRGame.h"
#include "battle/board/tables/LevelData.h"
#include "battle/board/view/BoardView.h"
#include "battle/controller/BattleEvents.h"
#include "battle/level/PracticeBoard.h"
#include "battle/level/controller/LevelReport.h"
#include "battle/level/controller/LevelReporter.h"
#include "battle/level/controller/StartHandshake.h"
#include "battle/level/controller/TrialCharacter.h"
#include "battle/level/hud/goals/BattleGoalPanel.h"
#include "battle/level/rules/LevelRun.h"
#include "battle/level/screens/PostMatchSimpleVictoryController.h"
#include "battle/level/screens/ShardCapture.h"
#include "core/params/MiscParams.h"
#include "core/text/QelLocalization.h"
#include "engine/base/Log.h"
#include "engine/routines/PlayersAnswer.h"
#include "engine/scene/World.h"
#include "modes/events/IAchievements.h"
#include "net/api/YKWaitIndicator.h"
#include "net/transport/QZServerOp.h"
#include "profile/EconomyEvents.h"
#include "profile/PlayerInfoScript.h"
#include "store/tables/ItemParams.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/WrestlerData.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/notices/UIScreenNoticeNode.h"
#include "ui/framework/screens/UIManager.h"

namespace {

/// The victory screen waits so long for the server before it lets the player go on without the prizes.
constexpr double secondsOfPatience = 5;

bool IsToC() {
    return GameStateData::Current().CurrentPuzzleMode == PuzzleMode::ToC;
}

/// The way on leads through this screen, so without it the player goes home.
void OpenOrGoHome(std::string_view screen, const ScreenInfo& info = {}) {
    try {
        UIManager::Instance()->QueuePush(screen, info);
    } catch (const std::exception& error) {
        Log::Error("The level ends without {}: {}", screen, error.what());
        GRGame::LoadFrontEndScene();
    }
}

/// Whether the level editor was trying the board out. It then says how the level ended.
bool EndTrial(LevelPhase phase) {
    const PracticeBoard::Trial* trial = PracticeBoard::GetTrial();
    if (trial) trial->ended(phase);
    return trial != nullptr;
}

Routine ShowSummary(ScreenInfo info) {
    info.Add("infoAutoClose", true);
    co_await Answer([&info](Completion closed) {
        UIScreenNoticeNode::CreateUIScreenNotice("battle_postpuzzle_popup", info, closed);
    });
}

}  // namespace

void GRGame::FollowRun() {
    const LevelPhase phase = run->GetPhase();
    if (phase == LevelPhase::Won) leading = StartRoutine(Win());
    if (phase == LevelPhase::OutOfMoves || phase == LevelPhase::Stuck) leading = StartRoutine(Lose());
}

// The player may keep a screen open for any time, so this is no `Until`, which would tell the log.
Routine GRGame::WaitUntilBoardRests() {
    while (view->isPaused || !view->IsSettled() || BattleGoalPanel::Instance()->AreObjectiveIconsBusy())
        co_await NextFrame();
}

// The win is on the disk before anything celebrates it. The bonus stage can only add stars to that report.
Routine GRGame::Win() {
    gameEndType = GameEndType::win;
    gameState = GameState::Won_Wait;
    if (handshake) {
        LevelReporter::Keep(MakeReport());
        AdvanceLevel();
    }
    co_await WaitUntilBoardRests();

    gameState = GameState::Won;
    co_await ShowSummary(ScreenInfo());

    // What the bonus stage drops no longer counts.
    BattleGoalPanel::Instance()->SetEnabled(false);
    gameState = GameState::BonusStage;
    run->bonusStage.Start();
    while (run->GetPhase() != LevelPhase::Finished) co_await NextFrame();
    co_await WaitUntilBoardRests();

    gameState = GameState::GameOver;
    if (EndTrial(run->GetPhase())) co_return;
    OpenOrGoHome(PostMatchSimpleVictoryController::name, ScreenInfo()
                                                             .Add("Score", run->game.GetBoard().GetScore())
                                                             .Add("Level", GetLevelIndex())
                                                             .Add("IsToC", IsToC() ? 1 : 0)
                                                             .Add("Stars", GetStarsToReward()));
    co_await ReportEnd();
}

Routine GRGame::Lose() {
    gameEndType = GameEndType::lose;
    gameState = GameState::Lost;
    co_await WaitUntilBoardRests();

    gameState = GameState::GameOver;
    if (EndTrial(run->GetPhase())) co_return;
    if (run->GetPhase() == LevelPhase::OutOfMoves) {
        OpenOrGoHome("OutOfMoves");
        co_return;
    }
    const ScreenInfo info = ScreenInfo().Add("infoText", QelLocalization::Get("!!BATTLE_NO_MOVES_POSSIBLE"));
    co_await ShowSummary(info);
    UpdateServerWithEndLevelLoss(GameEndType::none);
}

void GRGame::UpdateServerWithEndLevelLoss(GameEndType endingType) {
    if (!IsInBattle() || Won() || isEndReported) return;
    if (endingType != GameEndType::none) gameEndType = endingType;
    if (gameEndType == GameEndType::none) gameEndType = GameEndType::quit;
    gameState = GameState::GameOver;
    run->Stop();
    StartRoutine(ReportEnd());
    leading.Stop();
    leading = StartRoutine(ShowDefeat());
}

// The heart went when the level began, so unless shards were kept, the defeat has nothing to hear from the server.
Routine GRGame::ShowDefeat() {
    co_await NextFrame();
    co_await Until([] { return UIManager::Instance()->IsScreenTransitionIdle(); });
    if (handshake && !run->GetCollectedSpawnsEarned(false).empty()) co_await RevealKeptShards();
    if (gameEndType == GameEndType::restart) {
        ProceedToNextLevelPreMatch(false);
    } else if (const PracticeBoard::Trial* trial = PracticeBoard::GetTrial()) {
        trial->left();
    } else {
        OpenOrGoHome("battle_postmatch_simple_defeat", ScreenInfo().Add("replenish_hearts", false));
    }
}

Routine GRGame::RevealKeptShards() {
    {
        const InputLock::Hold lock;
        const Hold wait = YKWaitIndicator::Instance()->Show();
        const double deadline = World::GetClock().GetRealTime() + secondsOfPatience;
        co_await Until([&] { return rewards || World::GetClock().GetRealTime() > deadline; });
    }
    if (!rewards || rewards->shards.empty()) co_return;
    co_await PlayersAnswer([this](Completion closed) {
        UIScreenNoticeNode::CreateUIScreenNotice("battle_shardcapture", ShardCapture::MakeInfo(rewards->shards),
                                                 std::move(closed));
    });
}

void GRGame::BuyLevelMoves(bool usedIAP, Completion continued) {
    if (!run || run->GetPhase() != LevelPhase::OutOfMoves || buyingMoves.IsActive()) return continued.Fail();
    buyingMoves = StartRoutine(PayForMoves(usedIAP, std::move(continued)));
}

Routine GRGame::PayForMoves(bool usedIAP, Completion continued) {
    int moves = MiscParams::BuyMoveValue();
    if (handshake) {
        const auto op = MakeOp(BuyLevelMovesRequest{GRPlayerData::Current().currentLevel});
        co_await op->SendAndBlock();
        if (!op->succeeded || !op->reply.isBought) {
            continued.Fail();
            co_return;
        }
        if (op->reply.moves > 0) moves = op->reply.moves;
    }
    const BuyMoveBonusEntry bonus = ItemParams::GetBuyMoveCost(Continues).bonusItems;
    Analytics::TrackEventBattleContinue(Continues + 1, Continues, usedIAP,
                                        GRResourceData::Current().OnGoingTransactionID);
    Analytics::TrackBattleAction("continue");
    ++Continues;
    ContinueGame(moves, bonus);
    continued.Done();
}

void GRGame::ContinueGame(int moves, const BuyMoveBonusEntry& bonus) {
    gameEndType = GameEndType::none;
    gameState = GameState::Turn;
    run->ContinueGame(moves, bonus);
}

// The server's answer confirms a regular level, but the player need not wait for it to go on.
void GRGame::AdvanceLevel() {
    GRPlayerData& account = GRPlayerData::Current();
    if (IsToC()) {
        GRPlayerData::SetCurrentToCLevel(GRPlayerData::currentToCLevel() + 1);
    } else {
        account.currentLevel = levelData->LevelIndex + 1;
        account.SetTimeForLevelUp();
    }
    account.Trackers.AccumulateExperience("PowerPieces", run->game.GetBlastTallies().GetPowerUsedCount());
    Neighbour<IAchievements>().SetAchievement(AchievementConditionType::Player_Level, account.currentLevel);
    PlayerInfoScript::SaveGR();
    Analytics::ForceUpdateUserAttributeForRemoteVars();
}

EndLevelRequest GRGame::MakeReport() const {
    return {.attemptId = handshake->GetAttemptId(),
            .posterId = GetCurrentWrestlerName(),
            .wrestlerId = wrestler ? wrestler->Form->ID : "",
            .levelId = levelData->ID,
            .stars = GetStarsToReward(),
            .win = Won() ? 1 : 0,
            .collectedSpawns = run->GetCollectedSpawnsEarned(Won()),
            .playDetails = LevelReport::GetPlayDetails(*run),
            .trialOffers = GRResourceData::Current().TryBeforeYouBuyTrialOffers};
}

Routine GRGame::ReportEnd() {
    isEndReported = true;
    Analytics::TrackBattleComplete(Won(), GetStarsToReward(), 0);
    if (!handshake) {
        OnReportAnswered({});
        co_return;
    }
    GRResourceData::Current().TrackCurrentShardAmounts();
    LevelReporter::Keep(MakeReport());
    TrialCharacter::GiveBack(true);

    const Ref<LevelReporter> reporter = LevelReporter::Instance();
    reporter->answered.Connect(this, &GRGame::OnReportAnswered);
    reporter->refused.Connect(this, &GRGame::OnReportRefused);
    const Completion delivered([](Outcome) {});
    reporter->Deliver(delivered);
    const double deadline = World::GetClock().GetRealTime() + secondsOfPatience;
    co_await Until([&] { return !delivered.IsPending() || World::GetClock().GetRealTime() > deadline; });
    if (Won() && !rewards) PostMatchSimpleVictoryController::ShowPending();
}

void GRGame::OnReportAnswered(const LevelEndedMessage& answer) {
    rewards = std::make_shared<const LevelRewards>(LevelReport::SortRewards(answer));
    if (Won()) PostMatchSimpleVictoryController::SetRewardInfo(*rewards);
}

void GRGame::OnReportRefused(int errorCode) {
    if (errorCode == ErrorCode::TrialRefused) return LoadFrontEndScene();
    OnReportAnswered({});
}
