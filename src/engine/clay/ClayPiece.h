#pragma once

#include <vector>

#include "engine/base/Math.h"

/// One simple shape of clay, known by the distance of any point from its surface (negative inside).
struct ClayPiece {
    enum class Shape { Ball, Box, Hose, Plate };
    enum class Effect { Add, Cut, Keep };

    /// Puts the finished shape into the figure. `frame` may turn, move and mirror, but not scale.
    void Place(const Mat4& frame);
    float GetDistance(Vec3 point) const;
    /// Whether the surface is surely more than `distance` away: much cheaper to know than the distance itself.
    bool IsBeyond(Vec3 point, float distance) const {
        const Vec3 away = point - center;
        return glm::dot(away, away) > (reach + distance) * (reach + distance) && glm::dot(away, away) > reach * reach;
    }

    Shape shape = Shape::Ball;
    Effect effect = Effect::Add;
    /// A ball's radii or a box's half sizes. A plate uses z, its thickness to either side.
    Vec3 size{0};
    float round = 0;
    /// A hose's middle line, with the radius in w.
    std::vector<Vec4> path;
    std::vector<Vec2> outline;
    /// A plate's sides curve backwards by this times x squared.
    float bend = 0;
    /// The width of the soft joint with the pieces before it.
    float softness = 0;
    int bone = 0;
    /// A line is drawn where a piece of group 1 meets one of group 2.
    int lineGroup = 0;
    /// Whether it takes part in the simple form on which the light falls.
    bool isLit = true;

    Mat4 toFigure{1};
    Mat4 toPiece{1};
    /// A sphere around it, in the figure.
    Vec3 center{0};
    float reach = 0;
};
