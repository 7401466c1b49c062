#include "engine/clay/ClayThinner.h"

#include <algorithm>
#include <array>
#include <span>
#include <utility>

namespace {

using Triangle = std::array<uint32_t, 3>;

// How many units on the surface an error of 1 in each of a vertex's values is worth.
constexpr float unitsPerNormal = 4;
constexpr float unitsPerCalmNormal = 6;
constexpr float unitsPerShade = 4;
constexpr float unitsPerLineWidth = 6;
constexpr float unitsPerPrint = 115;
constexpr float unitsPerWeight = 8;
/// Further from a line than this, it does not matter how far.
constexpr float lineReach = 5;
/// The cosine of the most that a triangle may tilt when one of its corners moves.
constexpr float leastAgreement = 0.7f;
/// A triangle's height over its longest side. At the edges of thinner ones, multisampling shows specks of ink.
constexpr float leastPlumpness = 0.14f;
constexpr int rounds = 6;
constexpr size_t neighboursTried = 4;

float GetWeight(const ClayVertex& vertex, float bone) {
    return glm::dot(vertex.weights, Vec4(glm::equal(vertex.bones, Vec4(bone))));
}

/// A point of a triangle, with the values that the shaders get there.
struct Blend {
    std::array<const ClayVertex*, 3> corners;
    Vec3 shares;

    template <class T>
    T Get(T ClayVertex::*value) const {
        return corners[0]->*value * shares[0] + corners[1]->*value * shares[1] + corners[2]->*value * shares[2];
    }

    /// In units.
    float GetError(const ClayVertex& wanted) const {
        const auto errorOf = [&](auto value) { return glm::distance(Get(value), wanted.*value); };
        const auto lineErrorOf = [&](float ClayVertex::*line) {
            return std::abs(std::clamp(Get(line), -lineReach, lineReach) -
                            std::clamp(wanted.*line, -lineReach, lineReach));
        };
        return std::max({errorOf(&ClayVertex::position), errorOf(&ClayVertex::normal) * unitsPerNormal,
                         errorOf(&ClayVertex::calmNormal) * unitsPerCalmNormal,
                         errorOf(&ClayVertex::shade) * unitsPerShade, errorOf(&ClayVertex::fold) * unitsPerShade,
                         lineErrorOf(&ClayVertex::ink), wanted.lineWidth > 0 ? lineErrorOf(&ClayVertex::line) : 0,
                         errorOf(&ClayVertex::lineWidth) * unitsPerLineWidth,
                         errorOf(&ClayVertex::printPlace) * wanted.printStrength * unitsPerPrint,
                         errorOf(&ClayVertex::printStrength), errorOf(&ClayVertex::soft) * unitsPerWeight,
                         GetWeightError(wanted) * unitsPerWeight});
    }

    float GetWeightError(const ClayVertex& wanted) const {
        float error = 0;
        for (int i = 0; i < wanted.bones.length() && wanted.weights[i] > 0; ++i) {
            const float bone = wanted.bones[i];
            const Vec3 weights(GetWeight(*corners[0], bone), GetWeight(*corners[1], bone),
                               GetWeight(*corners[2], bone));
            error = std::max(error, std::abs(glm::dot(weights, shares) - GetWeight(wanted, bone)));
        }
        return error;
    }
};

/// Slides one vertex after the other into a neighbour. Each face remembers the vertices that it stands in for, so
/// that small errors cannot add up.
class Thinner {
public:
    Thinner(const ClayMesh& mesh, float tolerance)
        : vertices(mesh.vertices), tolerance(tolerance), facesAround(mesh.vertices.size()) {
        for (size_t first = 0; first < mesh.indices.size(); first += 3) {
            const Triangle corners{mesh.indices[first], mesh.indices[first + 1], mesh.indices[first + 2]};
            for (const uint32_t corner : corners) facesAround[corner].push_back(faces.size());
            faces.push_back({corners, {}});
        }
    }

    /// The neighbours of a vertex that went stay for this round, which keeps the triangles alike in size.
    void RunRound() {
        std::vector<bool> stays(vertices.size());
        for (uint32_t vertex = 0; vertex < vertices.size(); ++vertex) {
            if (stays[vertex]) continue;
            const std::vector<uint32_t> neighbours = GetNeighbours(vertex);
            const auto nearest = std::span(neighbours).first(std::min(neighbours.size(), neighboursTried));
            if (std::ranges::none_of(nearest, [&](uint32_t target) { return TrySlide(vertex, target); })) continue;
            for (const uint32_t neighbour : nearest) stays[neighbour] = true;
        }
    }

    ClayMesh GetMesh() const {
        ClayMesh mesh;
        std::vector<uint32_t> places;
        for (uint32_t vertex = 0; vertex < vertices.size(); ++vertex) {
            places.push_back(static_cast<uint32_t>(mesh.vertices.size()));
            if (!facesAround[vertex].empty()) mesh.vertices.push_back(vertices[vertex]);
        }
        for (const Face& face : faces) {
            if (face.isGone) continue;
            for (const uint32_t corner : face.corners) mesh.indices.push_back(places[corner]);
        }
        return mesh;
    }

private:
    struct Face {
        Triangle corners;
        std::vector<uint32_t> standsFor;
        bool isGone = false;
    };
    /// A face as it would be after a slide.
    struct Moved {
        size_t face;
        Triangle corners;
    };

