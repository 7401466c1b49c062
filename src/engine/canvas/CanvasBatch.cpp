#include "engine/canvas/CanvasBatch.h"

#include <algorithm>

#include "engine/canvas/Graphic.h"
#include "engine/graphics/Gl.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/Texture.h"

namespace {

constexpr int indicesPerQuad = 6;
/// The red effect is the grey one in this colour.
constexpr Color redEffect{1, 0.3f, 0.3f, 1};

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
    std::unique_ptr<Shader>& shader = variants[pictures + 2 * glyphs + 4 * effects];
    if (!shader) {
        shader = std::make_unique<Shader>(
            "canvas", fmt::format("#define PICTURES {:d}\n#define GLYPHS {:d}\n#define EFFECTS {:d}\n{}", pictures,
                                  glyphs, effects, Shader::ReadSource("canvas.glsl")));
    }
    return *shader;
}

void ApplyClip(const std::optional<Rect>& clip, const Mat4& viewProjection) {
    if (!clip) return glDisable(GL_SCISSOR_TEST);
    glm::ivec4 viewport;
    glGetIntegerv(GL_VIEWPORT, &viewport.x);
    const auto toPixel = [&](Vec2 world) {
        const Vec4 projected = viewProjection * Vec4(world, 0, 1);
        const Vec2 share = glm::clamp(Vec2(projected) / projected.w * 0.5f + 0.5f, 0.0f, 1.0f);
        return glm::round(Vec2(viewport.x, viewport.y) + share * Vec2(viewport.z, viewport.w));
    };
    const Rect pixels = Rect::FromCorners(toPixel(clip->min), toPixel(clip->GetMax()));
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
    tint.a *= alpha * graphic.GetColor().a;
    if (tint.a <= 0) return;
    const CanvasMesh& quads = graphic.GetMesh();
    if (clip && clip->Intersect(TransformBounds(toWorld, quads.GetBounds())).IsEmpty()) return;

    const Vec3 right = toWorld[0];
    const Vec3 up = toWorld[1];
    const Vec3 origin = toWorld[3];
    Vertex vertex{};
    vertex.grey = graphic.GetEffect() == PictureEffect::None ? 0 : UINT8_MAX;
    vertex.flash = std::clamp(graphic.GetFlash(), 0.0f, 1.0f) * UINT8_MAX;
    std::optional<Color> packedColor;  // most corners have the colour of the one before
    uploaded = false;
    for (const CanvasQuad& quad : quads.GetQuads()) {
        Call& call = GetCallFor(quad, clip, graphic.GetMaterial());
        call.hasEffects |= vertex.grey || vertex.flash;
        ++call.quadCount;
        for (const CanvasVertex& corner : quad.corners) {
            if (packedColor != corner.color) {
                packedColor = corner.color;
                vertex.color = Pixel::From(corner.color * tint);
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
                                           const std::shared_ptr<Material>& material) {
    Texture* Call::*slot = quad.threshold > 0 ? &Call::glyphs : &Call::pictures;
    const auto accepts = [&](const Call& call) {
        return (call.*slot == quad.texture || !(call.*slot)) && call.clip == clip && call.material == material;
    };
    if (calls.empty() || !accepts(calls.back())) {
        calls.push_back({.firstQuad = GetQuadCount(), .clip = clip, .material = material});
    }
    calls.back().*slot = quad.texture;
    return calls.back();
}

void CanvasBatch::Upload() {
    mesh.Set(vertices, GetQuadIndices(GetQuadCount()));
    uploaded = true;
}

void CanvasBatch::Draw(const Mat4& viewProjection, const DrawState& state) {
    constexpr int firstMaterialUnit = 2;
    if (!uploaded) Upload();
    for (const Call& call : calls) {
        Shader& shader = call.material ? call.material->Use(firstMaterialUnit)
                                       : GetShader(call.pictures, call.glyphs, call.hasEffects);
        shader.Use();
        state.Apply();
        shader.Set("viewProjection", viewProjection);
        if (call.pictures) shader.Set("pictures", *call.pictures, 0);
        if (call.glyphs) shader.Set("glyphs", *call.glyphs, 1);
        ApplyClip(call.clip, viewProjection);
        mesh.Draw(call.firstQuad * indicesPerQuad, call.quadCount * indicesPerQuad);
    }
    glDisable(GL_SCISSOR_TEST);
}
