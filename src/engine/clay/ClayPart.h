#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/base/Color.h"
#include "engine/clay/ClayPiece.h"
#include "engine/clay/Skeleton.h"

/// The two flat tones of a colour.
struct Tones {
    Color light;
    Color dark;
};

/// Pieces of one colour, softly joined into one surface: a skin, a boot, a moustache.
struct ClayPart {
    /// Which picture is printed on it, and how.
    enum class Print { None, Chest, Face, FlatFace };
    /// The distance of everything that is too far away to matter.
    static constexpr float farAway = 60;

    float GetDistance(Vec3 point) const;
    /// The distance from its simple form: without details and with wider joints.
    float GetFormDistance(Vec3 point) const;

    std::string name;
    std::vector<ClayPiece> pieces;
    Tones tones;
    Print print = Print::None;
    /// The width of the mesh's grid.
    float cell = 5;
    /// How far outside the surface the light reads the form, and how soft its joints are at least.
    float form = 9;
    float wide = 10;
    /// How much it trails behind the head.
    float soft = 0;
    /// The one bone that carries all of it; without one it bends with the skin.
    int rigidBone = Skeleton::none;
    /// Whether a line is drawn where it meets the parts under it.
    bool hasInk = true;
    /// Its pieces are hoses, each swept as a tube: far fewer triangles for what is long and thin.
    bool isTubes = false;
};

/// Where a distance grows fastest, and by how much a unit.
template <class Distance>
Vec3 GetGradient(const Distance& distanceAt, Vec3 point, float step) {
    Vec3 sum{0};
    for (const Vec3 corner : {Vec3(1, -1, -1), Vec3(-1, -1, 1), Vec3(-1, 1, -1), Vec3(1, 1, 1)}) {
        sum += corner * distanceAt(point + corner * step);
    }
    return sum / (4 * step);
}

/// `vector` with length 1, or `fallback` if it has none.
inline Vec3 GetDirection(Vec3 vector, Vec3 fallback = {0, 1, 0}) {
    const float length = glm::length(vector);
    return length > 1e-6f ? vector / length : fallback;
}
