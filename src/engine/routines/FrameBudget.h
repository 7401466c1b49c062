#pragma once

/// Tells long work when it has used up the processor time of a frame:
/// `if (FrameBudget::ShouldYield()) co_await NextFrame();`
class FrameBudget {
public:
    static constexpr double seconds = 1.0 / 60;

    static void BeginFrame();
    /// After a yes the budget starts anew, so that the next asker also gets some work done.
    static bool ShouldYield();
};
