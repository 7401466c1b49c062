/*
 * Runs HTTP requests through libcurl's multi interface on one worker thread. `Send` checks a
 * request and puts it on a waiting list under a mutex; the worker moves it to its running list,
 * drives all transfers together and follows a redirect by starting the same transfer again. The
 * caller's `HttpCall` owns the shared state and the transfer only has a weak pointer to it, so
 * letting go of the call is what cancels. The worker and the caller share no lock for the
 * response: `done` alone hands it over.
 */
#include "engine/network/HttpClient.h"

#include <curl/curl.h>

#include <atomic>
#include <list>
#include <mutex>
#include <thread>
#include <utility>

#include "engine/base/Log.h"
#include "engine/files/Gzip.h"
#include "engine/network/Url.h"

/// The response is written once, before `done` is set.
struct HttpCall::State {
    HttpResponse response;
    std::atomic<float> progress = 0;
    std::atomic<bool> done = false;
};

namespace {

using SteadyClock = std::chrono::steady_clock;

constexpr int mostRedirects = 5;
/// An answer that stays slower than this for four times the stall limit counts as stalled.
constexpr long leastBytesPerSecond = 1000;
/// How soon the worker notices a call that is cancelled or late.
constexpr int busyWaitMilliseconds = 50;
// This can be long because both a new request and a stop wake the poll.
constexpr int idleWaitMilliseconds = 60'000;

// The default also takes in calls cut off at shutdown and bodies over the size limit.
NetworkFailure Classify(CURLcode code) {
    switch (code) {
    case CURLE_COULDNT_RESOLVE_HOST:
    case CURLE_COULDNT_RESOLVE_PROXY:
    case CURLE_COULDNT_CONNECT: return NetworkFailure::Unreachable;
    case CURLE_PEER_FAILED_VERIFICATION:
    case CURLE_SSL_CACERT_BADFILE: return NetworkFailure::Untrusted;
    case CURLE_OPERATION_TIMEDOUT: return NetworkFailure::TimedOut;
    default: return NetworkFailure::Broken;
    }
}

/// The worker's side of a call.
class Transfer {
public:
    Transfer(HttpRequest request, Url url, std::weak_ptr<HttpCall::State> call)
        : request(std::move(request)), url(std::move(url)), call(std::move(call)) {}

    CURL* GetHandle() const { return handle.get(); }
    bool IsCancelled() const { return call.expired(); }
    // Both clocks start when the transfer is created, so time on the waiting list and all
    // redirects count towards `timeout`. Header lines and body bytes move only `lastByte`.
    bool IsLate() const {
        const auto isOver = [](SteadyClock::time_point since, std::chrono::milliseconds limit) {
            return limit.count() > 0 && SteadyClock::now() - since >= limit;
        };
        return isOver(start, request.timeout) || isOver(lastByte, request.stallTimeout);
    }

    void Prepare(CURLSH* cookies) {
        Set(CURLOPT_URL, request.url.c_str());
        Set(CURLOPT_SHARE, cookies);
        Set(CURLOPT_COOKIEFILE, "");
        // The body is unpacked here, because libcurl takes a gzip stream that is cut short for a whole one.
        Set(CURLOPT_ACCEPT_ENCODING, "gzip");
        // `Receive` therefore gets and counts the packed bytes, and `TakeResponse` unpacks them at
        // the end.
        Set(CURLOPT_HTTP_CONTENT_DECODING, 0L);
        // Keeps libcurl from using signals for its time limits, which does not go with several
        // threads.
        Set(CURLOPT_NOSIGNAL, 1L);
        // Else ending a call would wait for its name look-up, and all other calls with it.
        Set(CURLOPT_QUICK_EXIT, 1L);
        Set(CURLOPT_HEADERFUNCTION, &Transfer::ReceiveHeader);
        Set(CURLOPT_HEADERDATA, this);
        Set(CURLOPT_WRITEFUNCTION, &Transfer::Receive);
        Set(CURLOPT_WRITEDATA, this);
        if (request.stallTimeout.count() > 0) {
            Set(CURLOPT_LOW_SPEED_LIMIT, leastBytesPerSecond);
            // libcurl takes whole seconds, and 0 would turn the check off, so this rounds up: a
            // stall limit of 300 ms gives 1200 ms, and that becomes 2 s.
            Set(CURLOPT_LOW_SPEED_TIME,
                long(std::chrono::ceil<std::chrono::seconds>(4 * request.stallTimeout).count()));
        }
        PrepareRoute();
        PrepareMethod();
        PrepareHeaders();
    }

