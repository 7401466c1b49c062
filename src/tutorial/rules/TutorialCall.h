#pragma once

#include <optional>
#include <string>
#include <string_view>

/// A condition or an action that a row of the tutorial table names, such as "IsMenuReady(frontEnd_store)".
struct TutorialCall {
    std::string name;
    /// The text between the parentheses; none without them.
    std::optional<std::string> parameter;

    static TutorialCall Parse(std::string_view text);
};
