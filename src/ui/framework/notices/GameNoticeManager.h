#pragma once

#include "core/Neighbour.h"
#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "ui/framework/notices/BasicNoticeNode.h"

/// The player's profile, which keeps the notices and saves after each change.
class INoticeStore {
public:
    static constexpr Presence presence = Presence::Sometimes;

    virtual void AddNotice(BasicNoticeNode::Pointer /*node*/) {}
    virtual void RemoveNotice(const BasicNoticeNode& /*node*/) {}
};

/// Plays notices one at a time, so that popups and refresh steps never collide. A notice is shown until it completes;
/// one of another context than `Immediately` waits until that context is activated. See docs/screens.md.
class GameNoticeManager : public Singleton<GameNoticeManager> {
public:
    /// Whenever the queue is found empty.
    Event<> onAllNoticesComplete;

    bool IsShowingNotification() const { return showing != nullptr; }
    /// False when it was refused, or took the place of a waiting notice with its id.
    bool AddNoticeNodeToQueue(BasicNoticeNode::Pointer node);
    /// Does nothing while one is shown.
    void StartNextNotice();
    void SetContextAsActive(GameNoticeTriggerContext context);
    /// The one being shown stays.
    void ClearAllNoticesWithContext(GameNoticeTriggerContext context);
    /// Drops all, the one being shown too, and starts none.
    void ClearAll();
    /// Completes the one being shown.
    void GenericCompleteCallback();
    /// Completes the one being shown if it waits for a server message of this type.
    void GenericCompleteServerCallback(std::string_view messageType);

    /// For the screen manager: whether this screen may open without a notice of its own.
    bool LetsScreenIn(std::string_view shortName) const;
    /// For the screen manager: held for as long as the screen is requested or on the stack.
    Hold ClaimScreen(std::string_view shortName);

    void OnFrame() override;
    void OnRemove() override;

private:
    friend class BasicNoticeNode;
    using Nodes = std::vector<BasicNoticeNode::Pointer>;

    void OnNodeComplete(BasicNoticeNode& node);
    void ShowNext();
    static void Discard(const BasicNoticeNode::Pointer& node);

    BasicNoticeNode::Pointer showing;
    Nodes noticeQueue;
    Nodes waitingForContext;
    bool isStarting = false;
    bool mustLookAgain = false;
    double secondsWithNothingToShow = 0;
};
