#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/time/DateTime.h"

/// The posts of one event, as the player has them in his feed.
struct PostInfo {
    /// "post" in all that this game publishes.
    std::string type = "post";
    /// That of the event.
    std::string id;
    /// When they came, by the player's own clock, in ticks of 100 nanoseconds since the year 1.
    std::string time;
    /// The posts that he can still like.
    std::vector<std::string> likeables;

    static std::string WriteTime(DateTime time);
    DateTime GetTime() const;
};

/// The player's book of friends: his feed, his photos, and what he has looked at already. It is a section of the save.
class GRCompendiumData {
public:
    using Ids = std::vector<std::string>;

    static constexpr std::string_view saveKey = "CompendiumData";

    std::vector<PostInfo> EventFeedList;
    /// The events whose posts he has not seen yet.
    Ids NewFeedIdList;

    // Each of these lists is none until it is first needed, and keeps the order in which its ids came.
    /// The posters of the wrestlers whose tiles he has seen.
    std::optional<Ids> Friends;
    /// The groups of the wrestlers with whom he has played a level.
    std::optional<Ids> NeverUsedFriends;
    /// The quests that were active when he last looked at the side stories.
    std::optional<Ids> Quests;
    /// The photos that he has, and those of them at which he has not looked.
    std::optional<Ids> Unlocked;
    std::optional<Ids> Badged;

    /// That of the current player.
    static GRCompendiumData& Current();

    JsonObject ToDict() const;
    void LoadFromDict(const JsonObject& section);

    /// Null for an event that has not been published.
    PostInfo* FindEvent(std::string_view eventId);
    static bool Holds(const std::optional<Ids>& ids, std::string_view id);
    /// Tells whether the id is new.
    static bool AddTo(std::optional<Ids>& ids, std::string_view id);
};
