/*
 * Plays the queued records in order. The front one stays queued until its completion sets a shared
 * flag, and `Show` has to be called again to get past a record that was not answered at once.
 */
#include "battle/fight/rules/parts/FightCues.h"

#include "engine/base/Log.h"

bool FightCues::Show() {
    bool hasMovedOn = false;
    while (!waiting.empty()) {
        if (isAnswered && !*isAnswered) break;
        hasMovedOn = true;
        if (std::exchange(isAnswered, nullptr)) {
            waiting.pop_front();
            continue;
        }
        // Each record has its own flag, so a late answer to a cleared record cannot release a
        // newer one.
        const auto answer = isAnswered = std::make_shared<bool>(false);
        try {
            waiting.front()(*stage, Completion([answer](Outcome) { *answer = true; }));
        } catch (const std::exception& error) {
            // A failed record counts as answered, or the queue would stand still.
            Log::Error("The stage could not show a record of the fight: {}", error.what());
            *answer = true;
        }
    }
    return hasMovedOn;
}

void FightCues::Clear() {
    abandoned = std::exchange(waiting, {});
    isAnswered = nullptr;
}
