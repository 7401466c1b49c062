#pragma once

#include "net/protocol/Message.h"

// Entering and leaving a fight card. The rest of its state travels with the campaign's progress.

/// Charges a free play or tickets, and locks the line-up in until the card ends. The server refuses with `NotNow` a
/// card that is not running or that the player is in, and with `BadRequest` a line-up that the card does not admit.
struct JoinFightCardRequest {
    static constexpr std::string_view path = "pve/join_fight_card/";
    std::string fightCardId;
    /// One for each place of the line-up; an empty place has an empty one.
    std::vector<std::string> characterIds;

    struct Reply {
        static constexpr MessageType type = "3155";
        std::string transactionId;
        /// The records of the line-up.
        JsonArray wrestlers;

        void Describe(WireFields& f) {
            f.Optional("transaction_id", transactionId);
            f("wrestlers", wrestlers);
        }
    };

    void Describe(WireFields& f) {
        f("fight_card_id", fightCardId);
        f.JsonText("character_ids", characterIds);
    }
};

/// Frees the line-up and forgets what it has won. To leave a card that the player is not in changes nothing.
struct ExitFightCardRequest {
    static constexpr std::string_view path = "pve/exit_fight_card/";
    std::string fightCardId;

    struct Reply {
        static constexpr MessageType type = "3156";
        /// The records of those who are free again.
        JsonArray wrestlers;

        void Describe(WireFields& f) { f("wrestlers", wrestlers); }
    };

    void Describe(WireFields& f) { f("fight_card_id", fightCardId); }
};
