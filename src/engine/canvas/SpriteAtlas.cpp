#include "engine/canvas/SpriteAtlas.h"

#include "engine/graphics/Bitmap.h"
#include "engine/graphics/Texture.h"

namespace {

constexpr int pageSide = 2048;
constexpr int largestSharedSide = 400;

/// Repeats the outermost pixels once, so that filtering never reaches a neighbour on the page.
Bitmap AddMargin(const Bitmap& picture) {
    Bitmap framed(picture.GetSize() + 2);
    framed.Paste(picture, {1, 1});
    const Int2 last = framed.GetSize() - 1;
    for (int x = 1; x < last.x; ++x) {
        framed.At({x, 0}) = framed.At({x, 1});
        framed.At({x, last.y}) = framed.At({x, last.y - 1});
    }
    for (int y = 0; y <= last.y; ++y) {
        framed.At({0, y}) = framed.At({1, y});
        framed.At({last.x, y}) = framed.At({last.x - 1, y});
    }
    return framed;
}

bool IsClear(const Bitmap& picture, Int2 first, Int2 last) {
    if (glm::any(glm::lessThan(first, Int2(0))) || glm::any(glm::greaterThanEqual(last, picture.GetSize())))
        return false;
    for (int y = first.y; y <= last.y; ++y) {
        for (int x = first.x; x <= last.x; ++x) {
            if (picture.At({x, y}) != Pixel{}) return false;
        }
    }
    return true;
}

/// Grows a rectangle from the middle until each of its sides meets something drawn, as in a frame or a curtain.
Rect FindHole(const Bitmap& picture) {
    Int2 first = picture.GetSize() / 2;
    Int2 last = first;
    if (!IsClear(picture, first, last)) return {};
    for (Int2 span(-1); span != last - first;) {
        span = last - first;
        first.x -= IsClear(picture, {first.x - 1, first.y}, {first.x - 1, last.y});
        first.y -= IsClear(picture, {first.x, first.y - 1}, {last.x, first.y - 1});
        last.x += IsClear(picture, {last.x + 1, first.y}, {last.x + 1, last.y});
        last.y += IsClear(picture, {first.x, last.y + 1}, {last.x, last.y + 1});
    }
    // From the middle of the outermost clear pixels, as filtering reaches that far.
    const auto toShare = [&](Int2 pixel) {
        const Vec2 share = (Vec2(pixel) + 0.5f) / Vec2(picture.GetSize());
        return Vec2(share.x, 1 - share.y);
    };
    return Rect::FromCorners(toShare(first), toShare(last));
}

StoredPicture StoreAlone(const Bitmap& picture) {
    const auto texture = std::make_shared<Texture>(picture);
    const bool isOpaque = std::ranges::all_of(picture.GetPixels(), [](Pixel pixel) { return pixel.a == UINT8_MAX; });
    return {texture, {.texture = texture.get(), .isOpaque = isOpaque, .hole = FindHole(picture)}};
}

}  // namespace

StoredPicture SpriteAtlas::Add(const Bitmap& picture) {
    const Int2 size = picture.GetSize();
    if (std::max(size.x, size.y) > largestSharedSide) return StoreAlone(picture);

    const Bitmap framed = AddMargin(picture);
    std::optional<Int2> place = page ? FindPlace(framed.GetSize()) : std::nullopt;
    if (!place) {
        page = std::make_shared<Texture>(Int2(pageSide), Texture::Settings{});
        shelves.clear();
        place = FindPlace(framed.GetSize());
    }
    page->Write(framed, *place);
    return {page, {page.get(), {Vec2(*place + 1) / Vec2(pageSide), Vec2(size) / Vec2(pageSide)}}};
}

std::optional<Int2> SpriteAtlas::FindPlace(Int2 size) {
    constexpr int heightStep = 16;
    const int height = (size.y + heightStep - 1) / heightStep * heightStep;
    Shelf* lowest = nullptr;
    for (Shelf& shelf : shelves) {
        const bool hasRoom = shelf.height >= height && shelf.next.x + size.x <= pageSide;
        if (hasRoom && (!lowest || shelf.height < lowest->height)) lowest = &shelf;
    }
    // A shelf for every height would use the page up while it is still mostly empty, and each page costs draw calls.
    const int top = shelves.empty() ? 0 : shelves.back().next.y + shelves.back().height;
    const bool fitsWell = lowest && lowest->height <= 2 * height;
    if (!fitsWell && top + height <= pageSide) lowest = &shelves.emplace_back(Shelf{{0, top}, height});
    if (!lowest) return std::nullopt;
    const Int2 place = lowest->next;
    lowest->next.x += size.x;
    return place;
}
