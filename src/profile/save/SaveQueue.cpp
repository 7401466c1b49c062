/*
 * Gathers changes into saves and sends them one at a time. MarkDirty and SaveAndWait just set a
 * due time, and Update sends once it has come. OnAnswer frees the queue and tells the callers whom
 * that save served.
 */
#include "profile/save/SaveQueue.h"

#include <algorithm>
#include <utility>

void SaveQueue::MarkDirty(double now) {
    if (!dueTime) dueTime = now + gatherSeconds;
}

void SaveQueue::SaveAndWait(double now, Completion saved) {
    waiting.push_back(std::move(saved));
    dueTime = now;
}

void SaveQueue::Update(double now) {
    lastUpdateTime = now;
    if (!isSending && dueTime && now >= *dueTime) Send();
}

void SaveQueue::Send() {
    dueTime.reset();
    isSending = true;
    const std::vector<Completion> served = std::exchange(waiting, {});
    send(!served.empty(), Completion(this, [this, served](Outcome how) { OnAnswer(how == Outcome::Done, served); }));
}

void SaveQueue::OnAnswer(bool isStored, const std::vector<Completion>& served) {
    isSending = false;
    // An answer brings no time, so the last update's stands in. Failures in a row wait 1, 2, 4, 8,
    // 16 and then 30 seconds, but a caller who is already waiting keeps the due time that it has
    // set.
    if (!isStored && waiting.empty()) dueTime = lastUpdateTime + retrySeconds;
    retrySeconds = isStored ? gatherSeconds : std::min(2 * retrySeconds, longestRetrySeconds);
    for (const Completion& saved : served) saved.Finish(isStored ? Outcome::Done : Outcome::Failed);
}
