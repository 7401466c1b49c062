#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/canvas/CanvasMesh.h"

class Bitmap;

/// A patch together with the texture that it lies in.
struct StoredPicture {
    std::shared_ptr<Texture> texture;
    TexturePatch patch;
};

/// Packs small pictures into shared pages, so that a screen needs few draw calls. A big one gets its own texture.
class SpriteAtlas {
public:
    StoredPicture Add(const Bitmap& picture);
    /// Whether further pictures may go to this texture.
    bool IsFilling(const Texture& texture) const { return page.get() == &texture; }

private:
    /// A row of pictures of about the same height; `next` is where the next one goes.
    struct Shelf {
        Int2 next;
        int height;
    };

    std::optional<Int2> FindPlace(Int2 size);

    std::shared_ptr<Texture> page;
    std::vector<Shelf> shelves;
};
