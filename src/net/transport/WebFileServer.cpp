/*
 * Downloads, uploads and deletes files on a web server, guarding against lost updates with entity
 * tags. Get, Put and Delete differ in method and conditions, and share Exchange, which polls a
 * WebCall once per frame and copies its progress into the WebFile. TakeResponse then turns the
 * reply into a result, an error text and, on success, a new tag.
 */
#include "net/transport/WebFileServer.h"

#include "core/codecs/Md5.h"
#include "engine/routines/Waits.h"
#include "net/transport/WebCall.h"

namespace {

constexpr std::chrono::minutes downloadTimeLimit{10};
constexpr std::chrono::seconds longestStall{15};

/// The digest that an entity tag consists of, or an empty text for another kind of tag.
std::string_view GetDigest(std::string_view entityTag) {
    constexpr size_t digits = 32;
    // A digest tag is 34 characters long: 32 lower-case hex digits between quotes. The search
    // starts at 1, so the first character that is no digit must be the closing quote at 33.
    const bool isDigest =
        entityTag.size() == digits + 2 && entityTag.find_first_not_of("0123456789abcdef", 1) == digits + 1;
    // This is a view into the tag, so the caller must keep the tag's text alive while using it.
    return isDigest ? entityTag.substr(1, digits) : "";
}

WebFile::Result Classify(const HttpResponse& response) {
    if (response.IsSuccess()) return WebFile::Result::Done;
    switch (response.status) {
    case 304: return WebFile::Result::NotModified;
    case 404: return WebFile::Result::Missing;
    case 412: return WebFile::Result::Conflict;
    default: return WebFile::Result::Failed;
    }
}

void TakeResponse(WebFile& file, const HttpResponse& response, bool isDownload) {
    WebCall::TakeServerTime(response);
    file.result = Classify(response);
    file.error = response.status == 0 ? response.error : fmt::format("Status {}", response.status);
    // On any other result the file keeps its old tag and bytes; after 304 these are still current.
    if (file.result != WebFile::Result::Done) return;

    const std::string entityTag = response.GetEntityTag();
    // The check applies to downloads whose tag is a digest; with other tags the body is taken as
    // it came.
    if (isDownload && !GetDigest(entityTag).empty() && GetDigest(entityTag) != Md5Sum(response.body)) {
        file.result = WebFile::Result::Failed;
        file.error = "The file does not match its digest";
        return;
    }
    file.error.clear();
    file.entityTag = entityTag;
    if (isDownload) file.bytes = response.body;
}

// Sharing ownership keeps the file alive until the reply has been written into it, even if the
// caller lets go.
Routine Exchange(std::shared_ptr<WebFile> file, HttpRequest request) {
    const bool isDownload = request.method == "GET";
    request.url = file->url;
    request.digestLogin = file->login;
    request.timeout = downloadTimeLimit;
    // In lockstep the shorter limit counts, so a reply delayed by 15 s or more times out despite
    // the ten minutes.
    request.stallTimeout = longestStall;
    const WebCall call(std::move(request));
    while (!call.IsDone()) {
        file->progress = call.GetProgress();
        co_await NextFrame();
    }
    file->progress = 1;
    TakeResponse(*file, call.GetResponse(), isDownload);
}

HttpHeaders RequireTag(const std::string& entityTag) {
    return entityTag.empty() ? HttpHeaders() : HttpHeaders{{"If-Match", entityTag}};
}

}  // namespace

Routine WebFileServer::Get(std::shared_ptr<WebFile> file) {
    return Exchange(file, {.entityTag = file->entityTag});
}

Routine WebFileServer::Put(std::shared_ptr<WebFile> file) {
    // Without a known tag, the upload demands that no file exists yet; with one, that the server's
    // file still has it. Otherwise the server answers 412, which becomes Conflict and leaves the
    // other version in place.
    const HttpHeaders condition =
        file->entityTag.empty() ? HttpHeaders{{"If-None-Match", "*"}} : RequireTag(file->entityTag);
    return Exchange(file, {.method = "PUT", .headers = condition, .body = file->bytes});
}

Routine WebFileServer::Delete(std::shared_ptr<WebFile> file) {
    // Unlike Put, an empty tag sets no condition here, so the file is deleted whatever its
    // version.
    return Exchange(file, {.method = "DELETE", .headers = RequireTag(file->entityTag)});
}
