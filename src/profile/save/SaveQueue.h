#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/base/Completion.h"
#include "engine/base/Object.h"

/// Decides when a save leaves. One is on its way at a time, so none overtakes another; what is asked for meanwhile
/// leaves after it, as one; and a save that failed is tried again with the state of that moment. Times are seconds
/// of any steady clock.
class SaveQueue : public Object {
public:
    /// Writes the profile as it is now, sends it, and tells whether the server has stored it.
    using Sender = std::function<void(bool isAwaited, Completion stored)>;

    static constexpr double gatherSeconds = 1;
    static constexpr double longestRetrySeconds = 30;

    explicit SaveQueue(Sender send) : send(std::move(send)) {}

    /// The save leaves once `gatherSeconds` have passed.
    void MarkDirty(double now);
    /// The save leaves as soon as it can. `saved` hears whether the server has stored it.
    void SaveAndWait(double now, Completion saved);
    /// Sends a save that is due.
    void Update(double now);
    bool IsBusy() const { return dueTime || isSending; }

private:
    void Send();
    void OnAnswer(bool isStored, const std::vector<Completion>& served);

    Sender send;
    /// This is the dirty mark: it is set while there are changes that no save on its way holds.
    std::optional<double> dueTime;
    std::vector<Completion> waiting;
    bool isSending = false;
    double lastUpdateTime = 0;
    double retrySeconds = gatherSeconds;
};
