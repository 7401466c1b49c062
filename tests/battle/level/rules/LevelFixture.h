#pragma once

#include "battle/level/rules/LevelRun.h"
#include "battle/level/rules/tables/PowerData.h"
#include "support/BoardFixture.h"

/// Plays a board that is drawn as a picture as a whole level. A board without a pair is shuffled, so pictures keep one.
class LevelFixture : public BoardFixture {
protected:
    LevelSetup setup{.seed = 1};
    PowerData power;
    std::shared_ptr<LevelRun> run;
    /// The phases since the first turn began, each followed by a blank.
    std::string phases;

    /// Yellow charges it, unless the row says otherwise.
    void GivePower(JsonObject row) {
        row.emplace("ChargeGemType", "Yellow");
        row.emplace("Cost", 2);
        power.Populate(row);
        setup.power = &power;
    }

    void AskFor(std::string_view gemType, int count, int maxMoves = -1) {
        keys["useGoals"] = true;
        keys["goalCount"] = 1;
        keys["goal0_gemType"] = gemType;
        keys["goal0_gemCount"] = count;
        keys["maxMoves"] = maxMoves;
    }

    void AskForObstacle(std::string_view obstacleType, int count) {
        AskFor("Obstacle", count);
        keys["goal0_obstacleType"] = obstacleType;
    }

    /// Leaves the run in its first turn.
    void Begin(const Picture& picture, PreGameBoosts boosts = {}, const BoardContent& content = GetTestContent()) {
        setup.board = LevelBoardDef::Deserialize(WriteJson(MakeLevel(picture)), content);
        run = std::make_shared<LevelRun>(setup);
        game = run->ShareGame();
        game->changed.Connect(this, [this](const BoardChange& change) { changes.push_back(change); });
        run->turns.phaseChanged.Connect(this, [this](LevelPhase phase) { (phases += GetEnumName(phase)) += ' '; });
        game->StartGame();
        game->RunToEnd();
        run->Begin(std::move(boosts));
        game->RunToEnd();
        phases.clear();
        changes.clear();
    }

    void Move(std::string_view cell) {
        ASSERT_EQ(game->Tap(At(cell)), PZGame::MoveResult::Played) << cell;
        game->RunToEnd();
    }

    /// Charges the power and fires it.
    bool Fire() {
        run->power.state.MaxOutPowerCharge();
        const bool hasFired = run->power.CheckForPowerUsage();
        game->RunToEnd();
        return hasFired;
    }

    void UseBooster(Booster booster, std::string_view target = "") {
        ASSERT_TRUE(run->boosters.UsePowerup(std::move(booster)));
        if (!target.empty()) run->boosters.ChooseTarget(At(target));
        game->RunToEnd();
    }

    int Count(char sign) const {
        int count = 0;
        for (const std::string& row : Draw()) count += static_cast<int>(std::ranges::count(row, sign));
        return count;
    }
};
