#pragma once

#include <map>
#include <string_view>

/// Functions that features register from their own sources, by rank and name. Those of one rank go by their names,
/// because the order in which they register is up to the linker.
template <class Function>
using RankedFunctions = std::multimap<std::pair<int, std::string_view>, Function>;
