#pragma once

#include <array>

#include "battle/level/screens/LevelRewards.h"
#include "engine/canvas/Sprite.h"
#include "engine/sound/AudioClip.h"
#include "ui/framework/screens/UIScreen.h"

class Button;
class CountUp;
class Image;
class Label;
class LevelData;
class PiggyBankNotice;
class RewardList;

/// The show after a won level: title, score and stars at once, then the prizes as the server's reply names them, and
/// last the plate that leads on. A tap skips to the end. Its parameters are "Score", "Level", "IsToC" and "Stars".
class PostMatchSimpleVictoryController : public UIScreen {
public:
    static constexpr std::string_view name = "battle_postmatch_simple_victory";

    /// Hands over the rewards of the server's reply. It may be called before the screen has opened.
    static void SetRewardInfo(LevelRewards rewards);
    /// The server has not answered. The screen says that the prizes will follow, and lets the player go on.
    static void ShowPending();

    void Describe(Fields& f) override;
    Routine PushRoutine(ScreenInfo info) override;
    void PostPush() override;
    void Back() override {}

private:
    struct Star {
        Ref<Image> empty;
        Ref<Image> filled;
        Ref<UITweenController> earnedTween;

        void Describe(Fields& f);
    };

    Routine Present();
    /// Lets the player go on until the server's answer comes after all.
    Routine WaitForLateRewards();
    Routine WaitForSecondsOrSkip(float seconds);
    Routine AnimateStars(int count);
    Routine PopulateRewards();
    Routine ListPrizes(std::vector<RewardEntry> prizes);
    Routine ShowShards(std::vector<RewardEntry> shards);
    Routine OpenChests();
    bool IsForcedHome() const;
    void ShowButtons();
    void HideButtons();
    void SkipSequence();
    void OnNextLevelClicked();
    void OnCloseScreenClicked();
    void LeadOn();

    Ref<Label> levelCompletedHeaderText;
    Ref<CountUp> scoreText;
    Ref<SceneObject> stage;
    std::array<Star, 3> stars;
    AudioClip starSound, prizeSound;
    SpritePtr trophySprite;
    /// Confetti is shot from these.
    std::vector<Ref<SceneObject>> cannons;
    Ref<RewardList> matchRewards;
    Ref<Label> rewardsText;
    /// The shard tiles stand on the hero's two sides in turn.
    std::array<Ref<SceneObject>, 2> characterPiecesSides;
    Ref<PiggyBankNotice> piggyBank;
    Ref<SceneObject> fullscreenClickDetector, tapToSkipPrompt;
    Ref<Button> nextLevelButton;
    Ref<SceneObject> closeButton;
    Ref<UITweenController> showNextLevelButtonTween;

    const LevelData* levelData = nullptr;
    bool isToC = false;
    LevelRewards rewards;
    bool skipRewardSequence = false;
    bool hasLedOn = false;
    size_t shardTileCount = 0;
};
