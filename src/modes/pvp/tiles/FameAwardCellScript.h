#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class Label;
class RewardList;
class UITweenController;
struct MailData;
struct PVPMilestoneEntry;

/// One of the rewards for fame around the player's own. Three of them stand on the hub's bar.
class FameAwardCellScript : public Component {
public:
    /// Raised when the player has taken the reward and its show is over.
    Event<> claimed;

    void Describe(Fields& f) override;

    /// With `letter`, the player can take the reward out of it. Without a milestone the cell is empty.
    void Populate(const PVPMilestoneEntry* milestone, std::shared_ptr<MailData> letter = {});

    /// The hub plays it to move the cell up after a claim.
    Ref<UITweenController> ShiftPositionTween;

private:
    void OnClickAwards();
    Routine OnClickCollect();

    Ref<Label> FameTargetText;
    Ref<SceneObject> FameGroupObject, CollectButtonObject;
    Ref<RewardList> rewardList;
    Ref<UITweenController> CollectAwardTween;

    std::shared_ptr<MailData> mailToClaim;
};
