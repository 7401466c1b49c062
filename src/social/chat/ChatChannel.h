#pragma once

#include <deque>

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "net/protocol/ChatRecords.h"
#include "net/protocol/RealtimeRecords.h"
#include "net/transport/QZServerOp.h"
#include "profile/StackCountType.h"
#include "social/chat/ChatChannelLoadMoreMessages.h"
#include "social/chat/protocol/ChatEntryInfo.h"

struct SocialRecord;

/// One of the player's chats: the messages that the game has of it, in the order in which the server got them. It
/// outlives the scenes, beside the `ChatChannelManager`.
class ChatChannel : public Component, public ChatChannelLoadMoreMessages {
public:
    using Entry = std::shared_ptr<ChatEntryInfo>;

    /// It is raised after any change of the entries, once for a whole page.
    Event<> entriesChanged;

    /// It is empty while the player is on no such channel.
    const std::string& GetChannelName() const { return channelName; }
    const std::deque<Entry>& GetEntries() const { return chatEntries; }

    /// Runs once the player is logged in. The chat subscribes to its channel here, and whenever that changes.
    virtual void Join() = 0;
    /// Leaves the channel that it was on, and fetches the newest messages of the new one.
    void Subscribe(std::string name);
    virtual void Unsubscribe();

    /// Takes a message that the server has sent on this channel.
    void Receive(const JsonValue& payload, int64_t timeToken);
    /// The message comes back to its author like to everybody. `published` fails after the player was told why.
    void Publish(const ChatEntryInfo& entry, Completion published);

    /// Fetches what is missing between the messages that the game has, since the server keeps back what blocked players
    /// say. Call it when one was unblocked.
    void FillGaps();

    bool ShouldLoadMoreChatMessages() const override {
        return !channelName.empty() && !isStartReached && chatEntries.size() < mostEntries;
    }
    void LoadMoreChatMessages(Completion loaded) override;

protected:
    /// Beyond this, the oldest go. They can be loaded again.
    static constexpr size_t mostEntries = 5000;

    struct Traits {
        int initialMessageCount;
        int loadMoreMessageCount;
        StackCountType badge;
        /// Until when the player's profile says that he has read the channel.
        int64_t SocialRecord::*readTime;
    };

    virtual Traits GetTraits() const = 0;

    // These two speak with the server while the gate "chatV2" is on.

    /// Takes the channel that the server has chosen, or an empty text, and null for a history that has not come.
    using OnHistory = std::function<void(const std::string& channel, const std::vector<std::string>* entries)>;
    virtual void RequestRoomHistory(OnHistory onHistory) const = 0;
    virtual ServerOp MakeRoomPost(const JsonObject& message) const = 0;
    /// The player's language.
    static std::string GetLocale();

    /// Makes the kind of entry that reads such a message.
    virtual Entry MakeEntry(const JsonObject& message) const;
    /// Hears of each message once. The base raises the badge, but not for what the player or somebody blocked has said.
    virtual void CountUnread(const ChatEntryInfo& entry);
    /// Whether the player's history of the channel begins with this message.
    virtual bool BeginsHistory(const JsonObject& /*message*/, const ChatEntryInfo& /*entry*/) const { return false; }
    /// An entry with the token of another one is that one. Returns false for it.
    bool AddChatEntry(Entry entry);
    void RemoveEntries(ChatEntryInfo::EType type);

private:
    void ListenTo(std::string name);
    void LoadRoomHistory(Completion loaded);
    bool Read(const JsonValue& payload, int64_t timeToken);

    using Page = std::vector<GetChannelHistoryRequest::Message>;
    /// Takes the page that ends before the message with the token `before`, or at the newest one if that is 0; null if
    /// none has come.
    using OnPage = std::function<void(const Page*)>;
    void RequestPage(int64_t before, int count, OnPage onPage);
    void FillGapsBefore(int64_t before);

    std::string channelName;
    std::deque<Entry> chatEntries;
    /// Of all messages that have come, also of those that could not be read; 0 before the first.
    int64_t oldestToken = 0;
    bool isStartReached = false;
};

/// One of the three chats that the server's requests know.
template <ChatRoom room>
class RoomChannel : public ChatChannel {
    void RequestRoomHistory(OnHistory onHistory) const override {
        const auto answered = [onHistory](const RequestOp<RoomHistoryRequest<room>>& op) {
            onHistory(op.reply.channel, op.succeeded ? &op.reply.entries : nullptr);
        };
        MakeOp(RoomHistoryRequest<room>{room == ChatRoom::Global ? GetLocale() : ""}, answered)->ExecuteQuietly();
    }
    ServerOp MakeRoomPost(const JsonObject& message) const override {
        return MakeOp(RoomPostRequest<room>{room == ChatRoom::Global ? GetLocale() : "", message});
    }
};
