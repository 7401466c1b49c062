#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/base/Math.h"
#include "engine/graphics/Bitmap.h"
#include "engine/graphics/DrawState.h"
#include "engine/graphics/Mesh.h"

class Covers;
class Graphic;
class Material;
class Texture;
struct CanvasQuad;

/// Gathers graphics in drawing order into one vertex buffer and draws them in few calls: pictures and glyphs share
/// a call, and only another texture, clip rectangle or material, or a big graphic, begins a new one. Refilling it
/// allocates nothing.
class CanvasBatch {
public:
    CanvasBatch();

    void Clear();
    /// `clip` is in world space; a graphic that lies wholly outside it is left out.
    void Add(Graphic& graphic, const Mat4& toWorld, float alpha = 1, const std::optional<Rect>& clip = std::nullopt);
    /// From now on draws only what `covers` leave free, and adds its own big opaque graphics to them. `viewProjection`
    /// must not have perspective.
    void HideBehind(Covers& covers, const Mat4& viewProjection, const Rect& viewport);
    /// Whether all its quads with this texture are hidden; empty if it has none.
    std::optional<bool> IsHidden(const Texture& texture) const;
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
    struct Range {
        size_t first;
        size_t count;
    };
    struct Call {
        size_t firstQuad = 0;
        size_t quadCount = 0;
        std::optional<Rect> clip;
        std::shared_ptr<Material> material;
        Texture* pictures = nullptr;
        Texture* glyphs = nullptr;
        bool hasEffects = false;
        /// A big graphic's call: its many pixels do not pay for a shader that other kinds of quads need.
        bool isOfOneKind = false;
        /// In world space: around its quads, and where they hide all that earlier calls drew.
        Rect bounds{};
        Rect opaqueRect{};
        /// Which of the `uncoveredParts` are its own; not set while nothing is known of covers.
        std::optional<Range> uncovered{};

        bool IsHidden() const { return uncovered && uncovered->count == 0; }
    };

    Call& GetCallFor(const CanvasQuad& quad, const std::optional<Rect>& clip, const std::shared_ptr<Material>& material,
                     bool isBig);
    void Upload();
    void DrawQuads(const Call& call, const Mat4& viewProjection);

    std::vector<Vertex> vertices;
    std::vector<Call> calls;
    std::vector<Rect> uncoveredParts;
    Mesh mesh;
    bool uploaded = false;
};
