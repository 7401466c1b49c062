#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/util/NamedEnum.h"

// The events of a battle's life. They quote one record, which lasts from the battle's start to its end.
namespace Analytics {

NAMED_ENUM(BoostTrackingType, Unknown, Craft, Purchase, Use);

/// The next `TrackBattleStart` counts the loading time from here.
void SetBattleLoadingStart();
void TrackBattleStart();
/// `type` names what the player did, such as "use power".
void TrackBattleAction(std::string_view type);
void TrackEventBattleContinue(int continues, int step, bool usedPurchase, std::string_view transactionId);
/// It closes the record, so a battle is reported once.
void TrackBattleComplete(bool win, int starCount, int lootMatches);
/// `movesRemaining` is -1 outside a level.
void TrackBoost(std::string_view boostId, BoostTrackingType action, int movesRemaining,
                std::optional<std::string> transactionId = {});

// These add to the record.
void AddBattlePauseTime(float seconds);
void AddBattlePlayerMovesUsed();
void AddBattleConsumableUsed(std::string_view consumableId);
void SetWinForBattleDataTrack(bool win);
void SetBattleWarScore(int score);

/// The id is empty while there is no record.
std::string GetBattleID();

/// Writes counts as "a:2,b:1". A count below 1 is left out.
struct CountList {
    std::string text;

    void Add(std::string_view name, int count);
    CountList& AddAll(const auto& countsByName) {
        for (const auto& [name, count] : countsByName) Add(name, count);
        return *this;
    }
};

/// The boosters that the player holds, as a `CountList`.
std::string DescribeBoostInventory();

}  // namespace Analytics
