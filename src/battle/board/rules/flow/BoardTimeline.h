#pragma once

#include <algorithm>
#include <memory>
#include <vector>

#include "engine/base/Clock.h"
#include "engine/routines/Routine.h"
#include "engine/routines/Scheduler.h"

/// Held by whoever works on the board: pieces fall when no token is left. It may outlive its board.
class [[nodiscard]] BoardToken {
public:
    BoardToken() = default;
    BoardToken(BoardToken&&) = default;
    BoardToken& operator=(BoardToken&& other);
    ~BoardToken() { Release(); }

    void Release();
    /// Whether all tokens that were taken after this one are gone.
    bool IsNewest() const { return !holders || holders->ids.back() == id; }

private:
    friend class BoardTimeline;

    struct Holders {
        /// Oldest first.
        std::vector<int> ids;
        int lastId = 0;
    };

    std::shared_ptr<Holders> holders;
    int id = 0;
};

/// The board's own time: its clock, the routines that run on it, and who holds a token. The clock stops only at whole
/// ticks and at every tick that something waits for, so the frame rate cannot change what happens in which order.
class BoardTimeline {
public:
    static constexpr double ticksPerSecond = 1024;
    /// The first tick that is not before `time`.
    static double RoundUp(double time) {
        constexpr double tolerance = 1e-6;  // a routine wakes that much early
        const double ticks = (time - tolerance) * ticksPerSecond;
        const auto whole = static_cast<int64_t>(ticks);
        return static_cast<double>(whole + (whole < ticks)) / ticksPerSecond;
    }

    BoardTimeline();

    double GetTime() const { return now; }
    void StartRoutine(Routine routine);
    bool HasRoutines() const { return !scheduler.IsIdle(); }

    BoardToken TakeToken();
    /// As if a token were held for that long.
    void HoldFor(float seconds) { HoldUntil(now + RoundUp(seconds)); }
    void HoldUntil(double time) { heldUntil = std::max(heldUntil, time); }
    bool IsHeld() const { return !holders->ids.empty() || now < heldUntil; }
    /// Stops all routines and makes all tokens void.
    void Reset();

    /// The next tick at which something is due; infinite when nothing is.
    double GetNextEventTime() const;
    /// Sets the clock to a later tick and runs nothing.
    void SetTime(double time);
    /// Gives a turn to the routines that are due; false when there was none.
    bool RunRoutines() { return scheduler.Resume(); }

private:
    Clock clock;
    double now = 0;
    double heldUntil = 0;
    std::shared_ptr<BoardToken::Holders> holders;
    Scheduler scheduler;
};
