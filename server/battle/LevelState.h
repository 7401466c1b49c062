#pragma once

#include "net/protocol/LevelRecords.h"

/// A level that has been paid for, and whose end has not been reported yet.
struct OpenAttempt {
    int id = 0;
    std::string levelId;
    int continues = 0;
    /// The shards that it collects are kept even if it is lost.
    bool capturesShards = false;

    void Describe(WireFields& f) {
        f("id", id);
        f("levelId", levelId);
        f("continues", continues);
        f("capturesShards", capturesShards);
    }
};

/// What the server knows of a player's level game. The level in the player's save is only the client's copy of this.
struct LevelState {
    static constexpr std::string_view stateKey = "levels";
    /// The index of the next regular level, which is also the player's rank.
    int currentLevel = 0;
    int winsInARow = 0;
    int attemptCount = 0;
    std::optional<OpenAttempt> attempt;
    /// The attempt that was reported last, and its answer. A client that died before the answer came asks again.
    int reportedAttemptId = 0;
    LevelEndedMessage lastAnswer;

    void Describe(WireFields& f) {
        f("currentLevel", currentLevel);
        f("winsInARow", winsInARow);
        f("attemptCount", attemptCount);
        f("attempt", attempt);
        f("reportedAttemptId", reportedAttemptId);
        f("lastAnswer", lastAnswer);
    }
};
