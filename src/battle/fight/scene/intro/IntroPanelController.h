#pragma once

#include <array>

#include "battle/fight/scene/RingShows.h"
#include "engine/input/PointerEvent.h"
#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"

class IntroNamePlate;
class UITweenController;

/// Presents both teams before a fight, each in a view of its own with its name plate: the template battle/intro. A tap
/// skips to its end. Whoever made it destroys it afterwards.
class IntroPanelController : public Component, public IPressHandler {
public:
    /// The user's team comes first.
    using Teams = std::array<std::vector<Entrant>, 2>;

    void Describe(Fields& f) override;
    void OnPointerDown(PointerEvent&) override { show.Stop(); }

    /// It ends when the panel has hidden itself.
    Routine PlayWrestlerEntranceSequence(Teams teams);

private:
    Routine IntroSequence();

    std::array<Ref<IntroNamePlate>, 2> plates;
    Ref<UITweenController> versusTween;
    Ref<UITweenController> hideTween;
    AudioClip CrowdStartSound;
    /// Both teams stay for so many seconds after the last entrance.
    float ForceInterval = 0.5f;

    RoutineHandle show;
};
