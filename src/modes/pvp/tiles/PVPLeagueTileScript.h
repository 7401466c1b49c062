#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "loot/rules/RewardEntry.h"

class Button;
class Image;
class Label;
class PVPLeaderboardData;
class RewardList;

/// A league as a plate: its shield and name, the rank points that it takes, and what it pays. The hub and the
/// leaderboard show the player's own, and the list of leagues all of them.
class PVPLeagueTileScript : public Component {
public:
    void Describe(Fields& f) override;

    /// Without rewards their place stays empty.
    void Populate(const PVPLeaderboardData& league, const std::vector<RewardEntry>& rewards = {});
    /// Marks the league as the player's own.
    void SetOwn(bool isOwn);
    void LeaderboardButtonSetVisible(bool isVisible);
    void PrizesButtonSetVisible(bool isVisible);

    // These slide the plate in from one side, or out to it.
    void Show(bool left);
    void Hide(bool left);

private:
    void Slide(float from, float to);
    Routine SlideCard(float from, float to);
    void OnClickLeaderboard();
    void OnClickPrizes();

    Ref<RectTransform> card;
    Ref<Label> LeagueName, FameRange;
    Ref<Image> LeagueIcon, LeagueNameBG, tint;
    Ref<RewardList> rewardList;
    Ref<SceneObject> YouObject, leaderboardButton, prizesButton;

    RoutineHandle sliding;
};
