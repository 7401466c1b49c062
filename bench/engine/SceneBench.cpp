/*
 * Measures three basic costs of the engine, each beside a plain C++ counterpart: reading objects
 * through handles against unique pointers, a frame of empty hooks against a loop of virtual calls,
 * and resuming coroutines against calling std::function objects. The objects, components and
 * routines are made before the clock starts, so only their use is timed. The first two goals are
 * ratios to the baseline, while the third is a fixed time.
 */
#include "Figure.h"
#include "engine/app/Frame.h"
#include "engine/scene/World.h"

namespace {

struct Counter : Object {
    int value = 1;
};

struct EmptyHook : Component {
    void OnFrame() override {}
};

// One loop serves both kinds of handle, so the two timings differ only in how the arrow operator
// reaches the object. Handing the sum to DoNotOptimize keeps the compiler from dropping the reads.
template <class Handle>
double MeasureReading(const std::vector<Handle>& handles) {
    return MeasureSeconds([&] {
        int sum = 0;
        for (const Handle& handle : handles) sum += handle->value;
        benchmark::DoNotOptimize(sum);
    });
}

// The loop has no end, so a routine is waiting again after each resume, and every repetition of
// the measurement finds the same number of them.
Routine WaitEveryFrame() {
    while (true) co_await NextFrame();
}

}  // namespace

FIGURES(ReadingThroughHandles) {
    std::vector<std::unique_ptr<Counter>> pointers(1000);
    std::vector<Ref<Counter>> refs;
    // The vector starts with 1,000 null pointers. Each is filled here, and a handle to the same
    // object is stored at the same index, so both loops read the same counters in the same order.
    for (auto& pointer : pointers) refs.push_back((pointer = std::make_unique<Counter>()).get());

    // This is the time of a whole pass, so 1,000 ns would mean 1 ns for each read.
    const double nanoseconds = MeasureReading(refs) * 1e9;
    const double baseline = MeasureReading(pointers) * 1e9;
    Figure{"reading 1,000 objects through handles",
           nanoseconds,
           "ns",
           "raw pointers",
           baseline,
           "at most 3 times",
           nanoseconds <= 3 * baseline}
        .Print();
}

FIGURES(EmptyFrameHooks) {
    const World world;
    std::vector<Component*> components(10'000);
    // Each component gets a scene object of its own. The raw pointers are kept for the baseline,
    // which calls the same hooks without the frame around them.
    for (Component*& component : components) component = SceneObject::Create("")->AddComponent<EmptyHook>().Get();

    const double microseconds = MeasureSeconds([] { RunFrame(frameTime); }) * 1e6;
    const double baseline = 1e6 * MeasureSeconds([&] {
                                for (Component* component : components) {
                                    // As opaque as a hook that stands in another source file: the call cannot be
                                    // optimised away.
                                    auto hook = &Component::OnFrame;
                                    benchmark::DoNotOptimize(hook);
                                    (component->*hook)();
                                }
                            });
    Figure{"a frame of 10,000 empty hooks", microseconds, "us", "a loop of virtual calls", baseline, "at most 3 times",
           microseconds <= 3 * baseline}
        .Print();
}

FIGURES(ResumingRoutines) {
    constexpr int count = 100'000;
    Clock clock;
    Scheduler scheduler(clock);
    for (int i = 0; i < count; ++i) scheduler.Start(WaitEveryFrame());
    int calls = 0;
    const std::vector<std::function<void()>> callbacks(count, [&] { ++calls; });

    // Starting the routines stays outside the measurement. A repetition moves the clock on by one
    // frame and then resumes, in that order.
    const double milliseconds = 1e3 * MeasureSeconds([&] {
                                    clock.Advance(frameTime);
                                    scheduler.Resume();
                                });
    const double baseline = 1e3 * MeasureSeconds([&] {
                                for (const auto& callback : callbacks) callback();
                            });
    // The callbacks are shown for comparison only and do not decide the goal. For 100,000
    // routines, 10 ms allows 100 ns each.
    Figure{"100,000 waiting routines, each resumed once",
           milliseconds,
           "ms",
           "as many callbacks",
           baseline,
           "under 10 ms",
           milliseconds < 10}
        .Print();
}
