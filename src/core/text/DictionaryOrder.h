#pragma once

#include <string>
#include <string_view>

/// Turns a text into bytes that compare as a dictionary orders words, so that "Ärger" stands before "Zorn".
std::string GetDictionaryKey(std::string_view text);
