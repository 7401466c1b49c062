#pragma once

#include <string_view>

/// When home asks the features for their part.
enum class HomeMoment {
    /// Home has become the top screen. Features queue the requests that refresh it.
    Arrival,
    /// The gains have flown, and nothing lies over home. Features queue notices of what the player has to know.
    News,
    /// These notices have been shown. Now comes what would have covered them, such as a modal popup.
    Rest,
};

/// What the features do whenever the player comes home. `MainMenuController` runs it without knowing them.
namespace HomeSteps {

using Step = void (*)();

bool Register(HomeMoment moment, int rank, std::string_view name, Step step);
void Run(HomeMoment moment);

}  // namespace HomeSteps

/// `void function()` runs at each such `HomeMoment`, after the functions of lower ranks.
#define AT_HOME(moment, rank, function)                     \
    [[maybe_unused]] static const bool function##IsAtHome = \
        HomeSteps::Register(HomeMoment::moment, rank, #function, function)
