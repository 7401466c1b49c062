/*
 * Turns graphics into one list of vertices, four to a quad, split into calls that each draw a run
 * of neighbouring quads. Graphics must be added from back to front, because HideBehind goes
 * through the calls backwards and lets later ones hide earlier ones. The order of use is Clear,
 * Add for each graphic, HideBehind if covers matter, then Draw, which uploads the vertices if they
 * changed. What HideBehind finds stays with the calls until the next Clear or HideBehind.
 */
#include "engine/canvas/CanvasBatch.h"

#include <algorithm>
#include <ranges>

#include "engine/canvas/Covers.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/Sprite.h"
#include "engine/graphics/Gl.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/Texture.h"

namespace {

constexpr int indicesPerQuad = 6;
/// The red effect is the grey one in this colour.
constexpr Color redEffect{1, 0.3f, 0.3f, 1};
/// From this area on, in units, a graphic's pixels cost more than a draw call does.
constexpr float bigArea = 200 * 200;
/// A call of more quads is drawn whole, not once for each part of it that shows.
constexpr size_t mostQuadsDrawnInParts = 4;
/// In pixels. An edge this near to a pixel's middle may or may not paint it.
constexpr float edgeDoubt = 0.05f;

bool IsBig(const Rect& rect) {
    return rect.size.x * rect.size.y >= bigArea;
}

// Looks at the middle of the quad's picture, halfway between two opposite corners. If that lies in
// the white patch, the vertex colour alone is enough and no texture has to be read.
bool IsPlainColor(const CanvasQuad& quad) {
    const TexturePatch white = Sprite::GetWhitePatch();
    return quad.texture == white.texture && white.uv.Contains((quad.corners[0].uv + quad.corners[2].uv) / 2.0f);
}

// An empty `a` means nothing is enclosed yet; without this case a new call's bounds would always
// reach to 0,0.
Rect Enclose(const Rect& a, const Rect& b) {
    return a.IsEmpty() ? b : Rect::FromCorners(glm::min(a.min, b.min), glm::max(a.GetMax(), b.GetMax()));
}

/// Where the graphic hides what is behind it, in world space, if it is shown at full strength.
Rect GetOpaqueRect(Graphic& graphic, const Mat4& toWorld) {
    // The bounds of a turned graphic are larger than the graphic, and would claim to hide corners
    // that it leaves free.
    const bool isUpright = toWorld[0].y == 0 && toWorld[1].x == 0;
    if (!isUpright || graphic.IsAdditive() || graphic.GetMaterial()) return {};
    return TransformBounds(toWorld, graphic.GetMesh().GetOpaqueRect());
}

// All batches share this list, which grows to the largest count asked for and never shrinks. Quad
// 1 gets 4, 7, 6, 4, 6, 5. The span holds until a call for more quads makes the list move.
std::span<const uint32_t> GetQuadIndices(size_t quadCount) {
    static std::vector<uint32_t> indices;
    for (size_t quad = indices.size() / indicesPerQuad; quad < quadCount; ++quad) {
        for (const uint32_t corner : {0, 3, 2, 0, 2, 1}) indices.push_back(quad * 4 + corner);
    }
    return std::span(indices).first(quadCount * indicesPerQuad);
}

/// A software renderer runs both sides of every branch, so each call gets a shader with only the parts it needs.
Shader& GetShader(bool pictures, bool glyphs, bool effects) {
    static std::array<std::unique_ptr<Shader>, 8> variants;
    // Each part has its own bit: pictures with effects but no glyphs is 1 + 4 = 5. A variant is
    // built when first asked for.
    std::unique_ptr<Shader>& shader = variants[pictures + 2 * glyphs + 4 * effects];
    if (!shader) {
        shader = std::make_unique<Shader>(
            "canvas", fmt::format("#define PICTURES {:d}\n#define GLYPHS {:d}\n#define EFFECTS {:d}\n{}", pictures,
                                  glyphs, effects, Shader::ReadSource("canvas.glsl")));
    }
    return *shader;
}

/// The whole pixels whose middles lie in a rectangle of the world, or within `margin` pixels of it.
Rect ToPixels(const Rect& rect, const Mat4& viewProjection, const Rect& viewport, float margin = 0) {
    if (rect.IsEmpty()) return {};
    const auto toPixel = [&](Vec2 world) {
        const Vec4 projected = viewProjection * Vec4(world, 0, 1);
        // From clip space, -1 to 1, to the viewport: in one 640 wide that starts at 0, a projected
        // x of 0 becomes 0.5 * 640 = 320. What lies outside is clamped to the edge.
        return viewport.min + glm::clamp(Vec2(projected) / projected.w * 0.5f + 0.5f, 0.0f, 1.0f) * viewport.size;
    };
    const Rect exact = Rect::FromCorners(toPixel(rect.min), toPixel(rect.GetMax())).Grow(margin);
    // Rounding the edges picks pixels by their middles: a left edge at 10.4 keeps pixel 10, whose
    // middle is 10.5, and one at 10.6 starts at pixel 11.
    return Rect::FromCorners(glm::round(exact.min), glm::round(exact.GetMax()));
}

Rect GetViewport() {
    glm::ivec4 viewport;
    glGetIntegerv(GL_VIEWPORT, &viewport.x);
    return {{viewport.x, viewport.y}, {viewport.z, viewport.w}};
}

void ClipTo(const Rect& pixels) {
    glEnable(GL_SCISSOR_TEST);
    glScissor(pixels.min.x, pixels.min.y, pixels.size.x, pixels.size.y);
}

}  // namespace

