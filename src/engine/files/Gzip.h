#pragma once

#include <string>
#include <string_view>

/// The bytes as one gzip stream.
std::string Zip(std::string_view bytes);
/// Throws unless `gzip` is a whole gzip stream of at most `mostBytes`.
std::string Unzip(std::string_view gzip, size_t mostBytes = 64 << 20);
