#pragma once

#include <optional>
#include <string>

class WireFields;

/// What the game tells the advertising network about a video. The network passes it on to the game server.
struct VideoCustomData {
    std::string playerId;
    /// The game server's name within its domain.
    std::string subdomain;
    std::string placement;
    /// The data variants that the player plays with, separated by commas.
    std::string variantIds;

    void Describe(WireFields& f);
};

/// The network's word that somebody has watched a video to its end. It travels as a text beside the signature of
/// exactly that text, and counts once.
struct VideoReceipt {
    std::string viewId;
    VideoCustomData customData;

    std::string ToText() const;
    /// None for a text that is no receipt. It checks no signature.
    static std::optional<VideoReceipt> FromText(std::string_view text);
    void Describe(WireFields& f);
};
