#pragma once

#include <chrono>
#include <thread>

/// Waits in real time for another thread's work; false if the condition has not come true after a generous while.
template <class Condition>
[[nodiscard]] bool Eventually(Condition condition) {
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    while (!condition()) {
        if (std::chrono::steady_clock::now() > deadline) return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return true;
}
