#pragma once

#include <span>

#include "engine/scene/Component.h"
#include "loot/rules/RewardEntry.h"

class Image;
class Label;
class LevelData;
class Stars;
class UITweenController;

/// One reward on a slot, 138 x 68: its icon, its count, and a check once it is collected. A tap describes it. The slot
/// is wider for a reward that needs a word with it.
class RewardListItem : public Component {
public:
    void Describe(Fields& f) override;

    /// It takes the check away.
    void Set(const RewardEntry& newReward);
    void SetCheck(bool isChecked);
    const RewardEntry& GetReward() const { return reward; }

private:
    void OnClick();
    void ShowNote(const std::string& note);

    Ref<Image> rewardIcon;
    Ref<Label> rewardCount, rewardNote;
    Ref<Stars> rarityStars;
    Ref<SceneObject> checkIcon;
    Ref<UITweenController> showTween;
    Ref<UITweenController> showCheckMarkTween;

    RewardEntry reward;
};

/// Fills its object, which is a row or a grid, with one `RewardListItem` for each reward. With `shrinks`, the object is
/// a plain room, in which they get smaller until all fit.
///
///     {"id": "rewards", "class": "RewardList", "row": [], "spacing": 8}
///     {"id": "rewards", "class": "RewardList", "shrinks": true, "box": [290, 66]}
class RewardList : public Component {
public:
    std::vector<Ref<RewardListItem>> items;

    void Describe(Fields& f) override;
    Ref<RewardListItem> Add(const RewardEntry& reward);
    void Clear();

private:
    bool shrinks = false;
    /// Where they stand in a room that they do not fill: 0 is its left end.
    float alignment = 0;
};

/// Lists what has dropped onto the board of a level and was collected.
class LevelDropRewardList : public RewardList {
public:
    void Describe(Fields& f) override;

    /// `collected` holds indices into the level's spawn items; one that it lacks shows nothing.
    void Refresh(const LevelData& level, std::span<const int> collected);

private:
    bool hideOnEmpty = false;
};
