#pragma once

#include "engine/sound/AudioClip.h"
#include "inventory/rules/ChestPlan.h"
#include "loot/reveal/ShowScreen.h"

class CharacterRewardItem;
class GachaBoxScript;
class Image;
class Label;
class RewardListItem;
class UITweenController;

/// The base of the two screens that open chests; their templates stand on the frame "chest". A chest lands, bursts open
/// and gives its rewards one by one. A tap or the back key skips, and the show always ends with the plate that leads
/// on, even if a step of it has failed.
class ChestRevealScreen : public ShowScreen {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;
    Routine PushRoutine(ScreenInfo info) override;
    Routine PopRoutine() override;
    void PostPush() override;
    void OnFocus() override;
    void OnLostFocus() override;
    void Back() override;
    /// Does nothing while a tile waits for the screen that announces a superstar.
    void CloseScreen() override;

protected:
    /// The whole show, from the first chest on.
    virtual Routine Present() = 0;

    /// Puts a new superstar before his duplicates, and in a duplicate's place what it was turned into.
    static std::vector<RewardEntry> Arrange(std::vector<RewardEntry> rewards);

    /// Lets the chest land, closed.
    void ShowBox(ChestLook look, std::string_view name);
    void SetChestName(std::string_view keyOrText);
    Routine OpenBox(std::vector<RewardEntry> rewards);
    /// Shrinks the frame to what takes the chest's place, until the next chest comes.
    Routine FitFrame(float contentHeight);

    /// These two end at once when the player skips, except where skipping only speeds up.
    Routine Pause(float seconds);
    Routine Play(Ref<UITweenController> tween);
    bool PassesAtOnce() const { return isSkipping && skippingTimeScale == 0; }
    /// What follows is shown again at its usual pace.
    void StopSkipping();

    /// The chest opens without waiting for the player.
    bool AutoClaim = true;

private:
    /// What the show changes around it.
    struct Surroundings {
        Hold music;
        Hold toasts;
        Hold timeScale;
    };

    Routine Run();
    void SetFrameHeight(float height);
    Routine BurstOpen();
    /// Offers an empty slot for each of so many rewards, as far as there are any.
    void LayOutSlots(size_t count);
    Routine Reveal(RewardEntry reward, Ref<RewardListItem> slot);
    void ShowPictureOf(const RewardEntry& reward);
    void AddShardTile(const RewardEntry& shards);
    Routine FillShards();
    Routine FlyInto(Ref<SceneObject> slot);
    void OfferToSkip();
    void ShowButton(std::string_view caption);
    void OnClaimRewards();
    void OnClickTapToSkip();
    void SpeedUp();

    Ref<SceneObject> frame;
    Ref<Label> chestName;
    Ref<GachaBoxScript> box;
    Ref<SceneObject> rays;
    /// What has just come out of the box.
    Ref<SceneObject> prize;
    Ref<Image> reward;
    Ref<SceneObject> rewardContainer;
    Ref<Label> rewardTitle;
    Ref<Label> rewardAmount;
    /// Rewards end up in these. A full page of them makes way for the next.
    std::vector<Ref<RewardListItem>> slots;
    Ref<SceneObject> rewardCountBadge;
    Ref<Label> rewardCount;
    Ref<SceneObject> button;
    Ref<SceneObject> skipButton;
    Ref<UITweenController> rewardOpenTween;
    Ref<UITweenController> rewardOverflowTween;
    Ref<UITweenController> buttonInTween;
    AudioClip revealSound;
    AudioClip revealQuickSound;
    std::string claimTitle;
    /// How much faster the show runs once the player skips. At 0 the rest passes at once.
    float skippingTimeScale = 0;

    Surroundings surroundings;
    /// The frame has this height while a chest opens in it.
    float wholeHeight = 0;
    Ref<CharacterRewardItem> characterRewardItem;
    bool isShardTileDone = false;
    bool isSkipping = false;
    bool mayOpen = false;
    bool isRevealed = false;
};
