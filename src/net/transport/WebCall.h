#pragma once

#include <optional>

#include "engine/base/Hold.h"
#include "engine/network/HttpClient.h"

/// One HTTP exchange of the game, sent with the world's client. Every request and download goes through one, so that
/// headless runs are the same on any machine. Letting go of it cancels it.
class [[nodiscard]] WebCall {
public:
    explicit WebCall(HttpRequest request);

    /// Becomes true at the latest when the request's time is up.
    bool IsDone() const;
    /// Holds the frame up for a few milliseconds, in which a near server answers, so that the reply costs no whole
    /// frame.
    void AwaitBriefly();
    /// From 0 to 1.
    float GetProgress() const { return IsWithheld() ? 0 : call.GetProgress(); }
    /// Throws before the call is done.
    const HttpResponse& GetResponse() const { return timeOut ? *timeOut : call.GetResponse(); }

    /// While this is held, no game time passes while a reply is on its way: each one is there in the next frame,
    /// unless a test told the server to delay it.
    static Hold HoldLockstep();
    static bool IsInLockstep();
    /// Stalls the program until the reply is in. It is for test controls and for the program's last moments.
    static HttpResponse SendAndWait(HttpRequest request);
    /// Sets the client's copy of the server's clock from a reply of the game server or the web file server.
    static void TakeServerTime(const HttpResponse& response);

private:
    void AwaitInLockstep();
    bool IsWithheld() const;

    /// In seconds.
    double patience;
    HttpCall call;
    /// In lockstep, the reply is withheld until the world's real time has passed this.
    std::optional<double> withheldUntil;
    std::optional<HttpResponse> timeOut;
};