CanvasBatch::CanvasBatch()
    : mesh({{3, offsetof(Vertex, position)},
            {2, offsetof(Vertex, uv)},
            {4, offsetof(Vertex, color), VertexAttribute::Type::UnitByte},
            {1, offsetof(Vertex, threshold)},
            {4, offsetof(Vertex, grey), VertexAttribute::Type::UnitByte}}) {}

void CanvasBatch::Clear() {
    vertices.clear();
    calls.clear();
    uploaded = false;
}

void CanvasBatch::Add(Graphic& graphic, const Mat4& toWorld, float alpha, const std::optional<Rect>& clip) {
    Color tint = graphic.GetEffect() == PictureEffect::Red ? graphic.GetTint() * redEffect : graphic.GetTint();
    // With a tint of full alpha, an inherited 0.5 and a colour alpha of 0.5 leave 0.25. At 0 the
    // graphic adds no quads.
    tint.a *= alpha * graphic.GetColor().a;
    if (tint.a <= 0) return;
    const CanvasMesh& quads = graphic.GetMesh();
    const Rect bounds = TransformBounds(toWorld, quads.GetBounds());
    if (clip && clip->Intersect(bounds).IsEmpty()) return;
    const bool isBig = IsBig(bounds);

    const Vec3 right = toWorld[0];
    const Vec3 up = toWorld[1];
    const Vec3 origin = toWorld[3];
    Vertex vertex{};
    // Set for the red effect too, which is grey with the tint changed above. A flash of 0.5 is
    // stored as 127.
    vertex.grey = graphic.GetEffect() == PictureEffect::None ? 0 : UINT8_MAX;
    vertex.flash = std::clamp(graphic.GetFlash(), 0.0f, 1.0f) * UINT8_MAX;
    std::optional<Color> packedColor;  // most corners have the colour of the one before
    uploaded = false;
    for (const CanvasQuad& quad : quads.GetQuads()) {
        // Asked for each quad, since one graphic may mix textures and glyphs and so spread over
        // several calls.
        Call& call = GetCallFor(quad, clip, graphic.GetMaterial(), isBig);
        const bool isFirst = &quad == &quads.GetQuads().front();
        // These are the bounds of the whole graphic, so they are needed once per graphic in each
        // call: at its first quad, and where it begins a new call halfway. They may be wider than
        // the quads in that call.
        if (isFirst || call.quadCount == 0) call.bounds = Enclose(call.bounds, bounds);
        // A call keeps one opaque rectangle, that of the first big graphic at full strength that
        // yields one.
        if (isFirst && isBig && tint.a >= 1 && call.opaqueRect.IsEmpty())
            call.opaqueRect = GetOpaqueRect(graphic, toWorld);
        call.hasEffects |= vertex.grey || vertex.flash;
        ++call.quadCount;
        for (const CanvasVertex& corner : quad.corners) {
            if (packedColor != corner.color) {
                packedColor = corner.color;
                vertex.color = Pixel::From(corner.color * tint);
                // Copied before an additive graphic's colour loses its alpha, so that the vertex
                // still carries the real value.
                vertex.opacity = vertex.color.a;
                if (graphic.IsAdditive()) vertex.color.a = 0;
            }
            Vertex& added = vertices.emplace_back(vertex);
            added.position = origin + right * corner.position.x + up * corner.position.y;
            added.uv = corner.uv;
            added.threshold = quad.threshold;
        }
    }
}

