#pragma once

#include <array>
#include <span>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Math.h"

class Texture;

/// A part of a texture. In `uv`, 0,0 is the upper left corner of the texture, so `uv.min` is the part's upper left.
struct TexturePatch {
    Texture* texture = nullptr;
    Rect uv{{0, 0}, {1, 1}};
    /// Known only of big pictures: that nothing shows through, or a part in which nothing is drawn, in shares from
    /// the lower left corner.
    bool isOpaque = false;
    Rect hole{};

    /// All of a texture, the right way up.
    static TexturePatch Whole(Texture& texture);
    /// The texture coordinate of a point of the patch; 0,0 is its lower left corner and 1,1 its upper right.
    Vec2 GetUv(Vec2 share) const { return uv.min + uv.size * Vec2(share.x, 1 - share.y); }
};

/// What the pixels behind all quads depend on: the display's scale, and how often unused ones were dropped. Quads that
/// were built for another state are built anew before they are drawn.
struct PixelState {
    float perUnit = 0;
    int round = 0;

    static PixelState GetCurrent();
    bool operator==(const PixelState&) const = default;
};

struct CanvasVertex {
    Vec2 position{0};
    Vec2 uv{0};
    Color color;
};

struct CanvasQuad {
    /// Lower left, upper left, upper right, lower right.
    std::array<CanvasVertex, 4> corners;
    Texture* texture = nullptr;
    /// 0 for a picture. Otherwise the texture is a distance field, and the shape is where it exceeds this value.
    float threshold = 0;
};

/// The quads of one graphic in its own space, back to front. Whoever adds a quad keeps its texture alive.
class CanvasMesh {
public:
    /// Lower left, upper left, upper right, lower right.
    using Corners = std::array<Vec2, 4>;
    static Corners GetCorners(const Rect& rect);

    void Add(const CanvasQuad& quad);
    void Add(const Corners& corners, const TexturePatch& patch, Color color, float threshold = 0);
    void Add(const Rect& rect, const TexturePatch& patch, Color color);
    /// Promises that nothing shows through the quads inside `rect`, so that what is behind need not be drawn.
    void SetOpaqueRect(const Rect& rect) { opaqueRect = rect; }
    /// Keeps its memory.
    void Clear();

    std::span<const CanvasQuad> GetQuads() const { return quads; }
    Rect GetBounds() const { return quads.empty() ? Rect{} : Rect{lowest, highest - lowest}; }
    const Rect& GetOpaqueRect() const { return opaqueRect; }

private:
    std::vector<CanvasQuad> quads;
    Vec2 lowest{0};
    Vec2 highest{0};
    Rect opaqueRect;
};

/// The upright rectangle around `rect` after it was moved by `matrix`.
Rect TransformBounds(const Mat4& matrix, const Rect& rect);
