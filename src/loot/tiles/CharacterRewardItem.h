#pragma once

#include "engine/base/Completion.h"
#include "engine/scene/Component.h"

class Bar;
class Canvas;
class Image;
class Label;
class PosterData;
class RewardEntry;
class Stars;
class UIScreen;
class UITweenController;

/// A superstar's shards or poster as a reward, 140 x 176: his portrait over a bar that fills shard by shard. When that
/// completes him, the tile opens the screen "frontend_characterunlock" and waits for it.
class CharacterRewardItem : public Component {
public:
    struct CharacterData {
        /// The id of the rewarded item, which usually is a shard.
        std::string ID;
        /// A text or its key.
        std::string Name = {};
        std::string Portrait_ODLPath = {};
        /// Without one, the frame is that of the superstar's rarity.
        std::string PortraitFrame_ODLPath = {};
        int ShardsNeeded = 0;
        int ShardsOwned = 0;
        int ShardsObtained = 0;
        /// The end of the fill unlocks nobody.
        bool DeferProcessing = false;

        /// Returns the poster that the item is or completes; null for any other item.
        const PosterData* FindPoster() const;
    };

    /// Where the tile stands. A `ChestOpening` tile waits for `PlayAnimateShard`. A `Repopulated` one shows a reward
    /// that has been counted before, and never opens the unlock screen.
    enum class CreatedStatus { EndLevel, ChestOpening, Repopulated, Store };

    CreatedStatus createdStatus = CreatedStatus::EndLevel;
    CharacterData TileData;
    /// If this is set, a reward brings only its name and pictures, and the counts are these.
    std::optional<CharacterData> overrideCharacterData;

    /// A tile without a parent stands in the middle of the screen, and destroys itself when it is done.
    static Ref<CharacterRewardItem> CreateCharacterRewardItemTile(Ref<SceneObject> parent, CreatedStatus status);
    /// Shows a superstar's shards or poster above all screens, until the player has seen whom they complete.
    static Routine Announce(RewardEntry reward);
    /// Whether the reward completes a superstar who has not been announced yet.
    static bool Completes(const RewardEntry& reward);
    /// Tells whether a tile on that screen is waiting for the unlock screen.
    static bool IsCharUnlockScreenOpen(UIScreen& screen);

    void Describe(Fields& f) override;

    /// The bar starts at the profile's `LastShardCurrencies`, which is moved on for the next tile of the same shard.
    /// With `background` the tile lies on a veil above all screens until it is done. A tap or the back key ends the
    /// fill.
    void Populate(const RewardEntry& entry, Completion done = {}, bool background = false);
    void Populate(CharacterData data, Completion done = {});

    void PlayAnimateShard() { mayFill = true; }
    /// Ends the fill now. It unlocks a completed superstar even if that was deferred.
    void SkipAnimateShard();
    /// Until it is done with this reward, the tile waits for nothing but the unlock screen.
    void SkipToEnd() { isSkipping = true; }
    bool WaitingOnCharacterUnlockScreen() const { return isWaitingOnUnlockScreen; }

private:
    static CharacterData ReadReward(const RewardEntry& entry, CreatedStatus status);
    void Begin(CharacterData data, Completion done, bool background);
    void ShowPortrait();
    void ShowCount(int shards, float filled);
    void ShowComplete(bool isComplete);
    /// Counts shards that come after the superstar is complete.
    void ShowFurtherShards();
    void ShowBackground(bool isShown);
    bool UnlocksSuperstar() const;
    Routine Present(Completion done);
    Routine Fill();
    Routine Unlock();

    Ref<Canvas> canvas;
    Ref<SceneObject> veil;
    Ref<SceneObject> card;
    Ref<Image> portrait;
    Ref<Image> frame;
    Ref<Stars> stars;
    Ref<Bar> bar;
    Ref<Label> shardCountText;
    Ref<SceneObject> unlockedMark;
    Ref<SceneObject> sunburst;
    Ref<UITweenController> showTween;
    Ref<UITweenController> progressBarPulse;
    Ref<UITweenController> unlockedFlash;
    float delayAfterDone = 0.25f;

    RoutineHandle presenting;
    bool mayFill = false;
    bool isFillSkipped = false;
    bool isSkipping = false;
    bool isWaitingOnUnlockScreen = false;
};
