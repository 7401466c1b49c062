#pragma once

#include <string>
#include <string_view>

/// 32 lower-case hexadecimal digits. It tells a damaged download from a whole one, not a forged one from a true one.
std::string Md5Sum(std::string_view bytes);
