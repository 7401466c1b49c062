/*
 * Sends a HEAD request, waits as a routine until it is done and passes the parsed `Content-Length`
 * to `answer`.
 */
#include "downloads/WebFileSize.h"

#include "core/json/TextValues.h"
#include "engine/network/HttpClient.h"
#include "engine/scene/World.h"
#include "services/analytics/TechnicalEvents.h"

Routine GetWebFileSize(std::string url, std::function<void(std::optional<int64_t>)> answer) {
    const HttpCall call = WorldService<HttpClient>().Send({.url = url, .method = "HEAD"});
    co_await Until([&call] { return call.IsDone(); });

    const HttpResponse& response = call.GetResponse();
    // A failed request is treated like a missing length, so `answer` is called on either path.
    const std::string length = response.IsSuccess() ? response.GetHeader("Content-Length") : "";
    const std::optional<int64_t> size = QZUtils::TryParseInvariant<int64_t>(length);
    if (size) Analytics::ReportStartupTime("GET_WEB_SIZE : " + url);
    answer(size);
}
