#pragma once

#include "engine/routines/Routine.h"
#include "engine/sound/AudioClip.h"
#include "social/chat/tiles/GXUIChatEntryItem.h"
#include "ui/framework/lists/MultiViewScrollerController.h"

class ChatChannelLoadMoreMessages;

/// The messages of a channel, the newest at the bottom. Whoever scrolls to the top gets older ones, and goes on reading
/// where he was.
class ChatScrollerController : public MultiViewScrollerController {
public:
    using Entry = std::shared_ptr<const ChatEntryInfo>;

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnEnable() override;

    /// Without a channel, no older messages can come.
    void SetChannel(ChatChannelLoadMoreMessages* channel) { loadMore = channel; }
    /// Shows these messages in place of those before, each on the tile that its `Record` names. A view of the newest
    /// message stays with the newest, and whoever has just spoken is taken to what he said.
    ///
    /// What blocked players say is left out. A message that was there when its author was blocked is only covered, so
    /// that the list does not jump.
    template <class Record = ChatEntryData>
    void ShowMessages(const std::vector<Entry>& messages) {
        ShowMessages(messages, [](const Entry& message) -> std::shared_ptr<ChatEntryData> {
            return std::make_shared<Record>(message);
        });
    }
    bool IsAtEnd() const;

    void LoadMoreChatMessages();
    /// A list too short to be pulled at the top would never get its older messages, for example after a lost reply.
    void FillView();
    /// It is raised with true when older messages are on their way, and with false when they are there or cannot be
    /// had.
    Event<bool> OnLoadStatusChanged;

    /// Glides there. Input is locked meanwhile.
    void ScrollToPosition(float position);
    void ScrollToEnd();
    void CancelAutoScroll() { autoScrolling.Stop(); }

private:
    using MakeRecord = std::shared_ptr<ChatEntryData> (*)(const Entry&);
    void ShowMessages(std::vector<Entry> messages, MakeRecord makeRecord);
    bool HasShown(const ChatEntryInfo& message) const { return recordsByMessage.contains(&message); }
    void OnScrolled();
    Routine KeepTime();
    Routine LoadPage();
    Routine Glide();

    AudioClip messageSound;
    ChatChannelLoadMoreMessages* loadMore = nullptr;
    /// A message keeps its record, since the size of that is known.
    std::unordered_map<const ChatEntryInfo*, std::shared_ptr<ChatEntryData>> recordsByMessage;
    /// The player's own newest message that was shown.
    Entry lastSpoken;
    /// One pull at the top loads one page.
    bool isArmed = true;
    RoutineHandle loading;
    float autoScrollToPos = 0;
    RoutineHandle autoScrolling;
};
