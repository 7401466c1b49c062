/*
 * Runs queued jobs on a few threads that start with the first job. Enqueue passes each job to one
 * static pool, where a thread waiting in Take moves the oldest job out under the mutex and Work
 * runs it after the lock is released.
 */
#include "engine/base/Workers.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <thread>
#include <vector>

namespace {

constexpr unsigned mostThreads = 4;

/// When the program ends, running jobs are finished and waiting ones are dropped.
class Pool {
public:
    Pool() {
        // The core count may be reported as 0, which gives 2 threads; 6 gives 3 and 16 gives 4.
        const unsigned count = std::clamp(std::thread::hardware_concurrency() / 2, 2u, mostThreads);
        for (unsigned i = 0; i < count; ++i) threads.emplace_back([this](std::stop_token stop) { Work(stop); });
    }

    ~Pool() {
        for (std::jthread& thread : threads) thread.request_stop();
    }

    void Add(std::function<void()> job) {
        const std::lock_guard lock(mutex);
        jobs.push_back(std::move(job));
        wake.notify_one();
    }

private:
    void Work(std::stop_token stop) {
        while (const std::function<void()> job = Take(stop)) job();
    }

    std::function<void()> Take(std::stop_token stop) {
        std::unique_lock lock(mutex);
        wake.wait(lock, stop, [this] { return !jobs.empty(); });
        // A stop wins over waiting jobs; the empty function ends the loop in Work.
        if (stop.stop_requested()) return nullptr;
        std::function<void()> job = std::move(jobs.front());
        jobs.pop_front();
        return job;
    }

    std::mutex mutex;
    std::condition_variable_any wake;
    std::deque<std::function<void()>> jobs;
    // Declared last and so destroyed first: the threads are joined while the mutex and the queue
    // they use still exist.
    std::vector<std::jthread> threads;
};

}  // namespace

void Workers::Enqueue(std::function<void()> job) {
    static Pool pool;
    pool.Add(std::move(job));
}
