#include "social/chat/ChatChannel.h"

#include <ranges>

#include "core/gates/FeatureSwitches.h"
#include "core/json/FieldReaders.h"
#include "core/text/CurrentTexts.h"
#include "core/time/DateTime.h"
#include "engine/base/Callback.h"
#include "engine/base/Guard.h"
#include "net/api/YKMultiplayer.h"
#include "net/realtime/RealtimeManager.h"
#include "net/transport/Session.h"
#include "profile/StackCountManager.h"
#include "profile/account/GRPlayerData.h"
#include "social/factions/IFactions.h"
#include "social/factions/protocol/HealRequestRecords.h"
#include "ui/framework/overlays/ToastController.h"

namespace {

constexpr int unknownRequest = 404;

/// Calls for help are listed among the messages. Some are older than the first message that the player may read.
bool IsChatMessage(const ChatChannel::Entry& entry) {
    return entry->Type != ChatEntryInfo::EType::AllianceHelp;
}

/// Our server writes the sender itself, but others pass on what they get.
JsonObject Sign(const ChatEntryInfo& entry) {
    const IFactions& factions = Neighbour<IFactions>();
    JsonObject message = entry.ToJson();
    message["UDID"] = ToWire(Session::Instance()->player.playerId);
    message["UserName"] = ToWire(GRPlayerData::Current().MultiplayerPlayerName);
    message["TargetAlliance"] = ToWire(factions.GetPlayerAllianceName());
    message["AllianceId"] = ToWire(factions.GetPlayerAllianceID());
    return message;
}

/// Where a server stores no token with the entry, its date makes one.
GetChannelHistoryRequest::Message ReadRoomEntry(const std::string& text) {
    const JsonValue json = ParseJson(text).value_or(JsonValue());
    const JsonObject object = json.is_object() ? json.get_object() : JsonObject();
    if (object.contains("timetoken")) {
        auto stored = FromWire<GetChannelHistoryRequest::Message>(object);
        if (stored.message.is_string()) stored.message = ParseJson(stored.message.get_string()).value_or(JsonValue());
        return stored;
    }
    return {json, QZUtils::LoadLong(object, "TimestampSubmissionMS") * ChannelMessage::tokensPerMillisecond};
}

/// Some servers list the calls for help as the messages that they have sent of them.
void TakeCallsForHelp(const JsonValue& payload) {
    const auto messages = Envelope::ReadMessages(payload);
    const auto isCall = [](const YKMessageResponse& message) { return message.type == HealRequestedMessage::type; };
    if (messages && std::ranges::all_of(*messages, isCall)) YKMultiplayer::Instance()->UpdateMessagesHandler(payload);
}

}  // namespace

void ChatChannel::Subscribe(std::string name) {
    if (name == channelName) return;
    Unsubscribe();
    ListenTo(std::move(name));
    LoadMoreChatMessages({});
}

void ChatChannel::ListenTo(std::string name) {
    if (name == channelName) return;
    const Ref<RealtimeManager> live = RealtimeManager::Instance();
    if (live && !channelName.empty()) live->Unsubscribe(channelName);
    channelName = std::move(name);
    if (live) live->Subscribe(channelName, Callback<const JsonValue&, int64_t>(this, &ChatChannel::Receive));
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
    const bool isInRoom = FeatureSwitches::Chat_V2();
    const ServerOp op = isInRoom ? MakeRoomPost(Sign(entry)) : MakeOp(PublishRequest{channelName, Sign(entry)});
    op->tellsRefusal = false;
    op->isOptional = true;
    op->callback = [=, answered = op.get(), history = Callback<>(this, [this] { LoadRoomHistory({}); })](
                       bool success, const JsonObject&) {
        // A server that does not know the request has told nobody.
        if (!success || answered->status == unknownRequest) {
            ToastController::ShowSimpleText(YKMultiplayer::DescribeRefusal(answered->errorCode));
            return published.Fail();
        }
        if (isInRoom) history();
        published.Done();
    };
    op->Execute();
}

// A room has no pages: each time, all that was said comes.
void ChatChannel::LoadRoomHistory(Completion loaded) {
    const auto onHistory = [this, loaded, name = channelName](const std::string& channel,
                                                              const std::vector<std::string>* entries) {
        if (!entries || name != channelName) return loaded.Fail();
        if (!channel.empty()) ListenTo(channel);
        std::erase_if(chatEntries, IsChatMessage);
        int64_t last = 0;
        for (const std::string& text : *entries | std::views::reverse) {
            const auto [message, token] = ReadRoomEntry(text);
            Read(message, last = std::max(last + 1, token));
        }
        isStartReached = true;
        entriesChanged.Raise();
        loaded.Done();
    };
    RequestRoomHistory(Callback<const std::string&, const std::vector<std::string>*>(this, onHistory));
}

void ChatChannel::LoadMoreChatMessages(Completion loaded) {
    if (FeatureSwitches::Chat_V2()) return LoadRoomHistory(std::move(loaded));
    const int count = oldestToken == 0 ? GetTraits().initialMessageCount : GetTraits().loadMoreMessageCount;
    RequestPage(oldestToken, count, [this, before = oldestToken, loaded](const Page* page) {
        if (!page) return loaded.Fail();
        for (const auto& [message, token] : *page) Read(message, token);
        // A server may give fewer than it is asked for, or the last message again.
        isStartReached |= oldestToken == before;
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
    op->isOptional = true;
    op->ExecuteQuietly();
}

void ChatChannel::FillGaps() {
    if (FeatureSwitches::Chat_V2()) return LoadRoomHistory({});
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
    if (!message) {
        TakeCallsForHelp(payload);
        return false;
    }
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

std::string ChatChannel::GetLocale() {
    return std::string(GetEnumName(CurrentTexts::GetLanguage()));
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
