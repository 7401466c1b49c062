#pragma once

#include "battle/board/rules/core/BoardChange.h"
#include "battle/board/view/effects/Flight.h"
#include "engine/base/Event.h"
#include "engine/templates/TemplateRef.h"

class BoardView;

/// What flies between the `BoardView` beside it and a battle's HUD: collected items to the bag, gems to the meter of
/// the power that they charge, and the bonus stage's power gems from the move counter. The HUD names these places;
/// nothing flies to or from one that is empty.
class HudFlights : public Component {
public:
    Ref<Transform> itemCounter;
    Ref<Transform> powerChargeMeter;
    Ref<Transform> moveCounter;
    /// The colour that charges the power; `None` while it is full.
    GemType chargeGemType = GemType::None;

    /// With its place among the level's spawn items.
    Event<int> itemArrived;
    Event<> chargeArrived;

    void Describe(Fields& f) override;
    void OnCreate() override;

    int GetItemsInFlight() const { return itemsInFlight; }

private:
    /// Flights of one kind leave one after the other. All in seconds.
    struct Lane {
        float delay = 0;
        float flyTime = 0;
        float stagger = 0;
        double nextStart = 0;
    };

    void OnGameChanged();
    void OnShown(const BoardChange& change);
    void CollectItem(const BoardChange& change);
    void FlyToHud(const BoardChange& change, Lane& lane, const Transform& target, Callback<> arrived);
    void FlyBonusTrail(const BoardChange& change);
    void Launch(const BoardLook& look, Flight::Course course, Callback<> arrived);

    Ref<SceneObject> hudFlightLayer;
    TemplateRef<Flight> flightTemplate;
    Color trailColor;

    Ref<BoardView> view;
    Lane items;
    Lane charges;
    int itemsInFlight = 0;
};
