#pragma once

#include "net/protocol/Message.h"

struct WrestlerLeveledUpMessage {
    static constexpr MessageType type = "7000";
    JsonObject wrestler;

    void Describe(WireFields& f) { f("wrestler", wrestler); }
};

/// Spends experience items on a wrestler, and the soft currency that their experience costs.
struct LevelUpWrestlerRequest {
    static constexpr std::string_view path = "gr_superstars/superstar/level_up/";
    using Reply = WrestlerLeveledUpMessage;
    std::string wrestlerId;
    /// How many of each item, by its currency's id.
    std::map<std::string, int> items;

    void Describe(WireFields& f) {
        f("character_id", wrestlerId);
        f.JsonText("currency_dict", items);
    }
};
