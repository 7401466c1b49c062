#pragma once

#include <span>

#include "engine/animation/Curve.h"
#include "engine/base/Color.h"
#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"
#include "superstars/rules/IWrestlerOwner.h"

class Label;
class OpponentCards;
class UITweenController;

/// A part of a quest's node that pops up and away as the map turns. It starts out hidden.
class MapNodeTile : public Component {
public:
    void Describe(Fields& f) override;
    void OnFrame() override;

    bool IsShown() const { return isShown; }
    void SetShown(bool show);

private:
    Ref<SceneObject> body;
    /// The body's scale as it appears, from 0 to 1; it runs backwards as the body goes.
    Curve popCurve;
    float showSeconds = 0.26f;
    float hideSeconds = 0.14f;
    AudioClip PopupSound;

    bool isShown = false;
    float popped = 0;
};

/// The opponents who wait in a quest's ring.
class MapPortraitTileScript : public MapNodeTile {
public:
    void Describe(Fields& f) override;

    /// The opponents of a fight card are crossed off once they are beaten.
    void Populate(std::span<const WrestlerPtr> opponents, bool isCrossedOff);

private:
    Ref<OpponentCards> cards;
    Ref<SceneObject> CrossOffX;
    Color crossedOffTint;
};

/// The name and the stars at the foot of a quest's ring.
class MapStarTileScript : public MapNodeTile {
public:
    void Describe(Fields& f) override;

    /// A fight card's match has no stars to show.
    void Populate(std::string_view name, std::optional<int> stars);
    void HideStars();
    /// Stamps one star on; they count from 0.
    void LandStar(int index);

private:
    Ref<Label> QuestName;
    Ref<SceneObject> starRow;
    /// A fight card's match has its name here, across the whole sign.
    Ref<Label> cardMatchName;
    std::vector<Ref<SceneObject>> StarImages;
    std::vector<Ref<UITweenController>> landTweens;
};
