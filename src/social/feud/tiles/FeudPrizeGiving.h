#pragma once

#include "social/feud/FactionFeudManager.h"

class CountUp;
class FactionFeudFactionTileScript;
class FeudStandingRow;
class Image;
class Label;
class RewardList;
class UITweenController;
struct FactionFeudLeaderboardTierData;

/// How a feud has ended: the place and the trophy of the player's faction, the best three on their podium, and what the
/// player himself has scored and won.
class FeudPrizeGiving : public Component {
public:
    void Describe(Fields& f) override;
    void Show(const FactionFeudManager::Result& result);
    /// One after another, all that is shown appears.
    Routine Play();
    void SkipToEnd();

private:
    void ShowTrophy(const FactionFeudManager::Result& result, const FactionFeudLeaderboardTierData* tier);
    void ShowPodium(const FactionFeudManager::Result& result);

    Ref<FactionFeudFactionTileScript> ownFaction;
    Ref<SceneObject> trophyRoot, prizesRoot;
    Ref<Image> trophyArt;
    Ref<Label> placeText, trophyText;
    /// From the left.
    std::vector<Ref<FeudStandingRow>> podium;
    Ref<CountUp> playerScore;
    Ref<RewardList> prizes;
    /// In the order in which they play.
    std::vector<Ref<UITweenController>> tweens;
};
