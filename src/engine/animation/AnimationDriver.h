#pragma once

#include "engine/animation/ClipPlayback.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class ClipTarget;

/// What `Animator` and `ClipPlayer` share: clips that run in layers on this object, and their events.
/// A clip's event calls the action of its name on the object's components, with the one value that it carries.
class AnimationDriver : public Component {
public:
    /// The frame's step: first all models move, then their events are told, which may destroy any of them.
    static void RunAll();

    void Describe(Fields& f) override;

    float GetSpeed() const { return speed; }
    /// At 0 the model stands frozen, but still answers to what it is asked to play.
    void SetSpeed(float value);

    /// For those who need all of an event's values.
    Event<const ClipEvent&> clipEventReached;

protected:
    virtual void Advance(float seconds) = 0;
    /// After all drivers have advanced.
    virtual void Tell();

    void StartClip(size_t layer, std::shared_ptr<const AnimationClip> clip, float blend,
                   std::span<const std::string> bones = {});
    void AdvanceClip(size_t layer, float seconds) { playbacks.at(layer).Advance(seconds, reached); }
    const ClipPlayback& GetPlayback(size_t layer) const { return playbacks.at(layer); }
    void SetClipWeight(size_t layer, float weight) { playbacks.at(layer).weight = weight; }
    /// Does nothing while the figure is hidden.
    void Show();

private:
    float speed = 1;
    /// Runs on while the game is paused.
    bool usesRealTime = false;

    std::vector<ClipPlayback> playbacks = std::vector<ClipPlayback>(1);
    std::vector<ClipPlayback::HeldEvent> reached;
};
