#pragma once

#include <string_view>

// Tables and replies write an amount of an item as "HardCurrency:5".
namespace ItemText {

/// The text before the first ":", untrimmed.
std::string_view GetId(std::string_view text);
/// An id alone means 1, and an amount that is no number 0.
int GetAmount(std::string_view text);

}  // namespace ItemText
