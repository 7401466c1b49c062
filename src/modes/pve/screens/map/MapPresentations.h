#pragma once

#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"

class MapCylinderController;
class MapCylinderNodeScript;

/// What the map shows when it has been built, in this order: a first win with its stars and the roads that it opens;
/// the popup of what a boss has unlocked; and else the selection of the quest to play next. A tap hurries the first.
class MapPresentations : public Component {
public:
    void Describe(Fields& f) override;
    void OnFrame() override;

    void Start();
    /// The node of a first win that has yet to be presented, or an empty Ref.
    Ref<MapCylinderNodeScript> FindNewWin() const;
    /// Goes on after `Stop` with what has not begun yet.
    void Resume();
    /// Lets go of the input, and leaves the map as it is.
    void Stop() { routine.Stop(); }
    bool IsRunning() const { return routine.IsActive(); }

private:
    using NodeRef = Ref<MapCylinderNodeScript>;

    void TakeFirstWin();
    Routine Present();
    void HoldBackWin(MapCylinderNodeScript& cleared);
    Routine PresentFirstWin(NodeRef cleared);
    Routine UnlockWalkLine(NodeRef cleared);
    Routine UnlockSequence();
    void AutoClickNode();
    Routine TriggerInterstitial();
    /// It ends early once the player has tapped.
    Routine Pause(float seconds);

    Ref<MapCylinderController> map;
    AudioClip QuestClearSound;
    AudioClip QuestUnlockSound;
    AudioClip LineLoopSound;
    /// The footlights take this many seconds to run along a road.
    float TravelSpeed = 1;

    RoutineHandle routine;
    /// The node whose first win has yet to be shown.
    NodeRef firstWin;
    bool IsUnlockFinished = true;
    bool LPTriggerDone = false;
    bool isHurried = false;
};