    /// Tells whether the answer was a redirect that may be followed; the transfer then wants to be started again.
    /// libcurl would follow by itself, but take our headers to any host.
    bool TakeRedirect() {
        const char* location = GetRedirect();
        const std::optional<Url> next = location ? Url::Parse(location) : std::nullopt;
        // From http both http and https may follow, but from https only https. An unreadable
        // address is refused as well.
        const bool isAllowed = next && (next->scheme == "https" || (next->IsWeb() && url.scheme != "https"));
        // The fifth redirect is still followed; the sixth is not, and `TakeResponse` then reports
        // it as an error.
        if (!isAllowed || ++redirects > mostRedirects) return false;

        if (next->scheme != url.scheme || next->host != url.host || next->port != url.port) request.headers.clear();
        // The text belongs to the handle, so it is copied before the handle runs again.
        request.url = location;
        url = *next;
        // Else the redirect's own page would stand in front of the final answer.
        body.clear();
        return true;
    }

    void Finish(CURLcode code) {
        const std::shared_ptr<HttpCall::State> state = call.lock();
        if (!state) return;
        // `TakeResponse` throws for answers that are broken or cannot be unpacked. Caught here,
        // this ends one call and not the worker thread.
        try {
            state->response =
                code == CURLE_OK ? TakeResponse() : HttpResponse{.failure = Classify(code), .error = Describe(code)};
        } catch (const std::exception& error) {
            state->response = {.failure = NetworkFailure::Broken, .error = error.what()};
        }
        // Set before `done`, so that a caller who sees the call done also finds the progress at 1,
        // even after a failure.
        state->progress = 1;
        state->done = true;
    }

private:
    template <class Value>
    void Set(CURLoption option, Value value) {
        // The function is variadic and converts nothing, so a value must have the very type that
        // the option expects: `1L` where a long is read, `curl_off_t` for large sizes.
        curl_easy_setopt(handle.get(), option, value);
    }

    /// Null unless a request that only reads was sent elsewhere.
    const char* GetRedirect() const {
        const char* location = nullptr;
        // For other methods the pointer stays null, so a redirected POST is neither repeated nor
        // an error: the caller gets the 3xx answer itself.
        if (request.method == "GET" || request.method == "HEAD")
            curl_easy_getinfo(handle.get(), CURLINFO_REDIRECT_URL, &location);
        return location;
    }

    static std::string Describe(CURLcode code) {
        // A write error arises when `Receive` takes fewer bytes than it was offered, which it does
        // at the size limit.
        return code == CURLE_WRITE_ERROR ? "The answer is too large" : curl_easy_strerror(code);
    }

    void PrepareRoute() {
        // A proxy from the environment would look for the loopback address on its own machine, so
        // these hosts are reached directly.
        if (url.IsLoopback()) Set(CURLOPT_NOPROXY, "localhost,127.0.0.1,::1");
        if (!request.trustedCertificates.empty()) Set(CURLOPT_CAINFO, request.trustedCertificates.c_str());
        if (request.digestLogin.empty()) return;
        Set(CURLOPT_HTTPAUTH, CURLAUTH_DIGEST);
        Set(CURLOPT_USERPWD, request.digestLogin.c_str());
    }

    void PrepareMethod() {
        if (request.method == "GET") return;
        if (request.method == "HEAD") return Set(CURLOPT_NOBODY, 1L);
        Set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
        // The size is given because a body may contain zero bytes. libcurl does not copy the body,
        // so `request` must keep it unchanged until the transfer has ended.
        Set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
        Set(CURLOPT_POSTFIELDS, request.body.data());
    }

    void PrepareHeaders() {
        // Without this, a large body would first wait for the server's go-ahead.
        curl_slist* list = curl_slist_append(nullptr, "Expect:");
        // `Send` has set this already, but a redirect to another place clears the headers, and
        // this puts the tag back.
        if (!request.entityTag.empty()) request.headers["If-None-Match"] = request.entityTag;
        for (const auto& [name, value] : request.headers) {
            // libcurl reads "Name:" as an order to leave the header out; "Name;" is its way to
            // send one with an empty value.
            list = curl_slist_append(list, (value.empty() ? name + ";" : name + ": " + value).c_str());
        }
        // libcurl only keeps a pointer to the list, so it has to live as long as the transfer.
        // After a redirect this frees the list of the previous request.
        headerList.reset(list);
        Set(CURLOPT_HTTPHEADER, list);
    }

