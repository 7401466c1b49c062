#pragma once

#include <string>
#include <string_view>

/// Signatures with a shared key.
namespace Hmac {

/// HMAC-SHA256, in Base64.
std::string Sign(std::string_view text, std::string_view key);
/// The time that it takes tells nothing of where two signatures differ.
bool AreEqual(std::string_view a, std::string_view b);

}  // namespace Hmac
