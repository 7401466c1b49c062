/*
 * Places bulbs along the sides of an inset rectangle, lit and dim by turns. `OnFrame` finds the
 * current half of the beat from the clock and has the mesh rebuilt only when that changes;
 * `BuildMesh` starts its pattern from the result.
 */
#include "engine/ornaments/Bulbs.h"

#include <cmath>

#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/templates/TemplateNode.h"

namespace {

void BuildBulbs(TemplateNode& node, JsonView lit) {
    node.GetObject().GetOrAddComponent<Bulbs>()->SetEnabled(lit.AsBool());
}

}  // namespace

COMPONENT(Bulbs);
TEMPLATE_WORD("bulbs", BuildBulbs);

void Bulbs::Describe(Fields& f) {
    Graphic::Describe(f);
    FIELDS(f, litBulb, dimBulb, bulbSize, bulbSpacing, bulbInset, cornerGap, swapSeconds);
}

void Bulbs::OnFrame() {
    // With 0.4 seconds a whole beat takes 0.8: at time 1.0 the remainder is 0.2, the first half,
    // and at 1.3 it is 0.5, the second.
    const bool isSecondBeat = std::fmod(World::GetClock().GetRealTime(), 2 * swapSeconds) >= swapSeconds;
    if (std::exchange(swapped, isSecondBeat) != isSecondBeat) MarkMeshDirty();
}

void Bulbs::BuildMesh(CanvasMesh& mesh) {
    const Rect track = GetLocalRect().Grow(-bulbInset);
    if (!litBulb || !dimBulb || track.IsEmpty()) return;
    const Vec2 size(bulbSize);
    const CanvasMesh::Corners corners = CanvasMesh::GetCorners(track);

    // Opposite sides have as many bulbs, so the whole is even and the pattern closes.
    bool lit = swapped;
    for (size_t side = 0; side < corners.size(); ++side) {
        const Vec2 run = corners[(side + 1) % corners.size()] - corners[side];
        const Vec2 direction = glm::normalize(run);
        const float length = std::max(glm::length(run) - 2 * cornerGap, 0.0f);
        // A side of 200 less two gaps of 14 leaves 172; 172 / 38 is 4.5, rounded to 5 gaps, so 6
        // bulbs stand 34.4 apart.
        const long gaps = std::lround(length / bulbSpacing);
        for (long i = 0; i <= gaps; ++i, lit = !lit) {
            // A side too short for a gap gets one bulb in its middle.
            const float fromMiddle = gaps > 0 ? length * i / gaps - length / 2 : 0;
            const Vec2 center = corners[side] + run / 2.0f + direction * fromMiddle;
            mesh.Add(Rect{center - size / 2.0f, size}, (lit ? litBulb : dimBulb)->GetPatch(size), GetOpaqueColor());
        }
    }
}