    static size_t ReceiveHeader(char* bytes, size_t, size_t count, void* self) {
        Transfer& transfer = *static_cast<Transfer*>(self);
        const std::string_view line(bytes, count);
        // One transfer can bring several answers, such as a digest challenge before the real one.
        // Each begins with a status line, so the flag ends up telling about the last.
        if (line.starts_with("HTTP/")) transfer.areHeadersWhole = false;
        if (line == "\r\n" || line == "\n") transfer.areHeadersWhole = true;
        transfer.lastByte = SteadyClock::now();
        return count;
    }

    static size_t Receive(char* bytes, size_t, size_t count, void* self) {
        Transfer& transfer = *static_cast<Transfer*>(self);
        // Any result other than `count` makes libcurl end the transfer with a write error.
        if (transfer.body.size() + count > transfer.request.mostBytes) return 0;
        transfer.body.append(bytes, count);
        transfer.lastByte = SteadyClock::now();
        transfer.TellProgress();
        return count;
    }

    void TellProgress() {
        curl_off_t received = 0;
        curl_off_t size = 0;
        curl_easy_getinfo(handle.get(), CURLINFO_SIZE_DOWNLOAD_T, &received);
        curl_easy_getinfo(handle.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &size);
        const std::shared_ptr<HttpCall::State> state = call.lock();
        // The size is not positive while it is unknown, and the progress then stays as it was.
        // With 250 of 1000 bytes it becomes 0.25.
        if (state && size > 0) state->progress = float(received) / float(size);
    }

    HttpResponse TakeResponse() {
        if (!areHeadersWhole) Throw("The answer ends inside its headers");
        // A redirect that is still there at this point is one that `TakeRedirect` has refused.
        if (GetRedirect()) Throw("The redirect cannot be followed");
        // Selects the headers of the last answer, so that those of a digest challenge are not
        // mixed in.
        constexpr int lastAnswer = -1;
        long status = 0;
        curl_easy_getinfo(handle.get(), CURLINFO_RESPONSE_CODE, &status);
        HttpResponse response{.status = int(status), .body = std::move(body)};
        curl_header* header = nullptr;
        while ((header = curl_easy_nextheader(handle.get(), CURLH_HEADER, lastAnswer, header))) {
            response.AddHeader(header->name, header->value);
        }
        // An answer to HEAD may name an encoding and yet have no body to unpack.
        if (response.GetHeader("Content-Encoding") == "gzip" && !response.body.empty()) {
            response.body = Unzip(response.body, request.mostBytes);
        }
        return response;
    }

    HttpRequest request;
    Url url;
    std::weak_ptr<HttpCall::State> call;
    SteadyClock::time_point start = SteadyClock::now();
    SteadyClock::time_point lastByte = start;
    int redirects = 0;
    bool areHeadersWhole = false;
    std::string body;
    std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> headerList{nullptr, curl_slist_free_all};
    // Declared last and so destroyed first, while the header list and the request that it points
    // to still exist.
    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> handle{curl_easy_init(), curl_easy_cleanup};
};

}  // namespace

// Only `waiting` is shared between threads and guarded by the mutex. `running` belongs to the
// worker's thread, and so does `multi`, except for the wake-up, which libcurl allows from any
// thread.
class HttpClient::Worker {
public:
    Worker() {
        curl_share_setopt(cookies.get(), CURLSHOPT_SHARE, CURL_LOCK_DATA_COOKIE);
        thread = std::jthread([this](std::stop_token stop) { Run(stop); });
    }

    void Add(HttpRequest request, Url url, std::weak_ptr<HttpCall::State> call) {
        const std::lock_guard lock(mutex);
        waiting.emplace_back(std::move(request), std::move(url), std::move(call));
        // A wake-up that comes while the worker is not polling makes its next poll return at once,
        // so none is lost.
        curl_multi_wakeup(multi.get());
    }

private:
    void Run(std::stop_token stop) {
        const std::stop_callback wake(stop, [this] { curl_multi_wakeup(multi.get()); });
        while (!stop.stop_requested()) {
            StartWaiting();
            Advance();
            curl_multi_poll(multi.get(), nullptr, 0, running.empty() ? idleWaitMilliseconds : busyWaitMilliseconds,
                            nullptr);
        }
        // Requests added since the last round are taken over too, so that they also get an end and
        // their callers do not wait for ever.
        StartWaiting();
        EndIf([](Transfer&) { return true; }, CURLE_ABORTED_BY_CALLBACK);
    }

