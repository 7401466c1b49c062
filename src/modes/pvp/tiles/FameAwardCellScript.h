#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class Label;
class RewardList;
class UITweenController;
struct MailData;
struct PVPMilestoneEntry;

/// One of the rewards for fame around the player's own. The hub shows three of them in a row.
class FameAwardCellScript : public Component {
public:
    /// Raised when the player has taken the reward and its show is over.
    Event<> claimed;

    void Describe(Fields& f) override;

    /// The first cell is the current one, and the last is the next to become it. With `letter`, the reward waits in
    /// it. Without a milestone the cell is empty.
    void Populate(const PVPMilestoneEntry* milestone, bool isCurrent, bool isNextToShow,
                  std::shared_ptr<MailData> letter = {});

    /// The hub plays it to move the cell up after a claim.
    Ref<UITweenController> ShiftPositionTween;

private:
    void OnClickAwards();
    Routine OnClickCollect();

    Ref<Label> CurrentNextText, FameTargetText;
    Ref<SceneObject> FameGroupObject, CollectButtonObject;
    Ref<RewardList> rewardList;
    Ref<UITweenController> CollectAwardTween;

    std::shared_ptr<MailData> mailToClaim;
};
