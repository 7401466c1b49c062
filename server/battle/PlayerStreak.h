#pragma once

#include "core/json/Json.h"
#include "net/protocol/WireFields.h"

class Call;

/// The levels that a player has won in a row while one win streak event runs. The next run begins with none.
class PlayerStreak {
public:
    static constexpr std::string_view stateKey = "winStreak";

    /// It belongs to the event that runs now.
    static PlayerStreak& Of(Call& call);

    void CountLevel(bool won) { wins = won && !eventId.empty() ? wins + 1 : 0; }
    /// As the messages of levels and of the profile tell it. Without an event, its id is empty.
    JsonObject ToJson() const;

    void Describe(WireFields& f) {
        f("eventId", eventId);
        f("start", start);
        f("end", end);
        f("wins", wins);
    }

private:
    std::string eventId;
    // In Unix seconds.
    int64_t start = 0;
    int64_t end = 0;
    int wins = 0;
};