    Vec3 GetPlace(uint32_t vertex) const { return vertices[vertex].position; }

    Vec3 GetAreaNormal(const Triangle& corners) const {
        return glm::cross(GetPlace(corners[1]) - GetPlace(corners[0]), GetPlace(corners[2]) - GetPlace(corners[0]));
    }

    float GetPlumpness(const Triangle& corners) const {
        const auto side = [&](int from, int to) {
            return glm::distance(GetPlace(corners[from]), GetPlace(corners[to]));
        };
        const float longest = std::max({side(0, 1), side(1, 2), side(2, 0)});
        return glm::length(GetAreaNormal(corners)) / (longest * longest);
    }

    /// The nearest comes first.
    std::vector<uint32_t> GetNeighbours(uint32_t vertex) const {
        std::vector<uint32_t> neighbours;
        for (const size_t face : facesAround[vertex]) {
            for (const uint32_t corner : faces[face].corners) {
                if (corner != vertex && std::ranges::count(neighbours, corner) == 0) neighbours.push_back(corner);
            }
        }
        std::ranges::sort(neighbours, {},
                          [&](uint32_t other) { return glm::distance(GetPlace(other), GetPlace(vertex)); });
        return neighbours;
    }

    bool TrySlide(uint32_t vertex, uint32_t target) {
        if (!PlanFan(vertex, target)) return false;
        standIns.clear();
        const auto findStandIn = [&](uint32_t point) { return FindStandIn(point); };
        if (!findStandIn(vertex)) return false;
        for (const size_t face : facesAround[vertex]) {
            if (!std::ranges::all_of(faces[face].standsFor, findStandIn)) return false;
        }
        Slide(vertex, target);
        return true;
    }

    /// False if a face would fold over or become a splinter.
    bool PlanFan(uint32_t vertex, uint32_t target) {
        fan.clear();
        for (const size_t face : facesAround[vertex]) {
            Triangle corners = faces[face].corners;
            if (std::ranges::count(corners, target) > 0) continue;
            const Vec3 before = GetAreaNormal(corners);
            std::ranges::replace(corners, vertex, target);
            const Vec3 after = GetAreaNormal(corners);
            if (glm::dot(before, after) <= leastAgreement * glm::length(before) * glm::length(after)) return false;
            if (GetPlumpness(corners) < leastPlumpness) return false;
            fan.push_back({face, corners});
        }
        return true;
    }

    bool FindStandIn(uint32_t point) {
        const ClayVertex& wanted = vertices[point];
        for (const Moved& moved : fan) {
            const Blend blend = Project(wanted.position, moved.corners);
            const bool isNear = glm::distance(blend.Get(&ClayVertex::position), wanted.position) <= tolerance;
            if (!isNear || blend.GetError(wanted) > tolerance) continue;
            standIns.emplace_back(moved.face, point);
            return true;
        }
        return false;
    }

    /// The point of the triangle that lies under `place`, or one on the edge towards it.
    Blend Project(Vec3 place, const Triangle& corners) const {
        const Vec3 normal = GetAreaNormal(corners);
        const auto areaOver = [&](int from, int to) {
            return glm::dot(glm::cross(GetPlace(corners[from]) - place, GetPlace(corners[to]) - place), normal);
        };
        const Vec3 areas = glm::max(Vec3(areaOver(1, 2), areaOver(2, 0), areaOver(0, 1)), 0.0f);
        return {{&vertices[corners[0]], &vertices[corners[1]], &vertices[corners[2]]},
                areas / (areas.x + areas.y + areas.z)};
    }

    void Slide(uint32_t vertex, uint32_t target) {
        for (const size_t face : std::exchange(facesAround[vertex], {})) {
            faces[face].standsFor.clear();
            if (std::ranges::count(faces[face].corners, target) == 0) continue;
            faces[face].isGone = true;
            for (const uint32_t corner : faces[face].corners) std::erase(facesAround[corner], face);
        }
        for (const Moved& moved : fan) {
            faces[moved.face].corners = moved.corners;
            facesAround[target].push_back(moved.face);
        }
        for (const auto& [face, point] : standIns) faces[face].standsFor.push_back(point);
    }

    const std::vector<ClayVertex>& vertices;
    const float tolerance;
    std::vector<Face> faces;
    std::vector<std::vector<size_t>> facesAround;

    /// The slide that is being tried: its faces, and which of them takes over which vertex.
    std::vector<Moved> fan;
    std::vector<std::pair<size_t, uint32_t>> standIns;
};

}  // namespace

ClayMesh ThinClay(const ClayMesh& mesh, float tolerance) {
    Thinner thinner(mesh, tolerance);
    for (int round = 0; round < rounds; ++round) thinner.RunRound();
    return thinner.GetMesh();
}
