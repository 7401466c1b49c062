#include "battle/fight/scene/set/RingMat.h"

#include "battle/fight/scene/set/RingLayout.h"
#include "battle/fight/scene/set/RingRopes.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/Shader.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"

COMPONENT(RingMat);

namespace {

constexpr uint32_t cellsEachWay = 16;
constexpr float depthPerStrength = 7;
constexpr float markRadius = 128;
constexpr float markPulse = 6;
constexpr float markPulseRate = 7;

}  // namespace

void RingMat::OnCreate() {
    std::vector<Vec2> vertices;
    std::vector<uint32_t> indices;
    for (uint32_t row = 0; row <= cellsEachWay; ++row) {
        for (uint32_t column = 0; column <= cellsEachWay; ++column) {
            const auto here = static_cast<uint32_t>(vertices.size());
            const uint32_t nearer = here + cellsEachWay + 1;
            vertices.push_back(Vec2(column, row) * (2.0f / cellsEachWay) - 1.0f);
            if (row < cellsEachWay && column < cellsEachWay)
                indices.insert(indices.end(), {here, nearer, nearer + 1, here, nearer + 1, here + 1});
        }
    }
    const auto grid = std::make_shared<Mesh>(std::vector<VertexAttribute>{{2, 0}});
    grid->Set(vertices, indices);
    SetMesh(grid);
}

void RingMat::Paint(const RingColors& colors) {
    EditMaterial().Set("litColor", colors.mat[0]);
    EditMaterial().Set("farColor", colors.mat[1]);
    EditMaterial().Set("emblemColor", colors.emblem);
}

void RingMat::OnFrame() {
    wave.w += World::GetClock().GetFrameTime();
    shadows = {};
    shadowCount = 0;
    mark = Vec3(0);
}

void RingMat::Strike(Vec3 place, float strength) {
    wave = {place.x, place.z, strength * depthPerStrength, 0};
}

void RingMat::CastShadow(Vec3 place, float radius) {
    if (shadowCount < shadows.size()) shadows[shadowCount++] = {place.x, place.z, radius, 0};
}

void RingMat::MarkTarget(Vec3 place) {
    mark = {place.x, place.z, markRadius + markPulse * std::sin(World::GetClock().GetTime() * markPulseRate)};
}

void RingMat::SetUniforms(Shader& shader, const DrawContext&) {
    shader.Set("platform", Vec4(RingLayout::middle, RingLayout::halfSize));
    shader.Set("wave", wave);
    shader.Set("shadows", shadows);
    shader.Set("mark", mark);
}
