#pragma once

#include <chrono>
#include <functional>
#include <future>
#include <memory>

#include "engine/base/Hold.h"

/// The program's few background threads, for work that would stall a frame: reading, decoding, meshing.
/// A job touches nothing in a scene; the main thread asks `IsReady` of its future and then takes the result.
class Workers {
public:
    /// What the job throws comes out of the future. Dropping the future neither waits for the job nor stops it.
    template <class Job>
    static auto Run(Job job) {
        auto task = std::make_shared<std::packaged_task<decltype(job())()>>(std::move(job));
        auto result = task->get_future();
        Enqueue([task] { (*task)(); });
        return result;
    }

    template <class Future>
    static bool IsReady(const Future& future) {
        if (awaitHolds > 0) future.wait();
        return future.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    }

    /// While this is held, `IsReady` waits for the job, so that every run takes the same frames on any machine.
    static Hold AwaitJobs() {
        ++awaitHolds;
        return Hold([] { --awaitHolds; });
    }

private:
    static void Enqueue(std::function<void()> job);

    static inline int awaitHolds = 0;
};
