#include "battle/level/rules/BonusStage.h"

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/powers/PowerClears.h"
#include "battle/board/rules/powers/PowerGems.h"
#include "battle/level/rules/TurnCycle.h"

namespace {

constexpr int gemsPerAreaGem = 5;
constexpr int gemsPerColorClear = 20;
/// A level may allow any number of moves, but its end must come.
constexpr int mostMoves = 200;

/// `number` counts the gems of a pass from 1.
GemType ChooseBonusGem(int number, GemType color, BoardRandom& random) {
    if (number % gemsPerColorClear == 0) return GetColorClearPowerGemType(color);
    return number % gemsPerAreaGem == 0 ? GemType::Power_ClearArea : PowerGems::ChooseLineGem(random);
}

std::vector<PZGameBlock*> GetReachableBlocks(const PZGameBoard& board, CellSet cells) {
    std::vector<PZGameBlock*> blocks;
    for (const CellIndex cell : cells - board.GetShieldedCells()) blocks.push_back(board.GetBlock(cell));
    return blocks;
}

}  // namespace

void BonusStage::Start() {
    if (turns.GetPhase() != LevelPhase::Won) return;
    game.GetBlastTallies().isFrozen = true;
    turns.RunAction(LevelPhase::BonusStage, PlayPass(this));
}

void BonusStage::Skip() {
    if (turns.GetPhase() != LevelPhase::BonusStage) return;
    game.ForceSilent = true;
    game.RunToEnd();
}

void BonusStage::PlayOn() {
    game.AddExtraMoves(-usedMoves);
    usedMoves = passCount = 0;
    game.GetBlastTallies().isFrozen = false;
    game.ForceSilent = false;
}

int BonusStage::GetMovesToUse() const {
    return std::min(game.GetMovesLeft(), mostMoves);
}

void BonusStage::OnSettled() {
    if (turns.GetPhase() != LevelPhase::BonusStage) return;
    if (!mayPassAgain || usedMoves >= GetMovesToUse()) return turns.SetPhase(LevelPhase::Finished);
    turns.RunAction(LevelPhase::BonusStage, PlayPass(this));
}

Routine BonusStage::PlayPass(BonusStage* stage) {
    PZGame* game = &stage->game;
    PZGameBoard& board = game->GetBoard();
    const BoardToken token = game->TakeToken();
    GemMatch* match = &game->NewMatch();
    stage->mayPassAgain = false;

    std::vector<PZGameBlock*> gems = GetReachableBlocks(board, board.GetColoredGems());
    board.random.Shuffle(gems);
    const int count = std::min(stage->GetMovesToUse() - stage->usedMoves, static_cast<int>(gems.size()));
    for (int index = 0; index < count; ++index) {
        const GemType made = ChooseBonusGem(index + 1, gems[index]->GetGemType(), board.random);
        game->StartRoutine(PowerClears::PlayBonusTrail(game, gems[index]->GetCell(), made, match));
        ++stage->usedMoves;
        co_await Seconds(game->GetTimes().bonusStep);
    }
    co_await Until([&] { return token.IsNewest(); });

    const std::vector<PZGameBlock*> powerGems = GetReachableBlocks(board, board.GetPowerGems());
    // Only the first pass may go without spending a move, or a board that refills with power gems would never rest.
    stage->mayPassAgain = !powerGems.empty() && (count > 0 || stage->passCount == 0);
    ++stage->passCount;
    co_await PowerClears::SetOffInTurn(game, powerGems, match);
}
