/*
 * Draws a row of square stars around the middle of its rectangle, from two numbers that rebuild
 * the mesh only when they change. The template word `stars` gives just the earned number, which
 * resets `outOf` to 0, so no empty stars follow.
 */
#include "engine/ornaments/Stars.h"

#include "engine/templates/Fields.h"
#include "engine/templates/TemplateNode.h"

namespace {

void BuildStars(TemplateNode& node, JsonView earned) {
    node.GetObject().GetOrAddComponent<Stars>()->SetStars(earned.AsInt());
    node.AddStyle("stars");
}

}  // namespace

COMPONENT(Stars);
TEMPLATE_WORD("stars", BuildStars);

void Stars::Describe(Fields& f) {
    Graphic::Describe(f);
    FIELDS(f, earnedStar, emptyStar, upgradedStar, earned, outOf);
}

void Stars::SetStars(int newEarned, int newOutOf) {
    if (earned == newEarned && outOf == newOutOf) return;
    earned = newEarned;
    outOf = newOutOf;
    MarkMeshDirty();
}

void Stars::BuildMesh(CanvasMesh& mesh) {
    constexpr float widestStep = 0.8f;  // of a star's size, whose picture has a margin
    if (!earnedStar || !emptyStar) return;
    const Rect rect = GetLocalRect();
    const Vec2 size(rect.size.y);
    const int count = outOf > 0 ? outOf : earned;
    // At 200 by 50, five stars would step by 40, but only (200 - 50) / 4 = 37.5 keeps the last one
    // inside. The `max` spares a lone star a division by 0.
    const float step = std::min(size.x * widestStep, (rect.size.x - size.x) / std::max(count - 1, 1));
    for (int i = 0; i < count; ++i) {
        const Vec2 center = rect.GetCenter() + Vec2((i - (count - 1) / 2.0f) * step, 0);
        // With 7 earned out of 5, the first 7 - 5 = 2 are upgraded and the other 3 plainly earned.
        // With 3 out of 5 the difference is negative, so none is upgraded.
        const SpritePtr& star = i < earned - count && upgradedStar ? upgradedStar : i < earned ? earnedStar : emptyStar;
        mesh.Add(Rect{center - size / 2.0f, size}, star->GetPatch(size), GetOpaqueColor());
    }
}
