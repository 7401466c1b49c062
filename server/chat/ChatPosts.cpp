#include "server/chat/ChatPosts.h"

#include "core/text/PlayerText.h"
#include "core/time/ServerClock.h"
#include "net/protocol/ChatRecords.h"
#include "server/account/Bans.h"
#include "server/factions/Factions.h"
#include "server/frame/Handlers.h"
#include "server/players/People.h"
#include "social/factions/protocol/TrainerBuildsChatEntry.h"

SCHEMA(R"(
    CREATE TABLE IF NOT EXISTS chat_reports (time INTEGER, reporter TEXT, author TEXT, chatroom TEXT, content TEXT))");

namespace {

constexpr int64_t oneSecond = 1000;
constexpr int64_t oneMinute = 60 * oneSecond;
constexpr size_t mostInAMinute = 10;

/// All times are Unix milliseconds.
struct ChatPace {
    static constexpr std::string_view stateKey = "chatPace";
    /// When there was a text of the player's during the last minute, also one that the server has written for him.
    std::vector<int64_t> times;
    int64_t lastWritten = 0;

    void Describe(WireFields& f) {
        f("times", times);
        f("lastWritten", lastWritten);
    }
};

/// Players may say these. All others come from the server.
std::unique_ptr<ChatEntryInfo> MakePlayersEntry(std::string_view type) {
    using enum ChatEntryInfo::EType;
    const std::optional<ChatEntryInfo::EType> known = ParseEnum<ChatEntryInfo::EType>(type);
    if (known == TrainerBuilds_v2) return std::make_unique<TrainerBuildsChatEntry>();
    if (known != Chat && known != FactionFeud_Chat) Refuse(ErrorCode::BadRequest);
    auto entry = std::make_unique<ChatEntryInfo>();
    entry->Type = *known;
    return entry;
}

std::string ReadPost(const JsonObject& written, std::string_view key) {
    const JsonValue* value = written.if_contains(key);
    return value && value->is_string() ? PlayerText::MakeFit(value->get_string(), longestChatMessage) : "";
}

// Reports are for whoever runs the server.
void ReportChat(Call& call, const ReportChatRequest& request) {
    const auto fit = [](std::string_view text) { return PlayerText::MakeFit(text, longestChatMessage); };
    call.db.Run(
        "INSERT INTO chat_reports VALUES (?, ?, ?, ?, ?)",
        {request.timestamp, call.playerId, fit(request.chatterId), fit(request.chatroom), fit(request.content)});
}
HANDLER(ReportChat);

}  // namespace

void ChatPosts::CountText(Call& call) {
    std::vector<int64_t>& times = call.State<ChatPace>().times;
    const int64_t now = QZUtils::EpochTimeMillis();
    std::erase_if(times, [now](int64_t time) { return time <= now - oneMinute || time > now; });
    if (times.size() >= mostInAMinute) Refuse(ErrorCode::ChatTooFast);
    times.push_back(now);
}

void ChatPosts::CheckPace(Call& call) {
    if (Bans::KeepOut(call, BanArea::Chat)) Refuse(ErrorCode::ChatForbidden);
    int64_t& lastWritten = call.State<ChatPace>().lastWritten;
    const int64_t now = QZUtils::EpochTimeMillis();
    if (std::abs(now - lastWritten) < oneSecond) Refuse(ErrorCode::ChatTooFast);
    CountText(call);
    lastWritten = now;
}

JsonObject ChatPosts::Admit(Call& call, const JsonObject& written) {
    const std::unique_ptr<ChatEntryInfo> entry = MakePlayersEntry(ReadPost(written, "Type"));
    entry->Message = ReadPost(written, "Message");
    if (entry->Message.empty()) Refuse(ErrorCode::BadRequest);
    // A text that begins like this would be read as a notice.
    if (entry->Message.starts_with("!!")) entry->Message.insert(0, " ");
    if (const auto build = dynamic_cast<TrainerBuildsChatEntry*>(entry.get())) build->SSID = ReadPost(written, "SSID");
    CheckPace(call);

    entry->TeamID = ReadPost(written, "TeamID");
    Sign(call, *entry, call.playerId);
    return entry->ToJson();
}

void ChatPosts::Sign(Call& call, ChatEntryInfo& entry, const std::string& personId) {
    const std::optional<Person> person = People::Find(call, personId);
    entry.UDID = personId;
    // A number stands in for a name that is not chosen yet, as it does in the settings.
    entry.UserName = person && !person->name.empty() ? person->name : personId;
    Factions& factions = Factions::Of(call);
    if (const StoredFaction* faction = factions.FindOf(personId)) {
        entry.AllianceId = faction->data.ID;
        entry.TargetAlliance = faction->data.Name;
    }
    const std::string picture = factions.DescribeMember(personId).ProfilePicID;
    if (!picture.empty()) entry.portrait = picture;
}
