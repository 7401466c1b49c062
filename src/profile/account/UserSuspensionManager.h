#pragma once

#include <string>

#include "core/time/DateTime.h"

enum class BanStatus;
enum class BanType;

/// Keeps a banned player out of the game, the tournament or the chat, and tells him why and for how long.
class UserSuspensionManager {
public:
    /// The subject that marks a mail as the notice of a ban.
    static constexpr std::string_view MailTitleLocalizationString = "!!BAN_TOOL_LOC_TITLE";

    /// False while the player is banned from the whole game. He is then shown a popup whose button ends the program.
    static bool BlockOnlyIfPermaBanned();
    /// False while he is banned from tournaments, which a popup then tells him.
    static bool BlockTournamentAccessIfRequested();
    /// Unlike the two above, this is true while he is banned. A popup then tells him so.
    static bool BlockChatAccessIfRequested();
    /// True while a ban from the chat lasts. It shows nothing.
    static bool PlayerBannedFromChat();

    static std::string ComputeBanTitle(BanStatus banStatus, BanType banType);
    static std::string ComputeBanBody(BanStatus banStatus, BanType banType, DateTime endTime, std::string_view reason);
};
