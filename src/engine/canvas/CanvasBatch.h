#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/base/Math.h"
#include "engine/graphics/Bitmap.h"
#include "engine/graphics/DrawState.h"
#include "engine/graphics/Mesh.h"

class Graphic;
class Material;
class Texture;
struct CanvasQuad;

/// Gathers graphics in drawing order into one vertex buffer and draws them in few calls: pictures and glyphs share
/// a call, and only another texture, clip rectangle or material begins a new one. Refilling it allocates nothing.
class CanvasBatch {
public:
    CanvasBatch();

    void Clear();
    /// `clip` is in world space; a graphic that lies wholly outside it is left out.
    void Add(Graphic& graphic, const Mat4& toWorld, float alpha = 1, const std::optional<Rect>& clip = std::nullopt);
    /// Into the viewport that is set.
    void Draw(const Mat4& viewProjection, const DrawState& state = {});

    size_t GetQuadCount() const { return vertices.size() / 4; }
    size_t GetDrawCallCount() const { return calls.size(); }

private:
    struct Vertex {
        Vec3 position;
        Vec2 uv;
        Pixel color;
        float threshold;
        uint8_t grey;
        uint8_t flash;
        uint8_t opacity;
        uint8_t padding;
    };
    struct Call {
        size_t firstQuad = 0;
        size_t quadCount = 0;
        std::optional<Rect> clip;
        std::shared_ptr<Material> material;
        Texture* pictures = nullptr;
        Texture* glyphs = nullptr;
        bool hasEffects = false;
    };

    Call& GetCallFor(const CanvasQuad& quad, const std::optional<Rect>& clip,
                     const std::shared_ptr<Material>& material);
    void Upload();

    std::vector<Vertex> vertices;
    std::vector<Call> calls;
    Mesh mesh;
    bool uploaded = false;
};
