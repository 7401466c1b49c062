#pragma once

#include <benchmark/benchmark.h>

#include <functional>
#include <string_view>

/// The seconds of one frame, for whoever measures frames.
constexpr double frameTime = 1.0 / 60;

/// One figure that we defend, beside a baseline of the same run. Prints as a line: name, value, unit, baseline,
/// ratio, and whether the goal is met.
struct Figure {
    std::string_view name;
    double value;
    std::string_view unit;
    std::string_view baselineName;
    double baseline;
    std::string_view goal;
    bool goalIsMet;

    void Print() const;
};

/// The processor seconds that one call of `work` takes on this thread: the best of several rounds of many calls.
double MeasureSeconds(const std::function<void()>& work);

/// How often `work` calls `operator new`.
size_t CountAllocations(const std::function<void()>& work);

bool RegisterFigures(const char* name, void (*measure)());

/// Defines a function that measures and prints one or more figures. `--benchmark_filter=PATTERN` runs only those
/// whose name matches.
#define FIGURES(Name)                                                    \
    static void Name();                                                  \
    static const bool Name##IsRegistered = RegisterFigures(#Name, Name); \
    static void Name()
