#pragma once

class GameAchievementData;

/// How much of its `ConditionCount` the player has; never more than that.
int GetAchievementProgress(const GameAchievementData& row);
