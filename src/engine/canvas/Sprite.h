#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/canvas/SpriteAtlas.h"

class JsonView;
class Sprite;

using SpritePtr = std::shared_ptr<const Sprite>;

/// How a picture is stretched: its corners keep their size. All measures are canvas units.
struct SpriteSlices {
    /// Cuts from the picture's left and lower edge, and from its right and upper edge.
    Vec2 low{0};
    Vec2 high{0};
    /// How far the ink reaches beyond the rectangle that the picture is given.
    float outside = 0;
    /// The middle repeats sideways in place of stretching.
    bool tiled = false;

    bool IsSliced() const { return low + high != Vec2(0); }
};

/// A picture for canvases, shared by all who show it. A drawing is turned into pixels only when it is shown,
/// as sharp as its size on the display needs.
class Sprite {
public:
    /// "icons/home" is the asset art/icons/home.svg or .png. Empty if there is none. States of a drawing follow a
    /// "#", as in "obstacles/vase#red hits2". A broken picture is reported, and shows nothing.
    static SpritePtr Find(std::string_view name);
    /// Like `Find`, but a missing picture is reported too, and shows nothing. So this is never empty.
    static SpritePtr Load(std::string_view name);
    /// An SVG or PNG file anywhere, such as a download. Empty if it cannot be read.
    static SpritePtr FromFile(const std::string& path);
    /// Keeps an element with `data-when` only if that names one of the words in `states`, and drops one whose
    /// `data-unless` does.
    static std::string ChooseStates(const std::string& svgText, std::string_view states);
    /// For plain coloured shapes.
    static TexturePatch GetWhitePatch();
    /// Frees the pictures that nobody holds, and the pixels of drawings that were not shown since the last call. Small
    /// drawings stay while the page that they share is in use.
    static void ReleaseUnused();

    Sprite(std::string name, std::string svgText, SpriteSlices slices);
    Sprite(std::string name, std::shared_ptr<Texture> texture, SpriteSlices slices);

    const std::string& GetName() const { return name; }
    /// In canvas units, with the ink outside.
    Vec2 GetSize() const { return size; }
    const SpriteSlices& GetSlices() const { return slices; }
    /// Pixels for showing the whole picture at `shownSize` canvas units; they are good for the current `PixelState`.
    TexturePatch GetPatch(Vec2 shownSize) const;
    /// The whole picture at its own size, in a texture that it shares with no other picture.
    std::shared_ptr<Texture> MakeTexture() const;

private:
    std::string name;
    Vec2 size;
    SpriteSlices slices;
    std::string svgText;
    /// The pixels of a picture that is no drawing.
    std::shared_ptr<Texture> texture;
    /// The pixels of a drawing at one sharpness, and the round in which they were last asked for.
    struct Raster {
        StoredPicture picture;
        int round;
    };
    mutable std::map<int, Raster> rasters;
};

/// In a template a sprite is its name; "" is none.
void ReadField(JsonView json, SpritePtr& sprite);
