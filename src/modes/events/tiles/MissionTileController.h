#pragma once

#include "engine/scene/Component.h"
#include "modes/events/rules/MissionTileCell.h"

class Image;
class Label;
class RewardList;
class UITweenController;

/// A mission or achievement in its list: what to do, how far the player is, and what he gets. He claims it right here,
/// or goes to where it can be done.
class MissionTileController : public Component {
public:
    void Describe(Fields& f) override;

    void Populate(const MissionTileCell& newCell);
    /// The completion condition; empty for a mission without one.
    std::string_view GetCondition() const;
    // The tutorial points at these.
    Ref<SceneObject> GetGoButton() const { return GoButtonHolder; }
    Ref<SceneObject> GetClaimButton() const { return ClaimButtonHolder; }

private:
    /// It counts finished missions.
    bool IsAboutMissions() const;
    void OnClickGo();
    void OnClickClaim();
    void ClaimLocally();

    Ref<Label> title, description, progress;
    Ref<Image> progressBarImage;
    Ref<RewardList> rewards;
    Ref<SceneObject> GoButtonHolder, ClaimButtonHolder, CollectedChecks;
    Ref<UITweenController> claimRewardsTween;

    std::optional<MissionTileCell> cell;
};
