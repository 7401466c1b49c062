#pragma once

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "modes/events/rules/RBEUser.h"

class Countdown;
class Image;
class Label;
class RewardList;
class StackBubbleSpawner;
class UITweenController;

/// A running event in the list: its picture, its clock, and how the player stands in it.
class RBEEventListTileScript : public Component {
public:
    void Describe(Fields& f) override;

    void Populate(const RBEEventPtr& event);
    /// Replaces the event's own banner. An event without one shows its icon.
    void ShowBanner(const std::string& path);
    const RBEEventPtr& GetEvent() const { return mEvent; }

private:
    Ref<Image> banner, icon;
    Ref<Label> eventNameText, eventRankText, eventScoreText;
    Ref<Countdown> timer;
    Ref<SceneObject> factionIcon;
    Ref<StackBubbleSpawner> stackSpawner;

    RBEEventPtr mEvent;
};

/// What scores in an event: the action, its points, and how far the next completion is.
class RBEScoringTileScript : public Component {
public:
    void Describe(Fields& f) override;

    /// `user` may be null.
    void Populate(const RBEUser* user, const RBEPointMethodEntry& entry);
    const RBEPointMethodEntry& GetEntry() const { return entry; }
    void PlayAddScore();
    /// Gives the place of an objective that is complete to the next one: the tile folds up, and opens again with it.
    Routine Replace(RBEUserPtr user, RBEPointMethodEntry next);

    /// The points fly off from here.
    Ref<Label> scoreText;

private:
    Routine Fold(float from, float to);

    Ref<Label> PointType, description, progressText;
    Ref<Image> progressFill;
    Ref<SceneObject> bonusMark;
    Ref<UITweenController> AddScoreTween;

    RBEPointMethodEntry entry;
};

/// A line of an event's leaderboard.
class RBELeaderboardTileScript : public Component {
public:
    /// One player, or one faction, and the place, from 1.
    struct Entry {
        int rank = 0;
        EventStanding standing;
        /// It is the player or his faction.
        bool isMe = false;
        bool isFaction = false;
    };

    void Describe(Fields& f) override;

    void Populate(const Entry& entry);

private:
    Ref<Label> rankText, primaryNameText, scoreText;
    Ref<Image> factionIcon;
    Ref<SceneObject> MySelfGroup, NotSelfGroup;
};

/// A milestone, or a band of the leaderboard, with its rewards. The player claims a milestone that waits right here.
class RBERewardsTileScript : public Component {
public:
    void Describe(Fields& f) override;

    /// `user` may be null in both. A milestone that can be claimed stands out anyway.
    void Populate(const RBEUserPtr& user, const RBEMilestoneEntry& milestone, bool isAim = false);
    void Populate(const RBEUserPtr& user, const RBELeaderboardEntry& band);
    /// Tells why there is no reward.
    void ShowNone(std::string_view textKey);

private:
    void ShowRewards(const RBEBoardEntry& entry, std::string title, bool isFocused);
    void OnClickClaim();

    Ref<Label> titleText, noRewardText;
    Ref<RewardList> rewards;
    Ref<SceneObject> claimButton, earnedObject, focusFrame;

    RBEUserPtr user;
};
