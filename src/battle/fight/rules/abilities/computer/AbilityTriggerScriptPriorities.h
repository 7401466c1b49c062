#pragma once

#include <cstdint>
#include <span>
#include <string_view>

class ScriptCall;

/// The computer's scorers, by the names of their scripts. A script without one is ranked by its move's damage alone.
namespace AbilityTriggerScriptPriorities {

/// Most moves that are useful without dealing damage start from the first, above all damage.
inline constexpr int64_t BASE_PRIORITY = 10'000'000;
inline constexpr int64_t SUBMISSION_PRIORITY = 20'000'000;
inline constexpr int64_t PIN_PRIORITY = 30'000'000;

struct Scorer {
    std::string_view name;
    /// It changes nothing but the random numbers.
    int64_t (*score)(const ScriptCall& call);
};

/// Null for a name without a scorer.
const Scorer* Find(std::string_view name);

std::span<const Scorer> GetFormulaScorers();
std::span<const Scorer> GetBoardScorers();
/// What the random recolouring in this script's plan is worth.
int64_t CalcPriorityForChangeGemColor(const ScriptCall& call);

}  // namespace AbilityTriggerScriptPriorities
