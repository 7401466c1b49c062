#pragma once

#include <chrono>
#include <filesystem>
#include <map>
#include <string>

using HttpHeaders = std::map<std::string, std::string>;

/// Why a connection gave no answer.
enum class NetworkFailure { None, BadRequest, Unreachable, Untrusted, TimedOut, Broken };

/// What `HttpClient` sends.
struct HttpRequest {
    std::string url;
    std::string method = "GET";
    /// A redirect to another scheme, host or port does not get these.
    HttpHeaders headers;
    std::string body;
    /// The tag of the copy that the caller already has; if that is still current, the answer is "not modified".
    std::string entityTag;
    /// The limit for the whole exchange. A download of unknown size sets it to 0, which means none.
    std::chrono::milliseconds timeout = std::chrono::seconds(30);
    /// The request also times out when no byte of the answer has come for this long; 0 means never.
    std::chrono::milliseconds stallTimeout{};
    /// A larger body, as sent or unpacked, ends the request as broken.
    size_t mostBytes = 64 << 20;
    /// A PEM file with the authority of a private server; when empty, the system's authorities are trusted.
    std::filesystem::path trustedCertificates;
    /// "user:password", for a server that asks for an HTTP digest log-in.
    std::string digestLogin;
};

/// A server's answer, or the reason why none came.
struct HttpResponse {
    /// 0 after a failure.
    int status = 0;
    /// By lower-case name; the values of a repeated header are joined with commas.
    HttpHeaders headers;
    std::string body;
    NetworkFailure failure = NetworkFailure::None;
    std::string error;

    bool IsSuccess() const { return status / 100 == 2; }
    bool IsNotModified() const { return status == 304; }
    /// Whatever the case of the name; empty if there is no such header.
    std::string GetHeader(const std::string& name) const;
    std::string GetEntityTag() const { return GetHeader("ETag"); }
    void AddHeader(const std::string& name, std::string_view value);
};

/// False if a name or value holds a line break, with which it could pass for further headers.
bool AreWellFormed(const HttpHeaders& headers);
