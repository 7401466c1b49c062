#pragma once

#include <string_view>

/// What a faction may be called. The game says which of these rules a name breaks, and the server checks it again.
namespace FactionName {

inline constexpr int shortest = 3;
inline constexpr int longest = 18;

/// Only letters of any script, digits and blanks.
bool IsPlain(std::string_view name);
/// Whether the name keeps all rules, also that against rude words.
bool IsFit(std::string_view name);

}  // namespace FactionName
