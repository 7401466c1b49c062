#pragma once

#include "battle/board/view/pieces/Gesture.h"
#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"

class Flight;
class Image;

/// A place on the HUD that pieces fly to: a goal, the bag of items or the power's meter. It knows what is still on its
/// way, so that a number can change when a piece arrives and not when it leaves the board.
class BattleCounterIcon : public Component {
public:
    void Describe(Fields& f) override;
    void OnFrame() override;

    void AddDelayedDestroyingObj(Ref<Flight> flight) { delayedDestroyingObjs.push_back(flight); }
    /// The flight has arrived, and the icon bounces.
    void RemoveDelayedDestroyingObj(Ref<Flight> flight);
    /// The flights that are on their way. One that was destroyed before it arrived does not count.
    int GetDelayCount() const;
    bool IsBusy() const { return GetDelayCount() > 0; }
    /// Where flights end, in the world.
    virtual Vec2 GetIconPosition() const;

protected:
    /// Bounces that follow each other too closely count as one.
    void Bounce();

    Ref<Image> icon;

private:
    Ref<Transform> scaleRoot;
    AudioClip arrivalSound;

    std::vector<Ref<Flight>> delayedDestroyingObjs;
    Gesture bounce;
};
