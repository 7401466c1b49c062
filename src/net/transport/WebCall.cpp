/*
 * Sends HTTP requests and, in lockstep, makes their timing independent of how fast the server
 * really is. There the constructor stalls until the reply is in, then withholds it until the
 * world's clock has passed a computed moment. Outside lockstep a call simply runs on while its
 * owner polls IsDone.
 */
#include "net/transport/WebCall.h"

#include <thread>

#include "core/time/ServerClock.h"
#include "engine/base/ParseNumber.h"
#include "engine/robot/Pace.h"
#include "engine/scene/World.h"
#include "net/protocol/RequestForm.h"
#include "net/protocol/TestClock.h"
#include "net/realtime/RealtimeManager.h"

namespace {

constexpr std::chrono::milliseconds longestBriefWait{4};

// A count, so that holds may overlap: lockstep ends when the last one is let go.
int lockstepHolds = 0;

HttpCall Send(HttpRequest request) {
    if (lockstepHolds > 0) {
        request.headers[WireHeader::lockstep] = "1";
        request.headers[gameTimeHeader] = std::to_string(QZUtils::EpochTimeMillis());
    }
    return WorldService<HttpClient>().Send(std::move(request));
}

/// How long the request waits for the first byte of its reply.
double GetPatience(const HttpRequest& request) {
    // The shorter positive limit wins: 600 s and 15 s give 15. Zero means no limit, and without
    // limits the patience is infinite.
    double seconds = std::numeric_limits<double>::infinity();
    for (const std::chrono::duration<double> limit : {request.timeout, request.stallTimeout}) {
        if (limit.count() > 0) seconds = std::min(seconds, limit.count());
    }
    return seconds;
}

const HttpResponse& Await(const HttpCall& call) {
    while (!call.IsDone()) std::this_thread::sleep_for(std::chrono::microseconds(100));
    RealtimeManager::ExpectTexts(ParseNumber<int64_t>(call.GetResponse().GetHeader(WireHeader::pushes)).value_or(0));
    return call.GetResponse();
}

}  // namespace

// patience is declared before call and so is initialized first; in the other order it would be
// read from a request already moved away.
WebCall::WebCall(HttpRequest request) : patience(GetPatience(request)), call(Send(std::move(request))) {
    if (lockstepHolds > 0) AwaitInLockstep();
}

void WebCall::AwaitInLockstep() {
    const double delay =
        ParseNumber<int>(Await(call).GetHeader(WireHeader::delay)).value_or(0) + WorldService<Pace>().DrawDelay();
    // With a patience of 15 s, a delay of 20 s becomes a timeout that shows after 15 s, although
    // the real reply has long been in.
    if (delay >= patience) timeOut = {.failure = NetworkFailure::TimedOut, .error = "Timeout was reached"};
    withheldUntil = World::GetClock().GetRealTime() + std::min(delay, patience);
}

bool WebCall::IsWithheld() const {
    // The comparison includes equality, so a reply without delay still waits until the clock has
    // moved on from the moment of sending.
    return withheldUntil && World::GetClock().GetRealTime() <= *withheldUntil;
}

bool WebCall::IsDone() const {
    return call.IsDone() && !IsWithheld();
}

void WebCall::AwaitBriefly() {
    // Lifts that wait for a reply due at this very moment: sent at 12.0 without delay, it can be
    // used at 12.0. A later due time is left alone.
    if (withheldUntil == World::GetClock().GetRealTime()) withheldUntil.reset();
    const auto deadline = std::chrono::steady_clock::now() + longestBriefWait;
    while (!call.IsDone() && std::chrono::steady_clock::now() < deadline)
        std::this_thread::sleep_for(std::chrono::microseconds(100));
}

bool WebCall::IsInLockstep() {
    return lockstepHolds > 0;
}

Hold WebCall::HoldLockstep() {
    ++lockstepHolds;
    return Hold([] { --lockstepHolds; });
}

HttpResponse WebCall::SendAndWait(HttpRequest request) {
    return Await(Send(std::move(request)));
}

void WebCall::TakeServerTime(const HttpResponse& response) {
    const std::optional<int64_t> milliseconds = ParseNumber<int64_t>(response.GetHeader(WireHeader::serverTime));
    // The millisecond header goes first, as "Date" has whole seconds. If neither can be read, the
    // clock is left as it is.
    const DateTime time = milliseconds ? QZUtils::EpochTimeMillisToUTC(*milliseconds)
                                       : QZUtils::ParseDateTime(response.GetHeader("Date"), zeroDateTime);
    if (time != zeroDateTime) QZUtils::UpdateServerTime(time);
}
