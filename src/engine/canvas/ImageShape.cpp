/*
 * Turns a sprite, a rectangle and a fill into quads. `AddTo` settles the frame and picks one of
 * three ways: a plain rectangle, nine slices or a fitted picture. Each way hands cells to a
 * `CellWriter`, which cuts them to the fill and works out their texture coordinates. The fill is
 * measured on the whole shape, not on the single cell, so that it runs on smoothly across slices
 * and pieces.
 */
#include "engine/canvas/ImageShape.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/canvas/Covers.h"

namespace {

/// The part of `rect` that a straight fill covers.
Rect GetFilledPart(Rect rect, FillMethod method, float amount) {
    const int axis = method == FillMethod::Bottom || method == FillMethod::Top ? 1 : 0;
    const bool fromFarSide =
        method == FillMethod::Right || method == FillMethod::Top || method == FillMethod::BarFromRight;
    // Must come before the size shrinks: from the right, 0.3 of a rectangle from 0 to 100 starts
    // at 70 and is 30 wide.
    if (fromFarSide) rect.min[axis] += rect.size[axis] * (1 - amount);
    rect.size[axis] *= amount;
    return rect;
}

/// Adds the cells of one picture to a mesh, leaving out what its fill does not cover.
class CellWriter {
public:
    CellWriter(CanvasMesh& mesh, TexturePatch patch, Color color, Rect whole, FillMethod method, float amount)
        : mesh(mesh), patch(patch), color(color), whole(whole), method(method), amount(amount) {}

    /// `source` is the part of the picture that the cell shows, in shares of its size.
    void Add(const Rect& place, const Rect& source) {
        // Also keeps `AddQuad` from dividing by a cell size of 0.
        if (place.IsEmpty()) return;
        cell = place;
        cellSource = source;
        if (amount >= 1) return AddRect(cell);
        if (method != FillMethod::Clockwise && method != FillMethod::CounterClockwise) {
            return AddRect(cell.Intersect(GetFilledPart(whole, method, amount)));
        }
        // Runs over every quarter that the fill has at least begun: 0.3 gives 1.2, so quarter 0 is
        // added whole and quarter 1 is cut.
        for (int quarter = 0; quarter < amount * 4; ++quarter) AddQuarter(quarter);
    }

private:
    /// Where a clock's hand points after `turns`, starting at the top.
    Vec2 GetHand(float turns) const {
        const float angle = turns * 2 * std::numbers::pi_v<float>;
        // Scaling by the rectangle's size makes the hand pass through a corner at an eighth of a
        // turn, whatever the proportions.
        return Vec2(method == FillMethod::Clockwise ? std::sin(angle) : -std::sin(angle), std::cos(angle)) * whole.size;
    }

    void AddQuarter(int quarter) {
        const Vec2 center = whole.GetCenter();
        // The hand in the middle of a quarter is diagonal and reaches 0.707 of the size from the
        // center, beyond the corner at 0.5, so the rectangle spans the full quarter.
        const Rect part = cell.Intersect(Rect::FromCorners(center, center + GetHand((quarter + 0.5f) / 4)));
        if (part.IsEmpty()) return;
        if (quarter + 1 <= amount * 4) return AddRect(part);
        const Vec2 hand = GetHand(amount);
        // At right angles to the hand, towards the side it has already swept. Clockwise at 0.1 the
        // hand points to the upper right and this to the upper left.
        const Vec2 backwards = method == FillMethod::Clockwise ? Vec2(-hand.y, hand.x) : Vec2(hand.y, -hand.x);
        AddCut(CanvasMesh::GetCorners(part), center, backwards);
    }

    /// Adds what lies on the `normal` side of the line through `origin`.
    void AddCut(const CanvasMesh::Corners& corners, Vec2 origin, Vec2 normal) {
        std::array<Vec2, 6> kept;
        size_t count = 0;
        for (size_t i = 0; i < corners.size(); ++i) {
            const Vec2 from = corners[i];
            const Vec2 to = corners[(i + 1) % corners.size()];
            const float fromSide = glm::dot(from - origin, normal);
            const float toSide = glm::dot(to - origin, normal);
            if (fromSide >= 0) kept[count++] = from;
            // A corner exactly on the line gives a product of 0 and is not added twice. With sides
            // 3 and -1 the crossing lies at 3 / 4 of the edge.
            if (fromSide * toSide < 0) kept[count++] = glm::mix(from, to, fromSide / (fromSide - toSide));
        }
        // Fans the outline out from its first point. Five points give the quads 0,1,2,3 and
        // 0,3,4,4; a repeated last point makes a triangle. Fewer than three points give nothing.
        for (size_t i = 1; i + 1 < count; i += 2) {
            AddQuad({kept[0], kept[i], kept[i + 1], kept[std::min(i + 2, count - 1)]});
        }
    }

    void AddRect(const Rect& rect) {
        if (!rect.IsEmpty()) AddQuad(CanvasMesh::GetCorners(rect));
    }