CanvasBatch::Call& CanvasBatch::GetCallFor(const CanvasQuad& quad, const std::optional<Rect>& clip,
                                           const std::shared_ptr<Material>& material, bool isBig) {
    // A threshold above 0 marks a glyph. A big plain quad without a material gets neither texture,
    // and so the cheapest shader.
    Texture* const glyphs = quad.threshold > 0 ? quad.texture : nullptr;
    Texture* const pictures = glyphs || (isBig && !material && IsPlainColor(quad)) ? nullptr : quad.texture;
    // A small quad fits if its slot, pictures or glyphs, is free or already holds its texture:
    // pictures from A, glyphs from F and more pictures from A share one call, but a picture from B
    // begins another. Big graphics, and calls that hold one, need both slots to match exactly, or
    // a small quad could fill an empty slot and make the shader dearer for all their pixels.
    const auto accepts = [&](const Call& call) {
        if (call.clip != clip || call.material != material) return false;
        if (isBig || call.isOfOneKind) return call.pictures == pictures && call.glyphs == glyphs;
        const Texture* const present = glyphs ? call.glyphs : call.pictures;
        return !present || present == quad.texture;
    };
    if (calls.empty() || !accepts(calls.back())) {
        // The count is taken before the quad's vertices are added, so it is the index of that
        // quad.
        calls.push_back({.firstQuad = GetQuadCount(), .clip = clip, .material = material});
    }
    Call& call = calls.back();
    call.isOfOneKind |= isBig;
    if (pictures) call.pictures = pictures;
    if (glyphs) call.glyphs = glyphs;
    return call;
}

void CanvasBatch::HideBehind(Covers& covers, const Mat4& viewProjection, const Rect& viewport) {
    uncoveredParts.clear();
    // From front to back. A call asks for its free parts before it adds its own opaque rectangle,
    // or it would hide itself.
    for (Call& call : std::views::reverse(calls)) {
        const auto toPixels = [&](const Rect& rect, float margin) {
            const Rect pixels = ToPixels(rect, viewProjection, viewport, margin);
            return call.clip ? pixels.Intersect(ToPixels(*call.clip, viewProjection, viewport)) : pixels;
        };
        const size_t first = uncoveredParts.size();
        // Doubt goes against hiding: bounds grow and opaque rectangles shrink. A left edge at
        // 10.52 moves to 10.47, so pixel 10 counts as painted; an opaque one at 10.48 moves to
        // 10.53, so pixel 10 does not count as hidden.
        covers.AppendUncovered(toPixels(call.bounds, edgeDoubt), uncoveredParts);
        // Kept as a position and a count, because the shared list may move in memory as it grows.
        call.uncovered = Range{first, uncoveredParts.size() - first};
        covers.Add(toPixels(call.opaqueRect, -edgeDoubt));
    }
}

std::optional<bool> CanvasBatch::IsHidden(const Texture& texture) const {
    const auto usesIt = [&](const Call& call) { return call.pictures == &texture; };
    // Needed apart, since `all_of` is true for no calls at all. Glyph textures are not looked at.
    if (std::ranges::none_of(calls, usesIt)) return std::nullopt;
    return std::ranges::all_of(calls | std::views::filter(usesIt), &Call::IsHidden);
}

void CanvasBatch::Upload() {
    mesh.Set(vertices, GetQuadIndices(GetQuadCount()));
    uploaded = true;
}

void CanvasBatch::Draw(const Mat4& viewProjection, const DrawState& state) {
    // Units 0 and 1 hold the pictures and the glyphs.
    constexpr int firstMaterialUnit = 2;
    if (!uploaded) Upload();
    for (const Call& call : calls) {
        if (call.IsHidden()) continue;
        Shader& shader = call.material ? call.material->Use(firstMaterialUnit)
                                       : GetShader(call.pictures, call.glyphs, call.hasEffects);
        shader.Use();
        state.Apply();
        shader.Set("viewProjection", viewProjection);
        if (call.pictures) shader.Set("pictures", *call.pictures, 0);
        if (call.glyphs) shader.Set("glyphs", *call.glyphs, 1);
        DrawQuads(call, viewProjection);
    }
    // The scissor is global state and would cut off whatever is drawn next.
    glDisable(GL_SCISSOR_TEST);
}

void CanvasBatch::DrawQuads(const Call& call, const Mat4& viewProjection) {
    // A call from quad 3 with 2 quads draws 12 indices, starting at index 18.
    const auto draw = [&] { mesh.Draw(call.firstQuad * indicesPerQuad, call.quadCount * indicesPerQuad); };
    // The parts were already cut to the clip rectangle, so it is not applied again. A longer call
    // ignores them and is drawn whole within its clip.
    if (call.uncovered && call.quadCount <= mostQuadsDrawnInParts) {
        for (const Rect& part : std::span(uncoveredParts).subspan(call.uncovered->first, call.uncovered->count)) {
            ClipTo(part);
            draw();
        }
        return;
    }
    // Without a clip the scissor is switched off, as the call before may have left its own.
    call.clip ? ClipTo(ToPixels(*call.clip, viewProjection, GetViewport())) : glDisable(GL_SCISSOR_TEST);
    draw();
}
