#pragma once

#include "engine/scene/Component.h"

class Bar;
class Image;
class Label;
class PVPLeaderboardData;
class RectTransform;
class UITweenController;

/// The player's league as a shield, over a bar that leads to the next one. It begins with what he has seen last and, as
/// soon as its screen lies open before him, catches up: the points count on, and a new league comes with a strap. The
/// hub and the victory in a match show it.
class LeagueStanding : public Component {
public:
    void Describe(Fields& f) override;
    void OnEnable() override;

    bool IsCatchingUp() const { return catchingUp.IsActive(); }

private:
    void Refresh();
    Routine CatchUp();
    Routine ChangeLeague(const PVPLeaderboardData* next);
    void ShowLeague(const PVPLeaderboardData& shown);
    void ShowPoints(float points);
    bool IsInView() const;

    /// It holds the shield with its ribbon.
    Ref<RectTransform> crest;
    Ref<Image> shield, ribbon, rays;
    Ref<Label> leagueName, points, goal, aim, changeText;
    Ref<Bar> way;
    Ref<UITweenController> changeTween;

    const PVPLeaderboardData* league = nullptr;
    RoutineHandle catchingUp;
};
