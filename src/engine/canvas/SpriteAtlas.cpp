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

}  // namespace

StoredPicture SpriteAtlas::Add(const Bitmap& picture) {
    const Int2 size = picture.GetSize();
    if (std::max(size.x, size.y) > largestSharedSide) return {std::make_shared<Texture>(picture), {{0, 0}, {1, 1}}};

    const Bitmap framed = AddMargin(picture);
    std::optional<Int2> place = page ? FindPlace(framed.GetSize()) : std::nullopt;
    if (!place) {
        page = std::make_shared<Texture>(Int2(pageSide), Texture::Settings{});
        shelves.clear();
        place = FindPlace(framed.GetSize());
    }
    page->Write(framed, *place);
    return {page, {Vec2(*place + 1) / Vec2(pageSide), Vec2(size) / Vec2(pageSide)}};
}

std::optional<Int2> SpriteAtlas::FindPlace(Int2 size) {
    constexpr int heightStep = 16;
    const int height = (size.y + heightStep - 1) / heightStep * heightStep;
    for (Shelf& shelf : shelves) {
        if (shelf.height != height || shelf.next.x + size.x > pageSide) continue;
        const Int2 place = shelf.next;
        shelf.next.x += size.x;
        return place;
    }
    const int top = shelves.empty() ? 0 : shelves.back().next.y + shelves.back().height;
    if (top + height > pageSide) return std::nullopt;
    shelves.push_back({{size.x, top}, height});
    return Int2(0, top);
}
