#pragma once

#include <functional>
#include <memory>

class Object;

enum class Outcome { Done, Failed, Dropped };

/// An answer that is owed. All copies share it, and it is given once. When the last copy goes away unanswered,
/// the listener hears `Dropped` at the next safe point of the frame, so nobody waits for ever.
class Completion {
public:
    using Listener = std::function<void(Outcome)>;

    /// Nobody listens to this one.
    Completion() = default;
    explicit Completion(Listener listener);
    /// The listener is not called once `owner` is gone.
    Completion(const Object* owner, Listener listener);

    void Done() const { Finish(Outcome::Done); }
    void Fail() const { Finish(Outcome::Failed); }
    void Finish(Outcome outcome) const;
    bool IsPending() const;
    /// Lets a completion stand in for a plain callback.
    void operator()() const { Done(); }

    /// The safe point: tells the listeners of all completions that were dropped since the last call.
    static void DeliverDropped();
    /// For the end of a world, when those listeners have nothing left to go on with.
    static void ForgetDropped();

private:
    struct State;
    std::shared_ptr<State> state;
};
