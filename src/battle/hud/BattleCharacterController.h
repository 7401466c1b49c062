#pragma once

#include "core/Singleton.h"
#include "engine/base/EnumNames.h"
#include "engine/sound/AudioClip.h"

class BattleGoalPanel;
class BoardView;
class CharacterLoader;
class LevelRun;
class WrestlerItem;
struct BoardChange;
struct PowerShot;

/// The wrestler above the board of a level. He idles and fidgets, worries when the moves run out, cheers at big moves
/// and finished goals, winds up as his power fills, and throws it. His clips are in animations/poster.json.
class BattleCharacterController : public Singleton<BattleCharacterController> {
public:
    /// Each is a trigger of the animator.
    enum class AnimTriggerType { Intro, Fidget, Cheer, Ability, GoalReaction, Victory, Defeat, Idle };
    enum class IdleState { Normal, Worried, PreAbility };

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnFrame() override;

    /// Ends when the wrestler stands in the ring in the skin that he wears, or turns out to have no figure. Null
    /// stands for the first playable wrestler.
    Routine LoadCharacterModel(const WrestlerItem* wrestler);
    /// He greets the public, unless he is winding up already.
    void PlayIntro();
    void PlayAnim(AnimTriggerType anim);

private:
    void OnGameChanged();
    void OnShown(const BoardChange& change);
    void React(AnimTriggerType anim, const AudioClip& crowd);
    IdleState GetIdleState() const;
    void UpdateEnding();
    void UpdateIdle();

    Ref<BoardView> view;
    Ref<BattleGoalPanel> goalPanel;
    Ref<CharacterLoader> loader;
    float minFidgetDelay = 5;
    float maxFidgetDelay = 10;
    AudioClip bellSound;
    AudioClip gaspSound;
    AudioClip cheerSound;

    std::shared_ptr<LevelRun> run;
    /// `Victory` or `Defeat` once the level has ended, and `Idle` until then.
    AnimTriggerType ending = AnimTriggerType::Idle;
    float secondsToFidget = 0;
};
ENUM_NAMES(BattleCharacterController::AnimTriggerType, Intro, Fidget, Cheer, Ability, GoalReaction, Victory, Defeat,
           Idle);