    void StartWaiting() {
        const std::lock_guard lock(mutex);
        for (Transfer& transfer : waiting) Start(transfer);
        // Splicing relinks the list nodes without moving a transfer. That matters because libcurl
        // already holds pointers into it.
        running.splice(running.end(), waiting);
    }

    void Start(Transfer& transfer) {
        transfer.Prepare(cookies.get());
        curl_multi_add_handle(multi.get(), transfer.GetHandle());
    }

    // Cancelled calls go first, to save work on them. Late ones go last, so that an answer
    // completed in this very round still counts.
    void Advance() {
        EndIf([](Transfer& transfer) { return transfer.IsCancelled(); }, CURLE_ABORTED_BY_CALLBACK);
        int unused = 0;
        curl_multi_perform(multi.get(), &unused);
        while (const CURLMsg* message = curl_multi_info_read(multi.get(), &unused)) {
            // The result is passed by value because the message is no longer valid once its handle
            // is removed.
            OnAnswered(*std::ranges::find(running, message->easy_handle, &Transfer::GetHandle), message->data.result);
        }
        EndIf([](Transfer& transfer) { return transfer.IsLate(); }, CURLE_OPERATION_TIMEDOUT);
    }

    void OnAnswered(Transfer& answered, CURLcode code) {
        if (code == CURLE_OK && answered.TakeRedirect()) {
            // A handle has to leave the multi handle before it can be set up and added again.
            curl_multi_remove_handle(multi.get(), answered.GetHandle());
            return Start(answered);
        }
        // This destroys the transfer, so `answered` must not be used afterwards.
        EndIf([&](Transfer& transfer) { return &transfer == &answered; }, code);
    }

    template <class Condition>
    void EndIf(Condition condition, CURLcode code) {
        running.remove_if([&](Transfer& transfer) {
            if (!condition(transfer)) return false;
            transfer.Finish(code);
            curl_multi_remove_handle(multi.get(), transfer.GetHandle());
            return true;
        });
    }

    std::unique_ptr<CURLSH, decltype(&curl_share_cleanup)> cookies{curl_share_init(), curl_share_cleanup};
    std::unique_ptr<CURLM, decltype(&curl_multi_cleanup)> multi{curl_multi_init(), curl_multi_cleanup};
    std::mutex mutex;
    std::list<Transfer> waiting;
    std::list<Transfer> running;
    // Declared last, so that it is stopped and joined before the lists and libcurl handles it uses
    // are destroyed.
    std::jthread thread;
};

HttpClient::HttpClient() {
    // A local static runs once even with several clients, and here before the first worker creates
    // a handle.
    [[maybe_unused]] static const CURLcode once = curl_global_init(CURL_GLOBAL_DEFAULT);
    worker = std::make_unique<Worker>();
}

HttpClient::~HttpClient() = default;

HttpCall HttpClient::Send(HttpRequest request) {
    const auto state = std::make_shared<HttpCall::State>();
    // Added before the check below, so that the tag is tested for line breaks like any other
    // header.
    if (!request.entityTag.empty()) request.headers["If-None-Match"] = request.entityTag;

    const std::optional<Url> url = Url::Parse(request.url);
    if (url && url->IsWeb() && AreWellFormed(request.headers)) {
        worker->Add(std::move(request), *url, state);
    } else {
        // A refused request never reaches the worker; its call is done at once, and the caller
        // handles it like any other failure.
        state->response = {.failure = NetworkFailure::BadRequest, .error = "Malformed address or header"};
        state->done = true;
    }
    return HttpCall(state);
}

bool HttpCall::IsDone() const {
    return state->done;
}

float HttpCall::GetProgress() const {
    return state->progress;
}

const HttpResponse& HttpCall::GetResponse() const {
    // Once `done` is seen as true, the response is complete and is not written again, so the
    // reference can be read without a lock.
    if (!IsDone()) Throw("The response has not come yet");
    return state->response;
}
