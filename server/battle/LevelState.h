#pragma once

#include "net/protocol/LevelRecords.h"

/// A level that has been paid for, and whose end has not been reported yet.
struct OpenAttempt {
    int id = 0;
    std::string levelId;
    std::string startId;
    /// The pre-match boosters that were paid with its start.
    std::vector<std::string> boosterIds;
    /// The offer that lends the wrestler and spares the heart; empty for none.
    std::string trialOfferId;
    bool tookHeart = true;
    int continues = 0;

    void Describe(WireFields& f) {
        f("id", id);
        f("levelId", levelId);
        f("startId", startId);
        f("boosterIds", boosterIds);
        f("trialOfferId", trialOfferId);
        f("tookHeart", tookHeart);
        f("continues", continues);
    }
};

/// What the server knows of a player's level game. The level in the player's save is only the client's copy of this.
struct LevelState {
    static constexpr std::string_view stateKey = "levels";
    /// The index of the next regular level, which is also the player's rank.
    int currentLevel = 0;
    int attemptCount = 0;
    /// The attempts since the last win.
    int triesAtLevel = 0;
    std::optional<OpenAttempt> attempt;
    /// The attempt that was reported last, and its answer. A client that died before the answer came asks again.
    int reportedAttemptId = 0;
    LevelEndedMessage lastAnswer;
    /// The start that was withdrawn last. It may still be on its way.
    std::string withdrawnStartId;

    void Describe(WireFields& f) {
        f("currentLevel", currentLevel);
        f("attemptCount", attemptCount);
        f("triesAtLevel", triesAtLevel);
        f("attempt", attempt);
        f("reportedAttemptId", reportedAttemptId);
        f("lastAnswer", lastAnswer);
        f("withdrawnStartId", withdrawnStartId);
    }
};
