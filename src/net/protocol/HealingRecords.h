#pragma once

#include "net/protocol/Message.h"

// Healing wrestlers with health packs. The server counts and takes the packs, and refuses the whole request with
// `TooLittleCurrency` or `NotOwned`. A wrestler at full health costs nothing.

struct WrestlerHealedMessage {
    static constexpr MessageType type = "7006";
    JsonObject wrestler;

    void Describe(WireFields& f) { f("wrestler", wrestler); }
};

struct WrestlersHealedMessage {
    static constexpr MessageType type = "7012";
    JsonArray wrestlers;

    void Describe(WireFields& f) { f("wrestlers", wrestlers); }
};

/// Adds the health of one pack.
struct HealWrestlerRequest {
    static constexpr std::string_view path = "gr_superstars/superstar/heal/";
    using Reply = WrestlerHealedMessage;
    std::string wrestlerId;

    void Describe(WireFields& f) { f("wrestler_id", wrestlerId); }
};

struct HealWrestlerMaxRequest {
    static constexpr std::string_view path = "gr_superstars/superstar/heal_max/";
    using Reply = WrestlerHealedMessage;
    std::string wrestlerId;

    void Describe(WireFields& f) { f("wrestler_id", wrestlerId); }
};

struct HealWrestlerListMaxRequest {
    static constexpr std::string_view path = "gr_superstars/superstar/heal_max_batch/";
    using Reply = WrestlersHealedMessage;
    std::vector<std::string> wrestlerIds;

    void Describe(WireFields& f) { f("wrestler_ids", wrestlerIds); }
};
