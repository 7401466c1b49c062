#pragma once

#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"

class AnimationPackage;
class Animator;
class Figure;
class SkinVisualData;

/// One wrestler's figure outside the ring, as a `CharacterLoader` makes it. He stands, breathes and fidgets by
/// himself, and performs the clips of animations/stage.json when he is asked to.
class CharacterModelScript : public Component {
public:
    static constexpr std::string_view figureFile = "art/wrestlers/figures-3d.json";
    /// The name of a look in the figure file, for `Figure::SetModel`.
    static std::string GetModelName(const SkinVisualData& look);

    /// While this is set, he does something every few seconds in which he has stood still.
    bool fidgets = true;

    void Describe(Fields& f) override;
    void OnFrame() override;

    /// Dresses the figure, and gives him the clips of his poster's package.
    void Init(const SkinVisualData& look);

    /// "Wave", "Flex", "Proud", "Bow", "Cheer", "Enhance", "Punch", "Hit", "Narrative_Talk", "PointLeft", "PointRight",
    /// "Shrug" and "Think" play once. "RosterIdle", "Guard", "Walk", "Victory" and "Defeat" last until another is asked
    /// for.
    void SetTrigger(std::string_view trigger);
    /// Plays the next of his fidgets, unless he is doing something else.
    void Fidget();
    /// Whether a clip that plays once is asked for or under way.
    bool IsBusy() const;

    Figure& GetFigure() const;
    Animator& GetAnimator() const;
    /// The package that gave him his clips; empty for a poster without one.
    Ref<AnimationPackage> GetPackage() const { return package; }
    /// The first object of that name, such as "Puppet_R_Hand", or else the model itself.
    SceneObject& GetAttachNode(std::string_view name) const;

private:
    bool IsIdle() const;
    /// The clips of a poster's package announce their blows, and here these hit the air.
    void OnContact(std::string bone);

    std::vector<std::string> fidgetTriggers;
    float secondsBetweenFidgets = 5;
    AudioClip swingSound;

    Ref<AnimationPackage> package;
    std::string lastTrigger;
    float idleSeconds = 0;
    size_t nextFidget = 0;
};
