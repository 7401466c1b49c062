#pragma once

#include <string_view>

/// What the player is shown once for each brawl or each feud.
enum class FeudShow { OpponentFound, BrawlEnd, FeudEnd, FeudStart };

/// The keys under which the save keeps what the player has seen, in the order of `FeudShow`.
constexpr std::string_view feudShowKeys[] = {"FactionFeudBrawlAnims", "FactionFeudBrawlEndAnims",
                                             "FactionFeudFeudEndAnims", "FactionFeudFeudStartNotification"};
