#pragma once

#include <coroutine>
#include <exception>
#include <memory>
#include <type_traits>
#include <utility>

#include "engine/base/Object.h"

class RoutineFrame;
class RoutineTask;

enum class RoutineState {
    Active,
    Finished,
    Stopped,    // by hand
    OwnerGone,  // its object was destroyed or switched off
    Failed,
};

/// What a routine waits for. The waits of Waits.h are made of this.
class Wait {
public:
    bool await_ready() const { return false; }  // a routine that was stopped must end here, even if nothing is awaited
    void await_suspend(std::coroutine_handle<RoutineFrame> waiter);
    void await_resume() const;

protected:
    enum class Kind : uint8_t { Nothing, Frame, Time, RealTime, PhysicsStep, EndOfFrame, Condition, Routine };

    explicit Wait(Kind kind, double seconds = 0) : kind(kind), seconds(seconds) {}
    Wait(Kind kind, const char* file, int line) : kind(kind), line(line), file(file) {}
    ~Wait() = default;

    /// For conditions and routines.
    virtual bool IsOver() const { return true; }
    /// Told the task that now waits here.
    virtual void OnBegin(RoutineTask&) {}

private:
    friend class RoutineTask;

    Kind kind;
    int line = 0;
    double seconds = 0;
    const char* file = "";
    RoutineTask* task = nullptr;
};

/// Work that takes time, written as a coroutine. It does nothing until it is started, or awaited by another
/// routine, inside which it then runs and with which it stops. A member routine ends with its object.
class [[nodiscard]] Routine {
public:
    class Call;

    Routine(Routine&& other) noexcept : frame(std::exchange(other.frame, nullptr)) {}
    Routine& operator=(Routine other) noexcept {
        std::swap(frame, other.frame);
        return *this;
    }
    ~Routine();

    Call operator co_await() &&;

private:
    friend class RoutineFrame;
    friend class RoutineTask;

    explicit Routine(RoutineFrame* frame) : frame(frame) {}

    RoutineFrame* frame;
};

class Routine::Call final : public Wait {
public:
    explicit Call(Routine& callee) : Wait(Kind::Nothing), callee(callee) {}

private:
    void OnBegin(RoutineTask& waiter) override;

    Routine& callee;
};

inline Routine::Call Routine::operator co_await() && {
    return Call(*this);
}

/// Names a routine that was started. Letting go of the handle does not stop the routine.
class RoutineHandle {
public:
    class End;

    RoutineHandle() = default;
    explicit RoutineHandle(std::shared_ptr<RoutineTask> task) : task(std::move(task)) {}

    /// An empty handle reads as finished.
    RoutineState GetState() const;
    bool IsActive() const { return GetState() == RoutineState::Active; }
    /// A waiting routine lets go of its holds before this returns, innermost first; a running one at its next wait.
    void Stop() const;

    /// The waiter is stopped if the routine is stopped by hand, and gets its exception if it fails.
    End operator co_await() const;

private:
    std::shared_ptr<RoutineTask> task;
};

class RoutineHandle::End : public Wait {
public:
    End(RoutineHandle awaited, bool sharesFate)
        : Wait(Kind::Routine), awaited(std::move(awaited)), sharesFate(sharesFate) {}

private:
    friend class RoutineTask;

    bool IsOver() const override { return !awaited.IsActive(); }
    void OnBegin(RoutineTask& waiter) override;
    RoutineTask* GetAwaited() const { return awaited.task.get(); }

    RoutineHandle awaited;
    bool sharesFate;
};

/// The promise of a routine: one frame on the stack of a task.
class RoutineFrame final : Tether {
public:
    RoutineFrame() = default;
    template <class First, class... Rest>
    explicit RoutineFrame(First& first, Rest&...) {
        using Self = std::remove_reference_t<First>;  // g++ 12 deduces a reference for `*this`
        if constexpr (std::is_base_of_v<Object, Self>) {
            BindTo(first);
        } else if constexpr (std::is_reference_v<First>) {
            static_assert(std::is_empty_v<Self>, "A lambda with captures is no routine");
        }
    }

    Routine get_return_object(const char* function = __builtin_FUNCTION()) {
        name = function;
        return Routine(this);
    }
    std::suspend_always initial_suspend() const { return {}; }
    std::suspend_always final_suspend() const noexcept { return {}; }
    void return_void() const {}
    void unhandled_exception();

private:
    friend class Routine;
    friend class RoutineTask;
    friend class Wait;

    void BindTo(const Object& self);
    void OnObjectEnded() override;
    auto GetCoroutine() { return std::coroutine_handle<RoutineFrame>::from_promise(*this); }

    const char* name = "";
    RoutineTask* task = nullptr;
    RoutineFrame* caller = nullptr;
    ObjectId object;
    bool objectEnded = false;
};

/// A routine outlives the call that made it, so it must own what it was given. For a member routine or a lambda,
/// `First` is the reference to `*this`.
template <class First, class... Rest>
struct std::coroutine_traits<Routine, First, Rest...> {
    using Self = std::remove_cvref_t<First>;
    static constexpr bool isLambda = !requires { sizeof(Self); };  // not complete yet; RoutineFrame checks it
    static_assert(!std::is_reference_v<First> || isLambda || std::is_convertible_v<Self*, const Object*>,
                  "A routine takes its parameters by value, and only an Object has member routines");
    static_assert((!std::is_reference_v<Rest> && ...), "A routine takes its parameters by value");
    using promise_type = RoutineFrame;
};

template <>
struct std::coroutine_traits<Routine> {
    using promise_type = RoutineFrame;
};
