#include "battle/fight/scene/set/RingRopes.h"

#include <glm/gtc/constants.hpp>

#include "battle/fight/scene/set/RingLayout.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/Shader.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"

COMPONENT(RingRopes);

namespace {

using namespace RingLayout;

constexpr std::array<float, 3> ropeHeights{84, 148, 212};
constexpr float ropeRadius = 6.5f;
constexpr float ropeSag = 7;
constexpr Vec2 ropeHalfSize{halfSize.x - apronWidth, halfSize.y - apronWidth};
/// The sides as x and z, in the order of the shader's list. The first is the camera's.
constexpr std::array<Vec2, 4> outwards{Vec2(0, 1), Vec2(1, 0), Vec2(0, -1), Vec2(-1, 0)};
constexpr Color ink{0.133f, 0.071f, 0.169f};

constexpr float stiffness = 420;
constexpr float damping = 5;
constexpr float longestStep = 1.0f / 30;
constexpr float speedPerStrength = 170;
/// A body touches the ropes when its middle is this near, and from twice as far beyond them it is outside.
constexpr float bodyRadius = 45;
/// The front ropes would cross the fighters' faces, so they grow only as the camera goes back between these distances.
constexpr Vec2 frontRopesAppear{2100, 2330};

struct Vertex {
    Vec3 position;
    Vec3 normal;
    Color light;
    Color dark;
    /// The side of a rope counted from 1, or else 0; how far along it this is; and 1 if it has an ink line.
    Vec3 rope;
};

Vec3 AtHeight(Vec2 ground, float height) {
    return {ground.x, height, ground.y};
}

Vec2 GetDirection(size_t side) {
    return {outwards[side].y, -outwards[side].x};
}

/// The corner at which a side begins, on a rectangle of this half size.
Vec2 GetCorner(size_t side, Vec2 half) {
    return middle + (outwards[side % 4] - GetDirection(side % 4)) * half;
}

/// How far a place lies beyond the ropes of a side, and how far along them.
Vec2 Locate(Vec3 place, size_t side) {
    const Vec2 start = GetCorner(side, ropeHalfSize);
    const Vec2 offset = Vec2(place.x, place.z) - start;
    const float length = glm::distance(start, GetCorner(side + 1, ropeHalfSize));
    return {glm::dot(offset, outwards[side]), std::clamp(glm::dot(offset, GetDirection(side)) / length, 0.2f, 0.8f)};
}

class ShapeBuilder {
public:
    /// A ball that becomes a box with round edges as `roundness` falls from 1 towards 0, turned to face the diagonals.
    void AddCushion(Vec3 centre, Vec3 radii, float roundness, const RingColors::Pair& colors) {
        const auto raise = [](Vec3 v, float power) { return glm::sign(v) * glm::pow(glm::abs(v), Vec3(power)); };
        const Quat turn = FromEulerDegrees({0, 45, 0});
        AddGrid(12, 7, [&](Vec2 share) {
            const float around = share.x * glm::two_pi<float>();
            const float up = share.y * glm::pi<float>();
            const Vec3 onBall(std::sin(around) * std::sin(up), -std::cos(up), std::cos(around) * std::sin(up));
            return Vertex{
                centre + turn * (raise(onBall, roundness) * radii), turn * onBall, colors[0], colors[1], {0, 0, 1}};
        });
    }

    /// `side` is that of a rope, counted from 1. Anything else is straight and stiff.
    void AddTube(Vec3 from, Vec3 to, float radius, const RingColors::Pair& colors, size_t side = 0) {
        const Vec3 axis = glm::normalize(to - from);
        const Vec3 across = axis.y > 0.5f ? Vec3(1, 0, 0) : Vec3(0, 1, 0);
        AddGrid(8, side > 0 ? 12 : 1, [&](Vec2 share) {
            const Vec3 normal = glm::angleAxis(share.x * glm::two_pi<float>(), axis) * across;
            const Vec3 sag(0, ropeSag * std::sin(share.y * glm::pi<float>()), 0);
            return Vertex{
                glm::mix(from, to, share.y) - sag + normal * radius, normal, colors[0], colors[1], {side, share.y, 1}};
        });
    }

    /// A flat band around the platform.
    void AddBand(float bottom, float top, const RingColors::Pair& colors) {
        for (size_t side = 0; side < outwards.size(); ++side) {
            AddGrid(1, 1, [&](Vec2 share) {
                const Vec2 ground = glm::mix(GetCorner(side, halfSize), GetCorner(side + 1, halfSize), share.x);
                return Vertex{AtHeight(ground, glm::mix(bottom, top, share.y)), AtHeight(outwards[side], 0), colors[0],
                              colors[1], Vec3(0)};
            });
        }
    }

