#include "modes/events/EventMemory.h"

#include "core/time/ServerClock.h"
#include "engine/storage/Preferences.h"
#include "profile/account/GRPlayerData.h"

namespace EventMemory {

namespace {

constexpr std::string_view progressKeys[] = {"RBEPresented", "RBEReported"};
constexpr std::string_view marksKey = "RBEStack";

struct KeptProgress {
    std::string playerName;
    EventProgressRecord record;

    void Describe(WireFields& f) {
        f("name", playerName);
        record.Describe(f);
    }
};

/// Notes that an event with that end has been looked at.
struct RBEStack {
    std::string playerName;
    std::string eventID;
    std::string eventEnd;

    void Describe(WireFields& f) {
        f("UserName", playerName);
        f("eventID", eventID);
        f("eventEnd", eventEnd);
    }
    bool operator==(const RBEStack&) const = default;
};

template <class Kept>
std::vector<Kept> Load(std::string_view key) {
    try {
        const std::optional<JsonValue> stored = ParseJson(Preferences::GetString(key));
        auto kept = stored ? FromWire<std::vector<Kept>>(*stored, WireSource::Storage) : std::vector<Kept>();
        std::erase_if(kept, [](const Kept& each) { return each.playerName != GRPlayerData::Current().PlayerName; });
        return kept;
    } catch (const FieldError&) {
        return {};
    }
}

template <class Kept>
void Store(std::string_view key, const std::vector<Kept>& kept) {
    Preferences::SetString(key, WriteJson(ToWire(kept)));
}

std::vector<EventProgressRecord> LoadProgress(Progress kind) {
    std::vector<EventProgressRecord> records;
    for (const KeptProgress& kept : Load<KeptProgress>(progressKeys[static_cast<int>(kind)]))
        records.push_back(kept.record);
    return records;
}

int64_t GetEnd(const RBEStack& mark) {
    return QZUtils::TryParseInvariant<int64_t>(mark.eventEnd).value_or(0);
}

RBEStack MakeMark(const RBEEventData& event) {
    return {GRPlayerData::Current().PlayerName, event.ID, std::to_string(QZUtils::EpochTime(event.EndTime))};
}

}  // namespace

std::optional<EventProgressRecord> Find(Progress kind, std::string_view eventId) {
    for (const EventProgressRecord& record : LoadProgress(kind)) {
        if (record.eventID == eventId) return record;
    }
    return std::nullopt;
}

void Keep(Progress kind, const std::vector<EventProgressRecord>& records) {
    std::vector<KeptProgress> kept;
    for (const EventProgressRecord& record : records) kept.push_back({GRPlayerData::Current().PlayerName, record});
    Store(progressKeys[static_cast<int>(kind)], kept);
}

void Keep(Progress kind, const EventProgressRecord& record) {
    std::vector<EventProgressRecord> records = LoadProgress(kind);
    std::erase_if(records, [&](const EventProgressRecord& each) { return each.eventID == record.eventID; });
    records.push_back(record);
    Keep(kind, records);
}

bool HasBeenLookedAt(const RBEEventData& event) {
    const std::vector<RBEStack> marks = Load<RBEStack>(marksKey);
    return std::ranges::count(marks, MakeMark(event)) > 0;
}

void MarkAsLookedAt(const RBEEventData& event) {
    if (HasBeenLookedAt(event)) return;
    std::vector<RBEStack> marks = Load<RBEStack>(marksKey);
    std::erase_if(marks, [](const RBEStack& mark) { return GetEnd(mark) < QZUtils::EpochTime(); });
    marks.push_back(MakeMark(event));
    Store(marksKey, marks);
}

}  // namespace EventMemory
