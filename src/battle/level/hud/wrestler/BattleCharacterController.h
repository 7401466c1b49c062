#pragma once

#include <span>

#include "core/Singleton.h"
#include "engine/sound/AudioClip.h"

class BattleGoalPanel;
class BoardView;
class CharacterLoader;
class LevelRun;
class WrestlerItem;
struct BoardChange;

/// The wrestler above the board of a level. He idles and fidgets, worries when the moves run out, cheers at big moves
/// and finished goals, winds up as his power fills, and throws it. His clips are in animations/stage.json.
class BattleCharacterController : public Singleton<BattleCharacterController> {
public:
    /// A reaction interrupts only those that stand before it here.
    enum class AnimTriggerType { Idle, Intro, Strike, Cheer, GoalReaction, Ability, Defeat, Victory };
    enum class IdleState { Normal, Worried, PreAbility };

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnFrame() override;

    /// Ends when the wrestler stands in the ring in the skin that he wears, or turns out to have no figure. Null
    /// stands for the first playable wrestler.
    Routine LoadCharacterModel(const WrestlerItem* wrestler);
    void PlayAnim(AnimTriggerType anim);

    // The developers' menu shows each act by its name, such as "Wave".
    static std::span<const char* const> GetActs();
    void ShowAct(std::string act);

private:
    void OnGameChanged();
    /// The bell rings for the first turn, and he greets the public unless he is winding up already.
    void PlayIntro();
    void OnShown(const BoardChange& change);
    void React(AnimTriggerType anim, const AudioClip& crowd = {});
    IdleState GetIdleState() const;
    AnimTriggerType GetEnding() const;

    Ref<BoardView> view;
    Ref<BattleGoalPanel> goalPanel;
    Ref<CharacterLoader> loader;
    AudioClip bellSound;
    AudioClip gaspSound;
    AudioClip cheerSound;

    std::shared_ptr<LevelRun> run;
    /// What he was last told to do, until that is over. `Defeat` and `Victory` last as long as their reasons.
    AnimTriggerType playing = AnimTriggerType::Idle;
    bool hasGreeted = false;
};
