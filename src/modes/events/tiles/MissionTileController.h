#pragma once

#include "engine/scene/Component.h"
#include "modes/events/rules/MissionInfo.h"
#include "modes/events/rules/MissionTileCell.h"

class Countdown;
class Image;
class Label;
class RewardList;
class UITweenController;

/// A mission, an achievement or an odd job in its list: what to do, how far the player is, and what he gets. He claims
/// it right here, or goes to where it can be done.
class MissionTileController : public Component {
public:
    void Describe(Fields& f) override;

    void Populate(const MissionTileCell& newCell);
    void Populate(const MissionInfo& newJob);
    /// The completion condition; empty for a mission without one.
    std::string_view GetCondition() const;
    // The tutorial points at these.
    Ref<SceneObject> GetGoButton() const { return GoButtonHolder; }
    Ref<SceneObject> GetClaimButton() const { return ClaimButtonHolder; }

private:
    struct Face {
        std::string title;
        std::string description;
        int point = 0;
        int target = 0;
        /// Null for a mission without rewards.
        const RBEBoardEntry* rewards = nullptr;
        bool isClaimable = false;
        bool isComplete = false;
        /// What the clock runs towards.
        std::optional<DateTime> end = {};
    };

    void Show(const Face& face);
    /// It counts finished missions.
    bool IsAboutMissions() const;
    void OnClickGo();
    void OnClickClaim();
    void ClaimLocally();

    Ref<Label> title, description, progress;
    Ref<Image> progressBarImage;
    Ref<SceneObject> clock;
    Ref<Countdown> timer;
    Ref<RewardList> rewards;
    Ref<SceneObject> GoButtonHolder, ClaimButtonHolder, CollectedChecks;
    Ref<UITweenController> claimRewardsTween;

    /// One of them is set.
    std::optional<MissionTileCell> cell;
    std::optional<MissionInfo> job;
    /// What the player has to do; null for a mission without point methods.
    const RBEPointMethodData* method = nullptr;
};
