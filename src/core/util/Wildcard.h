#pragma once

#include <string_view>

/// In `pattern`, "*" stands for any run of characters and "?" for one.
bool WildcardMatch(std::string_view text, std::string_view pattern);
