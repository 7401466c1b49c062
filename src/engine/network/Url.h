#pragma once

#include <optional>
#include <string>

/// The parts of an absolute address.
struct Url {
    /// In lower case.
    std::string scheme;
    /// An IPv6 address keeps its square brackets.
    std::string host;
    /// Empty if the address names none.
    std::string port;
    /// The path without its escapes.
    std::string path;
    /// Path and query.
    std::string target;

    static std::optional<Url> Parse(const std::string& text);

    bool IsWeb() const { return scheme == "http" || scheme == "https"; }
    bool IsLoopback() const { return host == "localhost" || host == "127.0.0.1" || host == "[::1]"; }
};
