#pragma once

#include <gmock/gmock.h>

#include <map>

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/powers/DWBattleEffect.h"

/// A board as rows of signs:
///   K R B G Y P W  gems       k r b g y p w  their colour clears       | - *  column, row and area gems
///   ?  rainbow     .  empty   #  no cell      _  a gap that pieces fall through
/// Any other sign stands for the keys that `BoardFixture::legend` gives it.
using Picture = std::vector<std::string>;

/// The game's templates and those of `tests/battle/board/rules/assets/`, without points.
const BoardContent& GetTestContent();

/// Plays small boards that are drawn as pictures. Nothing spawns unless `Spawn` says so, and a turn begins only with
/// the next move, so that what a move leaves can be looked at.
class BoardFixture : public testing::Test, public Object, public BattleHooks {
protected:
    /// The keys of the cells with that sign, such as {{"_objectprefab", "Block_Crate"}}.
    std::map<char, JsonObject> legend;
    /// Further keys of the level.
    JsonObject keys;
    PZGame::Options options{.seed = 1, .hooks = this};
    BattleEffects effects;
    std::shared_ptr<PZGame> game;
    /// All that was recorded since the last move began.
    std::vector<BoardChange> changes;

    /// Every column brings forth these templates, with equal weights.
    void Spawn(const std::vector<std::string>& templateNames);
    JsonObject MakeLevel(const Picture& picture) const;
    /// Leaves the game `Ready`, with all pieces at rest.
    void Start(const Picture& picture, const BoardContent& content = GetTestContent());
    /// Both take cells by name, such as "A1" for the top left one, and play the move to its end.
    PZGame::MoveResult Tap(std::string_view cell);
    PZGame::MoveResult Swap(std::string_view from, std::string_view to);
    void BeginTurn();

    DWGameBoard& Board() const { return game->GetBoard(); }
    static CellIndex At(std::string_view cell) { return PZGameGridCell::ParseGridCellString(cell); }
    PZGameBlock* BlockAt(std::string_view cell) const { return Board().GetBlock(At(cell)); }
    /// Pieces only: a gem under a tile shows as that gem.
    Picture Draw() const;
    std::vector<BoardChange> GetChanges(BoardChange::Kind kind) const;

    void OnReady(PZGame&) override {}
    const BattleEffects* GetBattleEffects() const override { return &effects; }

private:
    char GetSign(CellIndex cell) const;

    JsonObject spawnList;
};
