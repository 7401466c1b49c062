#pragma once

#include <optional>

#include "engine/base/Completion.h"
#include "engine/routines/Routine.h"

// What a routine can wait for. No wait returns a value, and `co_await` stands alone in its statement: g++ 12
// miscompiles the other forms. For the same reason a lambda written inside it captures only `this`, references,
// numbers and Refs.

struct [[nodiscard]] NextFrame final : Wait {
    [[nodiscard]] NextFrame() : Wait(Kind::Frame) {}
};

/// Game time: it stands still while the game is paused.
struct [[nodiscard]] Seconds final : Wait {
    [[nodiscard]] explicit Seconds(double duration) : Wait(Kind::Time, duration) {}
};

struct [[nodiscard]] RealSeconds final : Wait {
    [[nodiscard]] explicit RealSeconds(double duration) : Wait(Kind::RealTime, duration) {}
};

struct [[nodiscard]] PhysicsStep final : Wait {
    [[nodiscard]] PhysicsStep() : Wait(Kind::PhysicsStep) {}
};

/// After the frame was drawn.
struct [[nodiscard]] EndOfFrame final : Wait {
    [[nodiscard]] EndOfFrame() : Wait(Kind::EndOfFrame) {}
};

/// Asks `condition` at once and then every frame. The log hears of a wait that lasts ten seconds.
template <std::predicate Condition>
class [[nodiscard]] Until final : public Wait {
    static_assert(std::is_trivially_destructible_v<Condition>, "Capture only this, references, numbers and Refs");

public:
    [[nodiscard]] explicit Until(Condition condition, const char* file = __builtin_FILE(), int line = __builtin_LINE())
        : Wait(Kind::Condition, file, line), condition(condition) {}

private:
    bool IsOver() const override { return static_cast<bool>(condition()); }

    Condition condition;
};

/// Goes on however `routine` ends; its handle then tells how.
struct [[nodiscard]] EndOf final : RoutineHandle::End {
    [[nodiscard]] explicit EndOf(RoutineHandle routine) : End(std::move(routine), false) {}
};

/// Hands a completion to `ask` and waits until it is done, failed or dropped. `outcome` hears which.
class [[nodiscard]] Answer final : public Wait {
public:
    template <std::invocable<Completion> Ask>
    [[nodiscard]] explicit Answer(Ask ask, Outcome* outcome = nullptr, const char* file = __builtin_FILE(),
                                  int line = __builtin_LINE())
        : Wait(Kind::Condition, file, line), result(outcome) {
        static_assert(std::is_trivially_destructible_v<Ask>, "Capture only this, references, numbers and Refs");
        ask(Completion([answer = answer](Outcome how) { *answer = how; }));
    }

private:
    bool IsOver() const override {
        if (*answer && result) *result = **answer;
        return answer->has_value();
    }

    std::shared_ptr<std::optional<Outcome>> answer = std::make_shared<std::optional<Outcome>>();
    Outcome* result;
};
