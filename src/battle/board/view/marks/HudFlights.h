#pragma once

#include "battle/board/rules/core/BoardChange.h"
#include "battle/board/view/effects/Flight.h"
#include "engine/templates/TemplateRef.h"

class BattleCounterIcon;
class BoardView;

/// What flies between the `BoardView` beside it and a battle's HUD: pieces to their goals, collected items to the bag,
/// gems to the meter of the power that they charge, and the bonus stage's power gems from the move counter. The HUD
/// names these places; nothing flies to or from one that is empty.
class HudFlights : public Component {
public:
    /// They are in the order of the level's goals.
    std::vector<Ref<BattleCounterIcon>> goalIcons;
    Ref<BattleCounterIcon> itemCounter;
    Ref<BattleCounterIcon> powerChargeMeter;
    Ref<Transform> moveCounter;
    /// The colour that charges the power; `None` while it is full.
    GemType chargeGemType = GemType::None;

    void Describe(Fields& f) override;
    void OnCreate() override;

private:
    /// Flights of one kind leave one after the other. All times are in seconds.
    struct Lane {
        float delay = 0;
        float flyTime = 0;
        float stagger = 0;
        TemplateRef<Flight> flightTemplate;
        double nextStart = 0;
    };

    void OnGameChanged();
    void OnShown(const BoardChange& change);
    void FlyToHud(const BoardChange& change, Lane& lane, Ref<BattleCounterIcon> target);
    void FlyBonusTrail(const BoardChange& change);
    void Launch(Flight& flight, const BoardLook& look, Flight::Course course, Callback<> arrived);

    Ref<SceneObject> hudFlightLayer;
    /// Goal pieces come in crowds, so they have no trail.
    TemplateRef<Flight> goalFlightTemplate;
    TemplateRef<Flight> flightTemplate;
    Color trailColor;

    Ref<BoardView> view;
    Lane goals;
    Lane items;
    Lane charges;
};
