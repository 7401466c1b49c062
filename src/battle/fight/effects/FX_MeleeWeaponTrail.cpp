#include "battle/fight/effects/FX_MeleeWeaponTrail.h"

#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"

COMPONENT(FX_MeleeWeaponTrail);

namespace {

Vec3 CatmullRom(Vec3 before, Vec3 from, Vec3 to, Vec3 after, float t) {
    const Vec3 square = 2.f * before - 5.f * from + 4.f * to - after;
    const Vec3 cube = 3.f * (from - to) + after - before;
    return from + 0.5f * t * (to - before + t * (square + t * cube));
}

template <class Value, class Blend>
Value SampleGradient(const std::vector<Value>& stops, float fraction, Blend blend) {
    const float place = std::clamp(fraction, 0.f, 1.f) * static_cast<float>(stops.size() - 1);
    const auto first = static_cast<size_t>(place);
    return blend(stops.at(first), stops[std::min(first + 1, stops.size() - 1)], glm::fract(place));
}

}  // namespace

void FX_MeleeWeaponTrail::Describe(Fields& f) {
    Emitter::Describe(f);
    FIELDS(f, base, tip, emitTime, lifeTime, colors, sizes);
    FIELDS(f, minVertexDistance, maxVertexDistance, maxAngle, subdivisions);
}

void FX_MeleeWeaponTrail::Play() {
    // An empty list stands for the usual gradient.
    if (colors.empty()) colors = {Color::White(), Color::White().WithAlpha(0)};
    if (sizes.empty()) sizes = {0};
    isEmitting = true;
    emitted = 0;
}

void FX_MeleeWeaponTrail::Clear() {
    points.clear();
    MarkMeshDirty();
}

void FX_MeleeWeaponTrail::Advance(float seconds) {
    emitted += seconds;
    if (emitTime > 0 && emitted >= emitTime) Stop();
    for (Point& point : points) point.age += seconds;
    if (isEmitting && base && tip) {
        const Point now{base->GetPosition(), tip->GetPosition(), 0};
        if (!NeedsNewPoint(now.tip)) points.pop_back();
        points.push_back(now);
    }
    std::erase_if(points, [this](const Point& point) { return point.age >= lifeTime; });
}

bool FX_MeleeWeaponTrail::NeedsNewPoint(Vec3 tipPlace) const {
    if (points.size() < 2) return true;
    const Vec3 lastStep = points.back().tip - points[points.size() - 2].tip;
    const Vec3 step = tipPlace - points.back().tip;
    const float distance = glm::length(lastStep);
    if (distance <= minVertexDistance) return false;
    return distance > maxVertexDistance ||
           glm::dot(lastStep, step) < distance * glm::length(step) * std::cos(glm::radians(maxAngle));
}

FX_MeleeWeaponTrail::Point FX_MeleeWeaponTrail::GetSmoothPoint(float along) const {
    const auto at = [&](int offset) -> const Point& {
        return points[std::clamp(static_cast<int>(along) + offset, 0, static_cast<int>(points.size()) - 1)];
    };
    const float t = glm::fract(along);
    return {CatmullRom(at(-1).base, at(0).base, at(1).base, at(2).base, t),
            CatmullRom(at(-1).tip, at(0).tip, at(1).tip, at(2).tip, t), glm::mix(at(0).age, at(1).age, t)};
}

std::array<CanvasVertex, 2> FX_MeleeWeaponTrail::GetEdge(const Point& point, const TexturePatch& patch) const {
    const float oldness = point.age / lifeTime;
    const Color color = SampleGradient(colors, oldness, Mix) * startColor * GetOpaqueColor();
    const Vec3 reach = (point.tip - point.base) * SampleGradient(sizes, oldness, glm::mix<float, float>) / 2.f;
    return {CanvasVertex{GetTransform().InverseTransformPoint(point.base - reach), patch.GetUv({0.5f, 0}), color},
            CanvasVertex{GetTransform().InverseTransformPoint(point.tip + reach), patch.GetUv({0.5f, 1}), color}};
}

void FX_MeleeWeaponTrail::BuildMesh(CanvasMesh& mesh) {
    if (points.size() < 2) return;
    const TexturePatch patch = sprite ? sprite->GetPatch(sprite->GetSize()) : Sprite::GetWhitePatch();
    const int stepsPerPoint = subdivisions + 1;
    std::array<CanvasVertex, 2> older = GetEdge(points.front(), patch);
    for (int step = 1; step <= (std::ssize(points) - 1) * stepsPerPoint; ++step) {
        const auto newer = GetEdge(GetSmoothPoint(static_cast<float>(step) / static_cast<float>(stepsPerPoint)), patch);
        mesh.Add(CanvasQuad{{older[0], older[1], newer[1], newer[0]}, patch.texture});
        older = newer;
    }
}
