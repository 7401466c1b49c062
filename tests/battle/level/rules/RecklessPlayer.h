#pragma once

#include <gtest/gtest.h>

#include <fmt/core.h>

#include "battle/level/rules/BuyMoveBonusEntry.h"
#include "battle/level/rules/LevelRun.h"
#include "battle/level/rules/tables/PowerupData.h"

/// Plays a level by trying everything at random moments, whether it is allowed just then or not. He also stands in
/// for the server, which answers a payment late, refuses it, or loses it. All that he does follows from the seed.
class RecklessPlayer : public Object {
public:
    /// What must not change the game.
    struct Viewing {
        int ticksPerFrame;
        bool skipsBonusStage;
    };

    LevelRun run;
    int movesMade = 0;
    int paymentsDone = 0;
    int boostersSeen = 0;
    /// Every change of the board with its time, and every phase.
    std::string record;
    std::string phases;

    RecklessPlayer(LevelSetup setup, Viewing viewing)
        : run(WithPayment(setup)), random(setup.seed + 1), viewing(viewing) {
        run.game.changed.Connect(this, [this](const BoardChange& change) {
            record +=
                fmt::format("{} {} {} {} {}\n", change.time, int(change.kind), change.from, change.to, change.value);
        });
        run.turns.phaseChanged.Connect(this, [this](LevelPhase phase) { (phases += GetEnumName(phase)) += ' '; });
        run.boosters.used.Connect(this, [this](const Booster&, CellIndex, float) { ++boostersSeen; });
        run.power.fired.Connect(this, [](const PowerShot& shot) {
            EXPECT_TRUE(!shot.targets.empty() || shot.aimsAtMoveCounter) << "The charge was spent on nothing";
        });
    }

    /// In one game of four he leaves at some moment before the win, and goes on trying things for a while.
    void Play() {
        const int stopStep = random.RollPercent(25) ? random.GetRandomIndex(200) : -1;
        run.game.StartGame();
        for (int step = 0; step < mostSteps && !IsOver(); ++step) {
            if (step == stopStep && !run.turns.IsWon()) return Leave();
            TrySomething();
            Wait(random.GetRandomIndex(400));
        }
        run.game.RunToEnd();
    }

    /// He always buys more moves, so only a board that no shuffle helps defeats him.
    bool IsOver() const { return run.GetPhase() == LevelPhase::Finished || run.GetPhase() == LevelPhase::Stuck; }

private:
    static constexpr int mostSteps = 20'000;

    LevelSetup WithPayment(LevelSetup setup) {
        setup.payForBooster = [this](const Booster&, Completion paid) {
            EXPECT_FALSE(payment.IsPending()) << "One payment is asked for at a time";
            payment = std::move(paid);
        };
        return setup;
    }

    void Wait(int ticks) {
        for (; ticks > 0; ticks -= viewing.ticksPerFrame)
            run.game.Advance(std::min(ticks, viewing.ticksPerFrame) / BoardTimeline::ticksPerSecond);
    }

    void Leave() {
        run.Stop();
        const unsigned revision = run.game.GetBoard().GetRevision();
        for (int step = 0; step < 50; ++step) {
            TrySomething();
            Wait(400);
        }
        EXPECT_EQ(run.game.GetBoard().GetRevision(), revision) << "The board has changed after the stop";
    }

    void TrySomething() {
        const CellIndex cell = random.PickCell(run.game.GetBoard().GetCells());
        switch (random.GetRandomIndex(16)) {
        case 0: return run.Begin(ChooseBoosts());
        case 1: return run.power.state.AddPowerCharge(3);
        case 2: return void(run.power.CheckForPowerUsage());
        case 3: return void(run.boosters.UsePowerup(PickBooster()));
        case 4: return run.boosters.ChooseTarget(noCell);
        case 5:
        case 6: return run.boosters.ChooseTarget(cell);
        case 7:
        case 8: return AnswerPayment();
        case 9: return run.ContinueGame(5, {{{BasicDropItem::Bomb, 1}, {BasicDropItem::Magnet, 1}}});
        case 10: return run.bonusStage.Start();
        case 11: return viewing.skipsBonusStage ? run.bonusStage.Skip() : void();
        case 12:
            return Move({{}, cell, run.game.GetGameMode() == GameMode::Tap1ToMatch2 ? cell : OffsetCell(cell, 1, 0)});
        default:
            if (run.game.CanAcceptUserInput()) Move(random.Pick(run.game.GetPossibleMoves()));
        }
    }

    void Move(PossibleMove move) {
        if (run.game.CanAcceptUserInput()) movesMade += run.game.PlayMove(move) == PZGame::MoveResult::Played;
    }

    Booster PickBooster() { return Booster::From(*random.Pick(PowerupDataManager::Instance().GetDatabase())); }

    PreGameBoosts ChooseBoosts() {
        return {.boosters = {PickBooster(), PickBooster()},
                .startsCharged = random.FlipCoin(),
                .winStreakGems = random.FlipCoin() ? "Power_ClearLine:2,Power_ClearColor" : ""};
    }

    void AnswerPayment() {
        if (!payment.IsPending()) return;
        if (random.RollPercent(70)) {
            paymentsDone += run.GetPhase() != LevelPhase::Stopped;
            return payment.Done();
        }
        if (random.FlipCoin()) return payment.Fail();
        payment = {};
        Completion::DeliverDropped();
    }

    BoardRandom random;
    Viewing viewing;
    Completion payment;
};
