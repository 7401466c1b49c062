#include "core/loading/WebFileSize.h"

#include "core/json/TextValues.h"
#include "engine/network/HttpClient.h"
#include "engine/scene/World.h"

Routine GetWebFileSize(std::string url, std::function<void(std::optional<int64_t>)> answer) {
    const HttpCall call = WorldService<HttpClient>().Send({.url = url, .method = "HEAD"});
    co_await Until([&call] { return call.IsDone(); });

    const HttpResponse& response = call.GetResponse();
    const std::string length = response.IsSuccess() ? response.GetHeader("Content-Length") : "";
    answer(QZUtils::TryParseInvariant<int64_t>(length));
}
