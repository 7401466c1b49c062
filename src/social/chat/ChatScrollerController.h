#pragma once

#include "engine/routines/Routine.h"
#include "ui/framework/lists/MultiViewScrollerController.h"

class ChatChannelLoadMoreMessages;

/// The messages of a channel, the newest at the bottom. Whoever scrolls to the top gets older ones, and goes on reading
/// where he was.
class ChatScrollerController : public MultiViewScrollerController {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;

    /// Without a channel, no older messages can come.
    void SetChannel(ChatChannelLoadMoreMessages* channel) { loadMore = channel; }
    /// Replaces the records. One that was shown before should be the same object, since its size is known. A view of
    /// the newest message stays with the newest.
    void ShowMessages(Records records, bool jumpToEnd = false);
    bool IsAtEnd() const;

    void LoadMoreChatMessages();
    /// A list too short to be pulled at the top would never get its older messages, for example after a lost reply.
    void FillView();
    /// It is raised with true when older messages are on their way, and with false when they are there or cannot be
    /// had.
    Event<bool> OnLoadStatusChanged;

    /// Glides there. Input is locked meanwhile.
    void ScrollToPosition(float position);
    void CancelAutoScroll() { autoScrolling.Stop(); }

private:
    void OnScrolled();
    Routine LoadPage();
    Routine Glide();

    ChatChannelLoadMoreMessages* loadMore = nullptr;
    /// One pull at the top loads one page.
    bool isArmed = true;
    RoutineHandle loading;
    float autoScrollToPos = 0;
    RoutineHandle autoScrolling;
};
