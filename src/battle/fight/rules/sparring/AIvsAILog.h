#pragma once

#include <array>
#include <chrono>
#include <optional>
#include <span>

#include "battle/board/rules/core/GemType.h"
#include "battle/fight/rules/combat/XvYMatchType.h"
#include "core/util/PlayerType.h"

class AbilityState;
class BattleTeams;
class PlayerState;
struct GemHaul;

struct AIvsAIAbilityStats {
    std::string ID;
    int useCount = 0;
    /// The turns that it took to be ready for the first time. Until then it counts them below 0.
    int fullChargeTurnCount = 0;
    /// The gems of its colour that its side has cleared.
    int gemMatchCount = 0;
};

struct AIvsAIWrestlerStats {
    std::string ID;
    PlayerType side = PlayerType::User;
    int level = 0;
    /// One entry for each move slot; an empty slot is none.
    std::vector<std::optional<AIvsAIAbilityStats>> abilityStats;
    int turnCount = 0;
    /// He was in the ring when his side won.
    bool win = false;
    int pinnedCount = 0;
    int pinnedKickoutCount = 0;
    int submissionCount = 0;
    int submissionBreakCount = 0;
    int extraTurnsAwarded = 0;
    int extraTurnsTaken = 0;
    int totalDamageDealt = 0;
    // These count what his side has cleared while he was in the ring.
    int cascadeCount = 0;
    int fourMatchCount = 0;
    int destroyedGemCount = 0;
    /// At the colour's `GetGemSlot`.
    std::array<int, gemColors.size()> destroyedGemCountPerColor = {};
    int maxHP = 0;
    int startingHP = 0;
    /// His health at each of the first pins; -1 for a pin that has not happened.
    std::array<int, 5> pinHP = {-1, -1, -1, -1, -1};
};

/// The statistics of one wave of a fight, for balancing the cast, and their form as comma-separated rows.
class AIvsAILog {
public:
    /// One entry for each combatant, at his `allPlayersIndex`.
    std::vector<AIvsAIWrestlerStats> wrestlerStats;
    XvYMatchType matchType;
    /// How long the wave has taken on the board's clock and on the wall's, in seconds. Both are 0 until it is won.
    double gameSeconds = 0;
    double realSeconds = 0;

    AIvsAILog(const BattleTeams& teams, XvYMatchType matchType, double gameTime);

    AIvsAIWrestlerStats& GetStats(const PlayerState& player);
    void OnTurnCounted(const PlayerState& player);
    void OnHaul(const PlayerState& player, const GemHaul& haul);
    void OnMoveUsed(const PlayerState& owner, const AbilityState& move);
    void OnPinned(const PlayerState& player);
    void SetAIvsAIWin(const BattleTeams& teams, PlayerType winner, double gameTime);

    static std::string GetWrestlerColumnHeadings(int allPlayerIndex);
    /// A combatant whom the log lacks gets empty fields.
    std::string GetWrestlerColumnValues(int allPlayerIndex) const;
    /// As in "run-1v3-CH_comet-M7.csv". It names the wrestlers of the user's team only.
    static std::string GetAIvsAIFileName(std::string_view filePrefix, const XvYMatchType& matchType,
                                         std::span<const std::string> wrestlerIds, std::string_view matchId);
    /// As in "01:05" and "1:02:05".
    static std::string FormatTime(double seconds);

private:
    double gameStartTime;
    std::chrono::steady_clock::time_point realStartTime = std::chrono::steady_clock::now();
};
