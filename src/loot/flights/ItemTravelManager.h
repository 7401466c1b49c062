#pragma once

#include "core/Singleton.h"
#include "engine/base/Callback.h"
#include "engine/base/Completion.h"
#include "engine/base/Hold.h"
#include "engine/base/Math.h"
#include "engine/templates/TemplateRef.h"
#include "loot/rules/RewardEntry.h"

class TravelIcon;
class UITweenController;

/// Flies what the player has won to the counter that shows it. It is part of "ui/services"; the top bar and the home
/// screen tell it where their counters are. It changes no amount.
class ItemTravelManager : public Singleton<ItemTravelManager> {
public:
    /// Hears (false, n) as each icon lands, with the amount that it carries. These add up to the whole amount, which
    /// it hears once at the end as (true, amount), also if nothing flew.
    using OnCollect = Callback<bool, int>;

    /// Only coins fly in greater numbers.
    static constexpr int maxVisibleIcons = 20;

    Ref<SceneObject> TargetHard;
    Ref<SceneObject> TargetSoft;
    Ref<SceneObject> TargetLife;
    Ref<SceneObject> TargetStar;

    void Describe(Fields& f) override;

    /// Without a source the reward starts in the middle of the screen, and without a counter it ends there.
    void AddReward(const RewardEntry& reward, Ref<SceneObject> source = {});
    /// Flies those rewards that have a counter, one after another.
    void AddRewards(std::vector<RewardEntry> rewards, Ref<SceneObject> source);
    /// Does the same, and ends when the last of them is about to land.
    Routine AddRewardsSequence(std::vector<RewardEntry> rewards, Ref<SceneObject> source);
    /// Both points are in the world.
    void AddRewards(std::string_view itemId, int count, Vec3 start, Vec3 end, OnCollect onCollect = {});

    /// Takes a turn in the notice queue for flights that begin with this tween, so that no popup comes over them.
    /// `begun` is done when the turn has come; it ends with the hold.
    static Hold TakeNoticeTurn(Ref<UITweenController> tween, Completion begun);

    /// Returns the item's counter, or else this object.
    Ref<SceneObject> GetDesTransform(std::string_view itemId) const;

private:
    struct Flight;

    const Ref<SceneObject>* FindTarget(std::string_view itemId) const;
    Routine Send(Flight flight);
    Routine SendIcon(Flight flight, int amount, float scale, float bow, bool isAloud);

    TemplateRef<TravelIcon> iconTemplate;
};
