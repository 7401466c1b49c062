/*
 * Answers questions about the battle from the chosen level, quest and kind, with a fallback for
 * each that is absent. SetActiveQuest puts the wave back to 0, WaveCleared counts it up, and the
 * quest's list of wave sizes decides when the quest is cleared.
 */
#include "battle/GameStateData.h"

#include "battle/board/tables/LevelData.h"
#include "battle/fight/MatchKind.h"
#include "profile/PlayerInfoScript.h"

GameStateData& GameStateData::Current() {
    return PlayerInfoScript::Instance()->StateData;
}

MatchKind& GameStateData::GetKind() const {
    // This one object is shared by all calls without a kind, so a change made through the
    // reference would outlast the call.
    static MatchKind none(MatchMode::PVE);
    return Kind ? *Kind : none;
}

MatchMode GameStateData::GetMatchMode() const {
    return GetKind().Mode;
}

int GameStateData::GetCurrentLevelIndex() const {
    return CurrentLevelData ? CurrentLevelData->LevelIndex : -1;
}

void GameStateData::SetCurrentLevelData(int levelIndex) {
    CurrentPuzzleMode = PuzzleMode::Regular;
    CurrentLevelData = LevelDataManager::Instance().GetData(levelIndex);
}

void GameStateData::SetActiveQuest(std::optional<BattleQuest> quest) {
    CurrentActiveQuest = std::move(quest);
    CurrentWave = 0;
}

int GameStateData::GetWaveCount() const {
    return CurrentActiveQuest ? static_cast<int>(CurrentActiveQuest->format.opponentWaveSizes.size()) : 0;
}

bool GameStateData::WaveCleared() {
    // With two waves, the first call moves to 1 and gives false, the second moves to 2 and gives
    // true.
    ++CurrentWave;
    return IsQuestCleared();
}

const XvYMatchType& GameStateData::GetMatchType() const {
    return CurrentActiveQuest ? CurrentActiveQuest->format : XvYMatchType::SINGLE;
}

int GameStateData::GetPlayerWrestlerCount() const {
    // Two filled slots of five give 5 - 3 = 2, and an entirely empty team still counts as 1.
    const auto emptySlots = std::ranges::count(PlayerWrestlers, nullptr);
    return std::max(static_cast<int>(std::ssize(PlayerWrestlers) - emptySlots), 1);
}

int GameStateData::GetOpponentWrestlerCount(int wave) const {
    return CurrentActiveQuest ? GetMatchType().getOpponentWaveSize(wave) : 1;
}

bool GameStateData::IsTagMode(int teamId) const {
    // The size tested is that of the opposite side: the first wave for team 0, the player's team
    // for team 1.
    return CurrentActiveQuest && (teamId > 0 ? GetMatchType().playerTeamSize : GetOpponentWrestlerCount(0)) < 2;
}

bool GameStateData::IsInTutorialQuest() const {
    return CurrentActiveQuest && CurrentActiveQuest->ID.starts_with("Q_FTUE_");
}

bool GameStateData::IsInTutorialQuest(int fightNumber) const {
    // The ids count from 0, so fight 1 is Q_FTUE_000.
    return CurrentActiveQuest && CurrentActiveQuest->ID == fmt::format("Q_FTUE_00{}", fightNumber - 1);
}
