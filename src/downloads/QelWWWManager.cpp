#include "downloads/QelWWWManager.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/ReadFile.h"
#include "engine/scene/World.h"
#include "net/transport/WebCall.h"
#include "ui/framework/scenes/SceneFlowManager.h"

namespace fs = std::filesystem;

namespace {

/// The downloads that are running or waiting, oldest first.
struct DownloadQueue {
    std::vector<const WWWInfo*> downloads;

    Hold Join(const WWWInfo* www) {
        downloads.push_back(www);
        return Hold([this, www] { std::erase(downloads, www); });
    }
    bool MayRun(const WWWInfo* www) const {
        return std::cmp_less(std::ranges::find(downloads, www) - downloads.begin(), QelWWWManager::mostAtOnce);
    }
};

std::string DescribeFailure(const HttpResponse& response) {
    if (response.IsSuccess() || response.IsNotModified()) return {};
    if (response.failure == NetworkFailure::TimedOut) return "Timed out & exceeded retry limit";
    if (response.failure != NetworkFailure::None) return "No answer: " + response.error;
    return fmt::format("HTTP status {}", response.status);
}

/// Gives the reason why `read` has refused the bytes, or nothing.
std::string TryToRead(const QelWWWManager::Reader& read, std::string bytes) {
    try {
        read(std::move(bytes));
        return {};
    } catch (const std::exception& error) {
        return error.what();
    }
}

// The tag is written last, so that it never vouches for other bytes. A copy that is lost only costs a download.
void KeepCopy(const HttpResponse& response, const fs::path& copy, const fs::path& tagFile) {
    std::error_code ignored;
    fs::remove(tagFile, ignored);
    if (WriteFileAtomically(copy, response.body)) std::ignore = WriteFileAtomically(tagFile, response.GetEntityTag());
}

}  // namespace

Routine QelWWWManager::Download(std::string url, std::string entityTag, WWWInfo* www) {
    DownloadQueue& queue = WorldService<DownloadQueue>();
    const Hold place = queue.Join(www);
    co_await Until([&queue, www] { return queue.MayRun(www); });

    const HttpRequest request{.url = url, .entityTag = entityTag, .timeout = {}, .stallTimeout = stallLimit};
    for (int restarts = 0;; ++restarts) {
        const WebCall call(request);
        while (!call.IsDone()) co_await NextFrame();
        www->response = call.GetResponse();
        // A battle must not be interrupted by an alert, so its downloads keep trying until it is over.
        const bool mayRestart = restarts < restartLimit || SceneFlowManager::InBattleScene();
        if (www->response.failure != NetworkFailure::TimedOut || !mayRestart) break;
        Log::Warning("The download of {} has stalled and starts again", url);
    }
    www->error = DescribeFailure(www->response);
}

Routine QelWWWManager::LoadFromCacheOrDownload(std::string url, fs::path copy, Reader read, WWWInfo* www) {
    const fs::path tagFile = copy.string() + ".GrindleEtag";
    const std::string tag = ReadWholeFile(tagFile).value_or("");
    co_await Download(url, tag, www);
    // Either we or the server may refuse a tag that was damaged.
    constexpr int badRequest = 400;
    const bool isRefused = www->response.failure == NetworkFailure::BadRequest || www->response.status == badRequest;
    const bool hasUnusableTag = !tag.empty() && isRefused;
    if (www->response.IsNotModified() || hasUnusableTag) {
        if (!hasUnusableTag && TryToRead(read, ReadWholeFile(copy).value_or("")).empty()) co_return;
        co_await Download(url, "", www);
    }
    if (www->error.empty()) www->error = TryToRead(read, www->response.body);
    if (www->error.empty()) KeepCopy(www->response, copy, tagFile);
}
