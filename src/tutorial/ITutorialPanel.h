#pragma once

#include "core/Neighbour.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Hold.h"
#include "engine/base/Math.h"
#include "tutorial/TutorialTargets.h"

class TutorialState;

/// What the player sees of a lesson. `TutorialController` says what is shown and for how long: everything disappears
/// when its hold is let go, which happens however a step ends.
class ITutorialPanel {
public:
    static constexpr Presence presence = Presence::Sometimes;

    /// How the player answers a step other than by a tap on its target.
    enum class Answer {
        /// The panel's button, or a tap on a full screen picture or title.
        Continue,
        /// A tap on the veil. It does nothing unless the lesson can be left that way.
        TapElsewhere,
        /// The back key while the step restricts the taps. It ends the lesson for good.
        Back
    };
    enum class Pointer {
        Hand,
        Arrow,
        /// The hand drags the first thing to the others.
        Drag
    };
    /// From where the hand taps. `Classic` lets the panel choose by the target's place.
    enum class HandAnimationType { Classic, TapEnhancedBottomToTop, TapEnhancedTopToBottom };
    struct PointerLook {
        Pointer pointer = Pointer::Hand;
        Vec2 offset{0};
        HandAnimationType animation = HandAnimationType::Classic;
    };

    /// Steps wait until the panel can show them.
    virtual bool IsReady() const { return false; }

    /// Shows the step's text, speaker, button and pictures.
    virtual Hold Show(const TutorialState& /*step*/, std::function<void(Answer)> /*answer*/) { return {}; }
    /// Lets a hand or an arrow follow each of the things. `tapped` is called once the player has tapped one of them;
    /// the tap also does what it always does.
    virtual Hold PointAt(TutorialTargetsPtr /*targets*/, PointerLook, std::function<void()> /*tapped*/) { return {}; }
    /// Lets taps reach nothing but `open`. A veil covers all but these and `lit`.
    virtual Hold Restrict(TutorialTargetsPtr /*open*/, TutorialTargetsPtr /*lit*/) { return {}; }
    /// Removes the arrows, and the light from what cannot be tapped. A tap on what the arrows pointed at still counts.
    virtual void HideArrows() {}
    /// Those that the hands and arrows point at.
    virtual std::vector<Ref<SceneObject>> GetPointedThings() const { return {}; }
    /// Lets the hand move from the first thing over the others, again and again.
    virtual Hold ShowSwipe(TutorialTargetsPtr /*things*/) { return {}; }
    /// Shows a text at a thing, or without one in the middle of the screen, until the player taps.
    virtual void ShowToolTip(Ref<SceneObject> /*thing*/, const std::string& /*text*/) {}
};
ENUM_NAMES(ITutorialPanel::HandAnimationType, Classic, TapEnhancedBottomToTop, TapEnhancedTopToBottom);