    std::shared_ptr<Mesh> MakeMesh() const {
        auto mesh = std::make_shared<Mesh>(std::vector<VertexAttribute>{{3, offsetof(Vertex, position)},
                                                                        {3, offsetof(Vertex, normal)},
                                                                        {3, offsetof(Vertex, light)},
                                                                        {3, offsetof(Vertex, dark)},
                                                                        {3, offsetof(Vertex, rope)}});
        mesh->Set(vertices, indices);
        return mesh;
    }

private:
    /// Seen from outside, the columns run to the right and the rows upwards.
    void AddGrid(uint32_t columns, uint32_t rows, const std::function<Vertex(Vec2 share)>& makeVertex) {
        for (uint32_t row = 0; row <= rows; ++row) {
            for (uint32_t column = 0; column <= columns; ++column) {
                const auto here = static_cast<uint32_t>(vertices.size());
                const uint32_t above = here + columns + 1;
                vertices.push_back(makeVertex(Vec2(column, row) / Vec2(columns, rows)));
                if (row < rows && column < columns)
                    indices.insert(indices.end(), {here, here + 1, above + 1, here, above + 1, above});
            }
        }
    }

    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
};

void AddCornerAndSide(ShapeBuilder& shapes, size_t side, const RingColors& colors) {
    const Vec2 post = GetCorner(side, halfSize - 6.0f);
    const Vec2 start = GetCorner(side, ropeHalfSize);
    shapes.AddTube(AtHeight(post, floorHeight), AtHeight(post, 256), 16, colors.posts);
    shapes.AddCushion(AtHeight(post, 268), Vec3(22), 1, colors.posts);
    shapes.AddCushion(AtHeight(post, floorHeight + 8), {34, 12, 34}, 0.7f, colors.posts);
    for (const float height : ropeHeights) {
        shapes.AddCushion(AtHeight(glm::mix(start, post, 0.3f), height), {29, 23, 29}, 0.5f, colors.pads);
        shapes.AddTube(AtHeight(start, height), AtHeight(GetCorner(side + 1, ropeHalfSize), height), ropeRadius,
                       height == ropeHeights[1] ? colors.middleRope : colors.outerRopes, side + 1);
    }
}

}  // namespace

void RingColors::Describe(Fields& f) {
    FIELDS(f, posts, pads, outerRopes, middleRope, skirt, mat, emblem);
}

void RingRopes::Build(const RingColors& colors) {
    ShapeBuilder shapes;
    for (size_t side = 0; side < outwards.size(); ++side) AddCornerAndSide(shapes, side, colors);
    shapes.AddBand(-6, 0, {ink, ink});
    shapes.AddBand(-24, -6, colors.posts);
    shapes.AddBand(-30, -24, {ink, ink});
    shapes.AddBand(floorHeight + 7, -30, colors.skirt);
    shapes.AddBand(floorHeight, floorHeight + 7, {ink, ink});
    SetMesh(shapes.MakeMesh());
}

void RingRopes::Pluck(Vec3 place, float strength) {
    size_t nearest = 0;
    for (size_t side = 1; side < sides.size(); ++side) {
        if (Locate(place, side).x > Locate(place, nearest).x) nearest = side;
    }
    sides[nearest].along = Locate(place, nearest).y;
    sides[nearest].speed += Vec2(2, -1) * strength * speedPerStrength;
}

void RingRopes::Rattle(float strength) {
    for (Side& side : sides) side.speed.y -= strength * speedPerStrength / 2;
}

void RingRopes::Lean(Vec3 place) {
    if (place.y > ropeHeights.back() + bodyRadius || place.y < ropeHeights.front() - bodyRadius / 2) return;
    // The back ropes are left out, because the partners stand against them from outside.
    for (const size_t side : {1, 3}) {
        const Vec2 where = Locate(place, side);
        const float depth = where.x + bodyRadius;
        if (depth <= std::max(sides[side].offset.x, 0.0f) || where.x > 2 * bodyRadius) continue;
        sides[side] = {.offset = {depth, sides[side].offset.y}, .along = where.y};
    }
}

void RingRopes::OnFrame() {
    const float seconds = std::min(World::GetClock().GetFrameTime(), longestStep);
    for (Side& side : sides) {
        side.speed -= (side.offset * stiffness + side.speed * damping) * seconds;
        side.offset += side.speed * seconds;
    }
}

void RingRopes::SetUniforms(Shader& shader, const DrawContext& context) {
    // The first entry is for what is no rope.
    std::array<Vec4, 5> bends{Vec4(0, 0, 0, 0.5f)};
    for (size_t i = 0; i < sides.size(); ++i)
        bends[i + 1] = Vec4(AtHeight(outwards[i] * sides[i].offset.x, sides[i].offset.y), sides[i].along);
    shader.Set("bends", bends);
    shader.Set("ropeRadius", ropeRadius);
    shader.Set("frontRopes",
               glm::smoothstep(frontRopesAppear.x, frontRopesAppear.y, glm::length(Vec3(context.view[3]))));
}
