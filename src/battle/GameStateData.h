#pragma once

#include <memory>
#include <optional>

#include "battle/fight/rules/combat/BattleQuest.h"
#include "battle/rules/MatchMode.h"
#include "modes/pve/rules/QuestBonus.h"

class LevelData;
class MatchKind;
class WrestlerItem;

/// Which list a level comes from.
enum class PuzzleMode { Regular, ToC, Character };

/// The battle that is about to be played or is being played. The screens before a battle fill it, and what they do not
/// set stays as the last battle left it.
struct GameStateData {
    /// A slot may be empty.
    using Team = std::array<std::shared_ptr<WrestlerItem>, 5>;

    /// The player's own.
    static GameStateData& Current();

    /// What the fight is for; none in a level.
    std::shared_ptr<MatchKind> Kind;
    const LevelData* CurrentLevelData = nullptr;
    PuzzleMode CurrentPuzzleMode = PuzzleMode::Regular;
    /// Change it with `SetActiveQuest`.
    std::optional<BattleQuest> CurrentActiveQuest;
    Team PlayerWrestlers;
    Team OpponentWrestlers;
    /// The first of the opponents.
    std::shared_ptr<WrestlerItem> OpponentWrestler;
    int CurrentWave = 0;
    QuestBonusType ActiveQuestBonus = QuestBonusType::None;
    /// The ids of the tutorial's step that runs this battle and of its block; empty for none.
    std::string ActiveTutorialState;
    std::string currentTutorialBlock;
    /// The ids of the quests to offer after this battle.
    std::vector<std::string> NextQuests;
    /// The quest that was lost last, and how often in a row.
    std::string PreviouslyFailedQuestID;
    int FailedQuestCount = 0;

    /// One that has nothing of its own, if there is none.
    MatchKind& GetKind() const;
    /// The kind's; the campaign's if there is none.
    MatchMode GetMatchMode() const;
    /// It is -1 without a level.
    int GetCurrentLevelIndex() const;
    /// Chooses a regular level; none beyond the last.
    void SetCurrentLevelData(int levelIndex);

    /// It starts again at the first wave.
    void SetActiveQuest(std::optional<BattleQuest> quest);
    /// It is 0 without a quest.
    int GetWaveCount() const;
    /// Goes on to the next wave, and tells whether that has cleared the quest.
    bool WaveCleared();
    bool IsQuestCleared() const { return CurrentWave >= GetWaveCount(); }

    /// One against one without a quest.
    const XvYMatchType& GetMatchType() const;
    /// At least 1.
    int GetPlayerWrestlerCount() const;
    int GetOpponentWrestlerCount(int wave) const;
    /// Whether the side that faces this one (0 the user's, 1 the opponents') fights alone in the quest.
    bool IsTagMode(int teamId) const;
    bool IsInTutorialQuest() const;
    /// The fights of the first-time flow count from 1.
    bool IsInTutorialQuest(int fightNumber) const;
};
