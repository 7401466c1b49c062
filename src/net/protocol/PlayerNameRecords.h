#pragma once

#include "net/protocol/Message.h"

// The name by which players know each other. No two have the same.

namespace ErrorCode {
inline constexpr int NameTaken = -36;
/// Some servers say this if they also suggest another name.
inline constexpr int NameTakenButLike = -60;
/// It holds a word of the table of bad ones.
inline constexpr int NameIsRude = -44;
/// It is empty, too long, or holds what cannot be shown.
inline constexpr int NameIsInvalid = -45;
}  // namespace ErrorCode

struct SetPlayerNameRequest {
    static constexpr std::string_view path = "yk_multiplayer/check_and_set_player_name/";
    /// In characters.
    static constexpr int longestName = 15;
    std::string name;

    struct Reply {
        static constexpr MessageType type = "17";
        /// Only the refusal of a name that is taken has one: a name like it that is free.
        std::string suggestion;

        void Describe(WireFields& f) { f.IfFits("suggestion", suggestion); }
    };

    void Describe(WireFields& f) { f("name", name); }
};
