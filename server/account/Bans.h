#pragma once

class Call;

/// What a player can be banned from, by the number that `PlayerStanding` and the client have for it.
enum class BanArea { Tournaments = 1, Chat = 2 };

namespace Bans {

/// Whether the player is banned from this now. All other numbers ban from both.
bool KeepOut(Call& call, BanArea area);

}  // namespace Bans
