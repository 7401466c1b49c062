#pragma once

#include <string>
#include <string_view>
#include <vector>

/// A call as the story's texts write it: "SetChar(SS_oma, 2)". A parameter can hold neither a comma nor a quote.
struct TextMethodCall {
    explicit TextMethodCall(std::string_view text);

    std::string Name;
    std::vector<std::string> Params;

    /// `T` is `std::string` or int. What is missing or unreadable gives an empty text or 0.
    template <class T>
    T GetParam(size_t index) const;
};
