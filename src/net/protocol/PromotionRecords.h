#pragma once

#include "net/protocol/Message.h"

struct WrestlerPromotedMessage {
    static constexpr MessageType type = "7005";
    /// The whole record, which names the new form.
    JsonObject wrestler;

    void Describe(WireFields& f) { f("wrestler", wrestler); }
};

/// Spends the shards and the price that the superstar's present form names. It is refused with `LimitReached` at his
/// highest rarity, and with `NotNow` while a fight card or a feud holds him.
struct EvoWrestlerRequest {
    static constexpr std::string_view path = "gr_superstars/superstar/evo/";
    using Reply = WrestlerPromotedMessage;
    std::string characterId;

    void Describe(WireFields& f) { f("character_id", characterId); }
};
