#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

class CharacterLoader;

/// One wrestler on the stage of a story's scene. He walks on and off, and to his spot whenever that changes.
class NarrativeActor : public Component {
public:
    /// Where he stands, and how large.
    struct Spot {
        Vec2 feet{0};
        float scale = 1;
    };

    /// The superstar's group id; it is empty while nobody plays.
    std::string Name;

    void Describe(Fields& f) override;
    void OnFrame() override;

    /// Whoever played before makes way at once.
    void Enter(std::string name, bool fromLeft);
    void Leave(bool toLeft);
    void SetSpot(Spot newSpot) { spot = newSpot; }
    const Spot& GetSpot() const { return spot; }
    /// Turns him to somebody who stands at this place.
    void LookTo(float x);
    /// Plays one of the clips of `CharacterModelScript`, after he has arrived.
    void Perform(std::string trigger);
    /// He talks with his hands, unless the story has him do something else.
    void Talk();

private:
    void Walk(float seconds);

    Ref<CharacterLoader> figure;

    Spot spot;
    float restingYaw = 0;
    bool isWalking = false;
    std::string nextTrigger;
};
