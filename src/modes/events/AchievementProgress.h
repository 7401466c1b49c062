#pragma once

class GameAchievementData;

/// How much of its `ConditionCount` the player has; never more than that.
int GetAchievementProgress(const GameAchievementData& row);
/// Empties the counts of the daily achievements if the day of the missions has changed since the last call.
void ClearDailyAchievements();
