#pragma once

#include <string>
#include <string_view>

/// Bytes as text in the standard alphabet, with padding.
class Base64 {
public:
    static std::string Encode(std::string_view bytes);
    /// Throws for a text that is not Base64.
    static std::string Decode(std::string_view text);
};

/// Bytes as text that may stand in a URL: "-" and "_" for "+" and "/", and no padding.
class Base64Url {
public:
    static std::string Encode(std::string_view bytes);
    /// Throws for a text that is not Base64.
    static std::string Decode(std::string_view text);
    /// The same text in the standard alphabet, with padding.
    static std::string ToBase64(std::string_view text);
};
