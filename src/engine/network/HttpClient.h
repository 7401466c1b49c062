#pragma once

#include <memory>

#include "engine/network/Http.h"

/// One request on its way. A routine keeps it and waits until it is done; letting go of it cancels the request.
class [[nodiscard]] HttpCall {
public:
    struct State;
    explicit HttpCall(std::shared_ptr<State> state) : state(std::move(state)) {}

    /// Becomes true at the latest when the request's time is up.
    bool IsDone() const;
    /// The share of the answer that has come, 0 to 1; 0 as long as its size is unknown.
    float GetProgress() const;
    /// Throws before the call is done.
    const HttpResponse& GetResponse() const;

private:
    std::shared_ptr<State> state;
};

/// Sends requests side by side on a thread of its own. They share connections and cookies, and a server's
/// certificate is always checked.
class HttpClient {
public:
    HttpClient();
    /// Calls that are still on their way end as broken.
    ~HttpClient();

    HttpCall Send(HttpRequest request);

private:
    class Worker;
    std::unique_ptr<Worker> worker;
};
