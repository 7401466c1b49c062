#pragma once

#include <array>
#include <optional>

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"

class UITweenController;

/// Notices what the player has gained since the top bar last looked, and flies it to its counter. A counter shows what
/// the player holds less what has not landed yet, so whatever arrives or is spent during a flight simply joins in.
/// After a new level the gains are first shown on a panel.
class CurrencyGains : public Component {
public:
    /// They fly in this order.
    enum Kind { Soft, Stars, Hard, KindCount };

    /// Raised whenever an icon has reached its counter, with whether the flight is over.
    Event<Kind, bool> landed;
    /// Raised when the gains of a new level have been sent off, and the golden button is to move on.
    Event<> levelPresented;
    /// The next presentation starts all its flights here, in the world.
    std::optional<Vec3> startOverride;

    void Describe(Fields& f) override;
    void OnDisable() override;

    /// The top bar calls this in every frame in which its counters are free to change.
    void Collect();
    /// Returns the number that the counter is to show now.
    int GetShownAmount(Kind kind) const;
    bool IsPresenting() const;

private:
    struct Lane {
        /// A flight starts from this row of the panel, whether that is shown or not.
        Ref<SceneObject> row;

        /// This much waits for its flight, and this much is in the air.
        int waiting = 0;
        int flying = 0;
        int flights = 0;

        void Describe(Fields& f);
    };

    bool IsAnyWaiting() const;
    Routine Present();
    void ShowPanel();
    Routine Fly(Kind kind, Vec3 start);

    std::array<Lane, KindCount> lanes;
    Ref<UITweenController> panelTween;

    RoutineHandle presentation;
};
