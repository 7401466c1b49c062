#pragma once

#include "engine/scene/Component.h"
#include "modes/events/ICarousel.h"

class Countdown;
class Label;
class ScrollTextObject;

/// Advertises something that is on for a limited time in the carousel of the home screen: its name, the time that is
/// left, and its description as a running text. A tap leads there.
class GachaEventAdvertisementTileScript : public Component {
public:
    void Describe(Fields& f) override;

    void Populate(LimitedTimeEventItem newEvent);
    /// An empty tile counts as active.
    bool IsEventActive() const;

private:
    void OnClickAdButton();

    Ref<Label> eventName;
    Ref<Countdown> timer;
    Ref<ScrollTextObject> description;

    std::optional<LimitedTimeEventItem> event;
};
