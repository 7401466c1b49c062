#include "server/frame/Call.h"

#include "engine/base/Log.h"
#include "net/protocol/Channels.h"
#include "server/frame/ChannelLog.h"

SCHEMA("CREATE TABLE IF NOT EXISTS states (kind TEXT, owner TEXT, json TEXT NOT NULL, PRIMARY KEY (kind, owner))");

Call& Call::For(const std::string& otherId) {
    if (&asking != this) return asking.For(otherId);
    if (otherId == playerId) return *this;
    std::unique_ptr<Call>& other = others[otherId];
    if (!other) other.reset(new Call(*this, otherId));
    return *other;
}

// Whoever runs the request gives `PlayerSockets` the new messages after the commit.
void Call::Send(const YKMessageResponse& message) {
    if (&asking == this) {
        reply.messages.push_back(message);
    } else {
        ChannelLog::Add(db, Channels::OfPlayer(playerId), WriteJson(Envelope::WriteMessages({&message, 1})));
    }
}

JsonValue Call::Load(std::string_view kind, const std::string& owner, std::string& stored) {
    stored = db.Find("SELECT json FROM states WHERE kind = ? AND owner = ?", {kind, owner}).value_or("");
    if (stored.empty()) return JsonObject();
    std::optional<JsonValue> json = ParseJson(stored);
    if (!json) Throw("The state \"{}\" of {} is damaged", kind, owner);
    return std::move(*json);
}

void Call::SetAside(std::string_view kind, const std::string& owner, const std::string& stored) {
    const std::string copy = fmt::format("{}.unreadable", kind);
    Log::Warning("The state \"{}\" of {} is partly damaged, and kept as \"{}\"", kind, owner, copy);
    // An earlier copy is from before the defaults, and so worth more.
    db.Run("INSERT OR IGNORE INTO states VALUES (?, ?, ?)", {copy, owner, stored});
}

void Call::Finish() {
    while (!finishers.empty()) {
        const std::function<void()> finish = std::move(finishers.back());
        finishers.pop_back();
        finish();
    }
    for (const auto& [key, document] : documents) {
        if (!document.record) continue;
        const std::string json = WriteJson(document.write());
        if (json == document.stored) continue;
        db.Run("INSERT INTO states VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET json = excluded.json",
               {key.first, key.second, json});
    }
}
