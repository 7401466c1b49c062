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
    /// It tells the runs of an event apart, in Unix seconds.
    std::string eventEnd;
    EventProgressRecord record;

    void Describe(WireFields& f) {
        f("name", playerName);
        f("eventEnd", eventEnd);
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
        auto kept = stored ? FromWire<std::vector<Kept>>(*stored) : std::vector<Kept>();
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

std::string WriteEnd(const RBEEventData& event) {
    return std::to_string(QZUtils::EpochTime(event.EndTime));
}

int64_t ReadEnd(std::string_view eventEnd) {
    return QZUtils::TryParseInvariant<int64_t>(eventEnd).value_or(0);
}

bool IsOver(std::string_view eventEnd) {
    return ReadEnd(eventEnd) < QZUtils::EpochTime();
}

RBEStack MakeMark(const RBEEventData& event) {
    return {GRPlayerData::Current().PlayerName, event.ID, WriteEnd(event)};
}

}  // namespace

std::optional<EventProgressRecord> Find(Progress kind, const RBEEventData& event) {
    for (const KeptProgress& kept : Load<KeptProgress>(progressKeys[static_cast<int>(kind)])) {
        if (kept.record.eventID == event.ID && kept.eventEnd == WriteEnd(event)) return kept.record;
    }
    return std::nullopt;
}

void Keep(Progress kind, const RBEUser& user) {
    const std::string_view key = progressKeys[static_cast<int>(kind)];
    auto kept = Load<KeptProgress>(key);
    // `TakeEnded` has yet to tell of the reported ones.
    const bool dropsEnded = kind == Progress::Presented;
    std::erase_if(kept, [&](const KeptProgress& each) {
        return each.record.eventID == user.Event->ID || (dropsEnded && IsOver(each.eventEnd));
    });
    kept.push_back({GRPlayerData::Current().PlayerName, WriteEnd(*user.Event), user.Progress});
    Store(key, kept);
}

std::vector<std::string> TakeEnded() {
    const std::string_view key = progressKeys[static_cast<int>(Progress::Reported)];
    auto kept = Load<KeptProgress>(key);
    std::vector<std::string> ended;
    std::erase_if(kept, [&](const KeptProgress& each) {
        const bool hasEnded = ReadEnd(each.eventEnd) <= QZUtils::EpochTime();
        if (hasEnded) ended.push_back(each.record.eventID);
        return hasEnded;
    });
    if (!ended.empty()) Store(key, kept);
    return ended;
}

void MarkEndAsTold(const RBEEventData& event) {
    const std::string_view key = progressKeys[static_cast<int>(Progress::Reported)];
    auto kept = Load<KeptProgress>(key);
    if (std::erase_if(kept, [&](const KeptProgress& each) { return each.record.eventID == event.ID; }) > 0)
        Store(key, kept);
}

bool HasBeenLookedAt(const RBEEventData& event) {
    const std::vector<RBEStack> marks = Load<RBEStack>(marksKey);
    return std::ranges::count(marks, MakeMark(event)) > 0;
}

void MarkAsLookedAt(const RBEEventData& event) {
    if (HasBeenLookedAt(event)) return;
    std::vector<RBEStack> marks = Load<RBEStack>(marksKey);
    std::erase_if(marks, [](const RBEStack& mark) { return IsOver(mark.eventEnd); });
    marks.push_back(MakeMark(event));
    Store(marksKey, marks);
}

}  // namespace EventMemory
