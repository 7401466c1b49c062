#pragma once

#include <string>
#include <string_view>

namespace QZUtils {

/// The bytes as one gzip stream.
std::string Zip(std::string_view bytes);
/// Throws unless `gzip` is a whole gzip stream.
std::string Unzip(std::string_view gzip);

}  // namespace QZUtils
