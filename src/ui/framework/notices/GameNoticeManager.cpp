/*
 * Plays notices one after another from two lists: those that wait for their context and those that
 * are ready. Adding an immediate notice, activating a context and completing a notice all lead to
 * `StartNextNotice`, which goes on until a notice stays up or none is ready. While `showing` is
 * set nothing else starts; completion or a discard empties it. The store is told of what is added
 * and removed here, so it follows both lists.
 */
#include "ui/framework/notices/GameNoticeManager.h"

#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "ui/framework/notices/UIScreenNoticeNode.h"

COMPONENT(GameNoticeManager);

namespace {

constexpr double stalledSeconds = 10;

const std::string& GetID(const BasicNoticeNode::Pointer& node) {
    return node->GetNoticeData().ID;
}

GameNoticeTriggerContext GetContext(const BasicNoticeNode::Pointer& node) {
    return node->GetNoticeData().triggerContext;
}

bool IsImmediate(const BasicNoticeNode::Pointer& node) {
    return GetContext(node) == GameNoticeTriggerContext::Immediately;
}

}  // namespace

bool GameNoticeManager::AddNoticeNodeToQueue(BasicNoticeNode::Pointer node) {
    if (showing && GetID(showing) == GetID(node)) {
        node->Drop();
        return false;
    }
    for (Nodes* nodes : {&waitingForContext, &noticeQueue}) {
        const auto same = std::ranges::find(*nodes, GetID(node), GetID);
        if (same == nodes->end()) continue;
        // The replacement takes over the place in the list: with A, B and C waiting, a new B is
        // still second.
        Discard(std::exchange(*same, node));
        Neighbour<INoticeStore>().AddNotice(node);
        return false;
    }

    Neighbour<INoticeStore>().AddNotice(node);
    (IsImmediate(node) ? noticeQueue : waitingForContext).push_back(node);
    if (IsImmediate(node)) StartNextNotice();
    return true;
}

// Notices that complete at once call back in here; the outermost call plays them all, without recursion.
void GameNoticeManager::StartNextNotice() {
    // Set before the guard, so that a nested call, which returns on the next line, still sends the
    // outer loop round again.
    mustLookAgain = true;
    if (std::exchange(isStarting, true)) return;
    while (std::exchange(mustLookAgain, false) && !showing) {
        if (noticeQueue.empty()) {
            onAllNoticesComplete.Raise();
            // This overrides what a nested call has set. A listener that calls `StartNextNotice`
            // without adding anything would otherwise have the event raised without end.
            mustLookAgain = !noticeQueue.empty();
        } else {
            ShowNext();
        }
    }
    isStarting = false;
}

// A notice that has waited for its context goes before those that never had to.
void GameNoticeManager::ShowNext() {
    auto next = std::ranges::find_if_not(noticeQueue, IsImmediate);
    if (next == noticeQueue.end()) next = noticeQueue.begin();
    // The local pointer keeps the notice alive when it completes inside `VerifyShowNotice` and
    // `showing` is emptied. It leaves the queue before that call, because the call may add notices
    // and so invalidate `next`.
    const BasicNoticeNode::Pointer node = showing = *next;
    noticeQueue.erase(next);
    secondsWithNothingToShow = 0;

    bool isShown = false;
    Guarded(this, "Showing the notice " + GetID(node), [&] { isShown = node->VerifyShowNotice(); });
    // A notice that did not show is completed here, else `showing` would stay set and hold up the
    // queue.
    if (!isShown) node->NoticeComplete();
}

// A notice that completes while still queued is removed, because it could never signal its end once shown.
void GameNoticeManager::OnNodeComplete(BasicNoticeNode& node) {
    const BasicNoticeNode::Pointer complete = node.shared_from_this();
    const bool wasWaiting = std::erase(noticeQueue, complete) + std::erase(waitingForContext, complete) > 0;
    // A notice that is neither waiting nor shown, such as one already discarded, changes nothing.
    if (!wasWaiting && showing != complete) return;
    if (!wasWaiting) showing = nullptr;
    Neighbour<INoticeStore>().RemoveNotice(node);
    StartNextNotice();
}

void GameNoticeManager::SetContextAsActive(GameNoticeTriggerContext context) {
    const auto isReleased = [context](const auto& node) { return GetContext(node) == context; };
    std::ranges::copy_if(waitingForContext, std::back_inserter(noticeQueue), isReleased);
    std::erase_if(waitingForContext, isReleased);
    StartNextNotice();
}

void GameNoticeManager::ClearAllNoticesWithContext(GameNoticeTriggerContext context) {
    for (Nodes* nodes : {&waitingForContext, &noticeQueue}) {
        // The list is taken out whole and those that stay are put back in order, so the loop never
        // walks a list that is changing.
        for (const BasicNoticeNode::Pointer& node : std::exchange(*nodes, {})) {
            GetContext(node) == context ? Discard(node) : nodes->push_back(node);
        }
    }
}

void GameNoticeManager::ClearAll() {
    for (const auto context : GetEnumNames(GameNoticeTriggerContext::Immediately).values)
        ClearAllNoticesWithContext(context);
    // Emptied before the discard, so that a completion arriving during it is ignored and starts no
    // other notice.
    if (showing) Discard(std::exchange(showing, nullptr));
}

// Else the screens that end with the world would complete it, and whoever listens would go on.
void GameNoticeManager::OnRemove() {
    if (showing) showing->Drop();
}

void GameNoticeManager::Discard(const BasicNoticeNode::Pointer& node) {
    node->Drop();
    Neighbour<INoticeStore>().RemoveNotice(*node);
}

void GameNoticeManager::GenericCompleteCallback() {
    if (showing) showing->NoticeComplete();
}

void GameNoticeManager::GenericCompleteServerCallback(std::string_view messageType) {
    if (showing && showing->AwaitsMessage(messageType)) showing->NoticeComplete();
}

bool GameNoticeManager::LetsScreenIn(std::string_view shortName) const {
    return showing && GetID(showing) != UIScreenNoticeNode::GetNoticeID(shortName) && showing->LetsScreensIn();
}

Hold GameNoticeManager::ClaimScreen(std::string_view shortName) {
    return showing && showing->LastsWithScreen(shortName) ? showing->ClaimScreen() : Hold();
}

void GameNoticeManager::OnFrame() {
    if (!showing || showing->HasScreens() || showing->AwaitsServer()) return;
    const bool hadWarned = secondsWithNothingToShow >= stalledSeconds;
    secondsWithNothingToShow += World::GetClock().GetRealFrameTime();
    // Compares the time before and after this frame, so it warns once per notice: going from 9.99
    // to 10.01 warns, the next frame does not.
    if (!hadWarned && secondsWithNothingToShow >= stalledSeconds) {
        Log::Warning("The notice {} has been showing for {} s without a screen or a request", GetID(showing),
                     stalledSeconds);
    }
}
