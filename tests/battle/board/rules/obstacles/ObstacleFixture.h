#pragma once

#include "support/BoardFixture.h"

/// Deals single blows and ends turns without a move, so that a test's picture needs no gems for either.
class ObstacleFixture : public BoardFixture {
protected:
    using Kind = BoardChange::Kind;

    static constexpr Hit powerHit{DestroyType::LineOrAreaClear};
    static constexpr Hit abilityHit{DestroyType::Ability};
    static constexpr Hit Beside(GemType color) { return {DestroyType::AdjacentMatch_Orthogonal, nullptr, color}; }

    /// The sign stands for that template, with these further keys.
    void Define(char sign, std::string_view templateName, JsonObject cellKeys = {}) {
        cellKeys[templateName.starts_with("GridCell") ? "_prefab" : "_objectprefab"] = templateName;
        legend[sign] = std::move(cellKeys);
    }

    /// All that the blow sets off is played out, but nothing falls.
    void Strike(std::string_view cell, const Hit& hit = Beside(GemType::Red)) {
        game->DestroyGridCell(At(cell), hit);
        game->RunToEnd();
    }

    /// Begins a turn that no shuffle interrupts.
    void OpenTurn() {
        BeginTurn();
        if (game->GetPuzzleState() != PZGame::PuzzleState::Play) FAIL() << "the picture needs a move";
    }

    void EndTurn() {
        game->SettleAndEndTurn();
        game->RunToEnd();
    }

    /// 0 for an empty cell.
    int GetHits(std::string_view cell) const { return BlockAt(cell) ? BlockAt(cell)->counter : 0; }
    std::string GetPicture(std::string_view cell) const {
        return BlockAt(cell)->GetTemplate().GetPicture(BlockAt(cell)->GetLook());
    }
    int Count(ObstacleType type) const { return Board().GetCellsOf(type).GetCount(); }
    int CountDestroyed(ObstacleType type) const { return Board().tallies.destroyed.Get(GemType::Obstacle, type); }

    void SetGoal(std::string_view obstacleType, int count) {
        keys = {{"useGoals", true},
                {"goalCount", 1},
                {"goal0_gemType", "Obstacle"},
                {"goal0_obstacleType", obstacleType},
                {"goal0_gemCount", count}};
    }
};
