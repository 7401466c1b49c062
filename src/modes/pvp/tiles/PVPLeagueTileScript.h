#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "loot/rules/RewardEntry.h"

class Button;
class Image;
class Label;
class PVPLeaderboardData;
class RewardList;

/// A league as a plate: its shield and name, the rank points that it takes, and what it pays. The leaderboard shows the
/// player's own, and the list of leagues all of them.
class PVPLeagueTileScript : public Component {
public:
    void Describe(Fields& f) override;

    /// Without rewards their place stays empty.
    void Populate(const PVPLeaderboardData& league, const std::vector<RewardEntry>& rewards = {});
    /// Marks the league as the player's own.
    void SetOwn(bool isOwn);
    /// The plate slides in from the left.
    void Enter();

private:
    Routine SlideIn();

    Ref<RectTransform> card;
    Ref<Label> LeagueNumber, LeagueName, FameRange;
    Ref<Image> LeagueIcon, LeagueNameBG, tint;
    Ref<RewardList> rewardList;
    Ref<SceneObject> YouObject;

    RoutineHandle sliding;
};
