#include "social/chat/ChatChannel.h"

#include "core/time/DateTime.h"
#include "engine/base/Callback.h"
#include "engine/base/Guard.h"
#include "net/api/YKMultiplayer.h"
#include "net/realtime/RealtimeManager.h"
#include "net/transport/Session.h"
#include "profile/StackCountManager.h"
#include "profile/account/GRPlayerData.h"
#include "ui/framework/overlays/ToastController.h"

namespace {

/// Calls for help are listed among the messages. Some are older than the first message that the player may read.
bool IsChatMessage(const ChatChannel::Entry& entry) {
    return entry->Type != ChatEntryInfo::EType::AllianceHelp;
}

}  // namespace

void ChatChannel::Subscribe(std::string name) {
    if (name == channelName) return;
    Unsubscribe();
    channelName = std::move(name);
    if (const Ref<RealtimeManager> live = RealtimeManager::Instance())
        live->Subscribe(channelName, Callback<const JsonValue&, int64_t>(this, &ChatChannel::Receive));
    LoadMoreChatMessages({});
}

void ChatChannel::Unsubscribe() {
    if (channelName.empty()) return;
    if (const Ref<RealtimeManager> live = RealtimeManager::Instance()) live->Unsubscribe(channelName);
    channelName.clear();
    chatEntries.clear();
    oldestToken = 0;
    isStartReached = false;
    entriesChanged.Raise();
}

void ChatChannel::Publish(const ChatEntryInfo& entry, Completion published) {
    const auto op = MakeOp(PublishRequest{channelName, entry.ToJson()});
    op->tellsRefusal = false;
    op->callback = [published, refused = std::weak_ptr(op)](bool success, const JsonObject&) {
        if (success) return published.Done();
        if (const auto op = refused.lock(); op && op->errorCode < 0)
            ToastController::ShowSimpleText(YKMultiplayer::DescribeRefusal(op->errorCode));
        published.Fail();
    };
    op->Execute();
}

void ChatChannel::LoadMoreChatMessages(Completion loaded) {
    const int count = oldestToken == 0 ? GetTraits().initialMessageCount : GetTraits().loadMoreMessageCount;
    RequestPage(oldestToken, count, [this, count, loaded](const Page* page) {
        if (!page) return loaded.Fail();
        for (const auto& [message, token] : *page) Read(message, token);
        if (std::ssize(*page) < count) isStartReached = true;
        entriesChanged.Raise();
        loaded.Done();
    });
}

void ChatChannel::RequestPage(int64_t before, int count, OnPage onPage) {
    const auto op = MakeOp(GetChannelHistoryRequest{channelName, before == 0 ? "" : std::to_string(before), count});
    const auto onAnswer = [this, onPage, request = std::weak_ptr(op), name = channelName](bool success,
                                                                                          const JsonObject&) {
        const auto op = request.lock();
        onPage(success && op && name == channelName ? &op->reply.messages : nullptr);
    };
    op->callback = Callback<bool, const JsonObject&>(this, onAnswer);
    op->ExecuteQuietly();
}

void ChatChannel::FillGaps() {
    if (!chatEntries.empty()) FillGapsBefore(0);
}

// What is older than the first message comes with the next page, or was said before the player was there.
void ChatChannel::FillGapsBefore(int64_t before) {
    constexpr int count = 100;
    RequestPage(before, count, [this](const Page* page) {
        const auto firstMessage = std::ranges::find_if(chatEntries, IsChatMessage);
        if (!page || page->empty() || firstMessage == chatEntries.end()) return;
        const int64_t first = (*firstMessage)->timeToken;
        for (const auto& [message, token] : *page) {
            if (token > first) Read(message, token);
        }
        entriesChanged.Raise();
        if (std::ssize(*page) == count && page->front().token > first) FillGapsBefore(page->front().token);
    });
}

void ChatChannel::Receive(const JsonValue& payload, int64_t timeToken) {
    if (Read(payload, timeToken)) entriesChanged.Raise();
}

bool ChatChannel::Read(const JsonValue& payload, int64_t timeToken) {
    if (oldestToken == 0 || timeToken < oldestToken) oldestToken = timeToken;
    const JsonObject* message = payload.if_object();
    if (!message) return false;
    bool isNew = false;
    Guarded(this, "Reading a chat message", [&] {
        const Entry entry = MakeEntry(*message);
        entry->Deserialize(*message, Session::Instance()->player.playerId);
        entry->timeToken = timeToken;
        isNew = AddChatEntry(entry);
        if (isNew && BeginsHistory(*message, *entry)) {
            std::erase_if(chatEntries, [&](const Entry& other) {
                return IsChatMessage(other) && other->timeToken < entry->timeToken;
            });
            isStartReached = true;
        }
    });
    return isNew;
}

ChatChannel::Entry ChatChannel::MakeEntry(const JsonObject&) const {
    return std::make_shared<ChatEntryInfo>();
}

bool ChatChannel::AddChatEntry(Entry entry) {
    const auto place = std::ranges::lower_bound(chatEntries, entry->timeToken, {}, &ChatEntryInfo::timeToken);
    if (place != chatEntries.end() && (*place)->timeToken == entry->timeToken) return false;
    chatEntries.insert(place, entry);
    CountUnread(*entry);
    while (chatEntries.size() > mostEntries) {
        chatEntries.pop_front();
        oldestToken = chatEntries.front()->timeToken;
        isStartReached = false;
    }
    return true;
}

void ChatChannel::RemoveEntries(ChatEntryInfo::EType type) {
    std::erase_if(chatEntries, [type](const Entry& entry) { return entry->Type == type; });
}

void ChatChannel::CountUnread(const ChatEntryInfo& entry) {
    SocialRecord& social = GRPlayerData::Current().Social;
    const auto [initialCount, pageCount, badge, readTime] = GetTraits();
    const int64_t time = QZUtils::EpochTime(entry.TimeOfSubmission);
    if (time <= social.*readTime) return;
    social.*readTime = time;
    if (entry.isUser || social.IsUserBlocked(entry.UDID)) return;
    using enum StackCountManager::DeltaType;
    StackCountManager::Instance()->UpdateCountData(badge, Increment, StackCountManager::CountStackType::Persistent, 1);
}
