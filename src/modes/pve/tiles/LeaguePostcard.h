#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

class Image;
class LeagueData;

/// A view of the place where a league is fought, put together from the art of its map:
/// `{"use": "campaign/postcard"}`. It fills any rectangle and cuts off what lies outside.
class LeaguePostcard : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;

    void Show(const LeagueData& league);
    /// Like `Show`, but the book's own picture covers the view if it has one.
    void ShowBook(const LeagueData& league);

private:
    Routine ShowTheme(std::string name);

    Ref<SceneObject> view;
    Ref<Image> sky, rays, skyline, ground, venue, bookArt;
    // These are fractions of the postcard, from its lower left corner.
    float horizon = 0.2f;
    float skylineTop = 0.9f;
    Vec2 venueMin = {0, 0.02f};
    Vec2 venueMax = {1, 0.98f};
    RoutineHandle loading;
};
