#pragma once

#include <optional>

#include "engine/base/Math.h"

/// Whether the tiles above a quest are shown. `Stay` keeps them as they are, so that none flickers at the edge.
enum class PortraitShowStatus { Show, Hide, Stay, Selected };

/// The campaign's map is a cylinder that lies across the screen and turns about its own axis. This is the view of it
/// at one angle.
///
/// A point on its ground has x in screen units from the middle line, and y in degrees around the cylinder. Such points
/// never change; only `angle` does.
struct CylinderView {
    /// A point is in focus when it stands this many degrees above the line that faces the camera.
    static constexpr float focusAngle = 20;
    // The grid has one row for each degree.
    static constexpr int columnCount = 49;
    static constexpr int rowCount = 360;

    struct Projection {
        Vec2 position;
        /// It is 1 in the focus, and less further away.
        float scale;
        /// How much of the ground's depth is seen here: 1 in the focus, and 0 at the horizon.
        float flatness;
    };

    /// The map fills this rectangle.
    Rect area;
    float angle = 0;

    /// Gives none for a cell outside the grid.
    static std::optional<Vec2> GetGridPoint(int column, int row);
    /// The cylinder's angle at which a point is in focus. A boss stands higher up, to show the building behind him.
    static float GetAngleToFocus(Vec2 ground, bool isBoss);
    /// How long a focus move over so many degrees takes.
    static float GetMoveSeconds(float degrees);

    Projection Project(Vec2 ground) const;
    /// The ground is seen between these two values of y.
    float GetNearEdge() const;
    float GetHorizon() const;
    /// Whether any part of a building at this point can be seen; it may stand behind the horizon.
    bool IsInSight(Vec2 ground) const;
    PortraitShowStatus IsQuestNodeVisible(Vec2 ground) const;
};
