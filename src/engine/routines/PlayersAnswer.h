#pragma once

#include "engine/routines/Waits.h"

/// Like `Answer`, for what the player decides or looks at: however long he takes, the log does not hear of it.
template <std::invocable<Completion> Ask>
Routine PlayersAnswer(Ask ask, Outcome* outcome = nullptr) {
    static_assert(std::is_trivially_destructible_v<Ask>, "Capture only this, references, numbers and Refs");
    const auto answer = std::make_shared<std::optional<Outcome>>();
    ask(Completion([answer](Outcome how) { *answer = how; }));
    while (!*answer) co_await NextFrame();
    if (outcome) *outcome = **answer;
}
