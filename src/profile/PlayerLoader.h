#pragma once

#include "engine/routines/Routine.h"

struct GameRecord;

/// The load chain of the start-up: the game record, then amounts, rank XP, posters, campaign progress, weapons,
/// roster, offers and the public profile. Each reply is applied before the next request leaves.
class PlayerLoader : public Object {
public:
    static constexpr int stepCount = 3;

    ~PlayerLoader() override { Retire(); }

    /// Ends only when everything is loaded: a step that fails is told to the player and tried again.
    Routine Run();
    /// From 0 to `stepCount`, for the progress bar.
    int GetStep() const { return step; }
    /// Whether a player was ever loaded into the user's folder.
    static bool HasLoadedHere();
    /// Reads the stored save into the profile, or a new player's first one. False if the record has none to read.
    static bool ApplyGameRecord(GameRecord record);

private:
    int step = 0;
};
