#pragma once

#include "net/protocol/Message.h"

/// All that the player is still to be told. The entries are what `GRNotification` reads.
struct NotificationsMessage {
    static constexpr MessageType type = "2060";
    /// For this player. An entry stays until it is acknowledged.
    JsonArray userNotifies;
    /// For everybody.
    JsonArray broadcasts;

    void Describe(WireFields& f) {
        f.Group("notifications", [this](WireFields& lists) {
            lists("user_notifies", userNotifies);
            lists("broadcasts", broadcasts);
        });
    }
};

struct GetNotificationsRequest {
    static constexpr std::string_view path = "gr_tournament/r6/notify/get/";
    static constexpr bool isQuery = true;
    using Reply = NotificationsMessage;

    void Describe(WireFields&) {}
};

struct AcknowledgeNotificationsRequest {
    static constexpr std::string_view path = "gr_tournament/r6/notify/ack/";
    static constexpr bool isQuery = true;
    using Reply = NotificationsMessage;
    std::vector<std::string> ids;

    void Describe(WireFields& f) { f("ids", ids); }
};