    void AddQuad(const CanvasMesh::Corners& corners) {
        CanvasQuad quad{.corners = {}, .texture = patch.texture};
        for (size_t i = 0; i < corners.size(); ++i) {
            // Cut corners keep their place in the picture, because the coordinate follows from
            // where they lie in the uncut cell.
            const Vec2 share = cellSource.min + (corners[i] - cell.min) / cell.size * cellSource.size;
            quad.corners[i] = {corners[i], patch.GetUv(share), color};
        }
        mesh.Add(quad);
    }

    CanvasMesh& mesh;
    TexturePatch patch;
    Color color;
    Rect whole;
    FillMethod method;
    float amount;
    Rect cell;
    Rect cellSource;
};

constexpr Rect wholePicture{{0, 0}, {1, 1}};

void AddSlices(CellWriter& writer, const Sprite& sprite, const Rect& rect, float scale) {
    const SpriteSlices& slices = sprite.GetSlices();
    // In too small a rectangle the corners shrink alike in both directions, so that they keep their shape.
    const Vec2 room = rect.size / (slices.low + slices.high);
    // Corners of 20 and 20 in a width of 30 give at most 0.75. A direction without cuts divides by
    // 0, and the infinite result sets no limit.
    scale = std::min({scale, room.x, room.y});
    const std::array places{rect.min, rect.min + slices.low * scale, rect.GetMax() - slices.high * scale,
                            rect.GetMax()};
    const std::array sources{Vec2(0), slices.low / sprite.GetSize(), 1.f - slices.high / sprite.GetSize(), Vec2(1)};
    const float tileWidth = (sprite.GetSize().x - slices.low.x - slices.high.x) * scale;

    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const auto cellOf = [&](const std::array<Vec2, 4>& cuts) {
                return Rect::FromCorners({cuts[column].x, cuts[row].y}, {cuts[column + 1].x, cuts[row + 1].y});
            };
            Rect place = cellOf(places);
            // Tiles are stretched a little so that a whole number fits: a middle of 100 with tiles
            // of 30 gets 3 of 33.3 each. Only the middle column repeats, in all three rows.
            const long tiles = slices.tiled && column == 1 ? std::max(1L, std::lround(place.size.x / tileWidth)) : 1;
            place.size.x /= tiles;
            for (long tile = 0; tile < tiles; ++tile, place.min.x += place.size.x) writer.Add(place, cellOf(sources));
        }
    }
}

/// Where the whole of a picture lies when it is fitted to `rect`.
Rect Fit(Vec2 pictureSize, const Rect& rect, ImageFit fit) {
    if (fit == ImageFit::Stretch) return rect;
    const Vec2 zoom = rect.size / pictureSize;
    const Vec2 size = pictureSize * (fit == ImageFit::Cover ? std::max(zoom.x, zoom.y) : std::min(zoom.x, zoom.y));
    return {rect.GetCenter() - size / 2.f, size};
}

}  // namespace

void ImageShape::AddTo(CanvasMesh& mesh, const Sprite* sprite, const Rect& rect, Color color) const {
    const bool isBar = fillMethod == FillMethod::Bar || fillMethod == FillMethod::BarFromRight;
    // A bar is shortened before the sprite is laid in and then counts as full, which is why its
    // end slices survive.
    const Rect frame = isBar ? GetFilledPart(rect, fillMethod, fillAmount) : rect;
    const float amount = isBar ? 1 : fillAmount;
    if (frame.IsEmpty() || amount <= 0) return;

    // Speaks of the color passed in. `Image` passes its opaque color, so the graphic's own alpha
    // plays no part here.
    const bool isSolid = amount >= 1 && color.a >= 1;
    if (!sprite) {
        if (isSolid) mesh.SetOpaqueRect(frame);
        CellWriter(mesh, Sprite::GetWhitePatch(), color, frame, fillMethod, amount).Add(frame, wholePicture);
    } else if (sprite->GetSlices().IsSliced()) {
        const Rect inked = frame.Grow(sprite->GetSlices().outside * sliceScale);
        // The pixels are asked for at the scale of the corners, since the size of the frame only
        // stretches or repeats the middle.
        CellWriter writer(mesh, sprite->GetPatch(sprite->GetSize() * sliceScale), color, inked, fillMethod, amount);
        AddSlices(writer, *sprite, inked, sliceScale);
    } else {
        const Rect picture = Fit(sprite->GetSize(), frame, fit);
        const Rect shown = picture.Intersect(frame);
        const TexturePatch patch = sprite->GetPatch(picture.size);
        if (isSolid && patch.isOpaque) mesh.SetOpaqueRect(shown);
        CellWriter writer(mesh, patch, color, shown, fillMethod, amount);
        // Leaves out the part in which nothing is drawn; without a hole, `CutOut` returns `shown`
        // in one piece.
        for (const Rect& part :
             CutOut(shown, {picture.min + patch.hole.min * picture.size, patch.hole.size * picture.size})) {
            // Shares of the whole picture, not of what is shown: a picture from -50 to 150 in a
            // frame from 0 to 100 starts at 0.25 and spans 0.5.
            writer.Add(part, {(part.min - picture.min) / picture.size, part.size / picture.size});
        }
    }
}
