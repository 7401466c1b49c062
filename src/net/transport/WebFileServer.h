#pragma once

#include <memory>
#include <string>

#include "engine/routines/Routine.h"

struct HttpRequest;
struct HttpResponse;

/// One exchange with the web file server, which keeps the content archives. Each one tries once, within a time limit,
/// and sets the client's copy of the server's clock.
///
///     const auto file = std::make_shared<WebFile>(url, cachedTag);
///     co_await WebFileServer::Get(file);
struct WebFile {
    enum class Result {
        Failed,
        Done,
        /// The server's copy still has the tag that `Get` was given.
        NotModified,
        /// The server's copy no longer has the tag that `Put` or `Delete` was given.
        Conflict,
        Missing,
    };

    std::string url;
    /// The tag of the caller's copy, or empty. Once done, that of the server's copy.
    std::string entityTag;
    std::string bytes;
    /// "user:password", for a server that asks for an HTTP digest log-in.
    std::string login;
    Result result = Result::Failed;
    /// Why it is not done, for the log.
    std::string error;
    float progress = 0;

    explicit WebFile(std::string url, std::string entityTag = {})
        : url(std::move(url)), entityTag(std::move(entityTag)) {}
};

class WebFileServer {
public:
    /// A download whose tag is an MD5 digest fails unless its bytes have that digest.
    static Routine Get(std::shared_ptr<WebFile> file);
    /// With an empty tag, it only makes a file that is not there yet.
    static Routine Put(std::shared_ptr<WebFile> file);
    static Routine Delete(std::shared_ptr<WebFile> file);
};
