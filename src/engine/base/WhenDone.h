#pragma once

#include "engine/base/Completion.h"

// For whoever only goes on after a success: `action` runs when the completion is done, and not when it fails or is
// dropped.

inline Completion WhenDone(std::function<void()> action) {
    return Completion([action = std::move(action)](Outcome outcome) {
        if (outcome == Outcome::Done) action();
    });
}

/// `action` does not run once `owner` is gone.
inline Completion WhenDone(const Object* owner, std::function<void()> action) {
    return Completion(owner, [action = std::move(action)](Outcome outcome) {
        if (outcome == Outcome::Done) action();
    });
}
