#include "battle/GameStateData.h"

#include "battle/board/tables/LevelData.h"

MatchMode GameStateData::GetMatchMode() const {
    if (IsPVP) return MatchMode::PVP;
    if (IsFightCard) return MatchMode::FC;
    return IsFactionFeud ? MatchMode::FF : MatchMode::PVE;
}

int GameStateData::GetCurrentLevelIndex() const {
    return CurrentLevelData ? CurrentLevelData->LevelIndex : -1;
}

void GameStateData::SetCurrentLevelData(int levelIndex) {
    CurrentPuzzleMode = PuzzleMode::Regular;
    CurrentLevelData = LevelDataManager::Instance().GetData(levelIndex);
}
