/*
 * Measures on a steady clock the time since the budget last began, with one start shared by all
 * callers.
 */
#include "engine/routines/FrameBudget.h"

#include <chrono>

namespace {

std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();

}  // namespace

void FrameBudget::BeginFrame() {
    start = std::chrono::steady_clock::now();
}

bool FrameBudget::ShouldYield() {
    if (std::chrono::steady_clock::now() - start <= std::chrono::duration<double>(seconds)) return false;
    BeginFrame();
    return true;
}
