#pragma once

#include "net/protocol/Message.h"

/// A video has been rewarded. The new amounts come in an inventory update before it.
struct VideoRewardMessage {
    static constexpr MessageType type = "97";
    /// The amounts by item. It is empty for a video that only earns a bonus in the game.
    std::map<std::string, int> rewards;
    // Times are Unix seconds.
    int64_t time = 0;
    std::string placement = "Home";
    /// The tile of the ad theater that was watched, from 1, and when its series ends; both are 0 for other videos.
    int tileOrder = 0;
    int64_t seriesEnd = 0;

    void Describe(WireFields& f) {
        f("rewards", rewards);
        f.Optional("time", time);
        f.Optional("placement", placement, "Home");
        f.Optional("tile_order", tileOrder);
        f.Optional("series_end", seriesEnd);
    }
};

/// Presents the advertising network's receipt for a video. The server refuses one that is not the player's with
/// `BadRequest`, one too many with `LimitReached`, and one too early with `NotNow`. A receipt that is presented again
/// gets the same answer, and no second reward.
struct RewardVideoRequest {
    static constexpr std::string_view path = "local/ad_watched/";
    using Reply = VideoRewardMessage;
    /// A `VideoReceipt` as text, byte for byte as it was signed.
    std::string receipt;
    std::string signature;

    void Describe(WireFields& f) {
        f("receipt", receipt);
        f("receipt_signature", signature);
    }
};
