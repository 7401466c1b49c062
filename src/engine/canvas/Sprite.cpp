/*
 * Loads pictures by name, keeps them in a map and supplies their pixels. PNG files keep a texture
 * of their own, while drawings stay text until `GetPatch` draws them into the shared atlas at the
 * sharpness needed. Each use stamps a raster with the current round. `ReleaseUnused` drops rasters
 * by these stamps and starts a new round, which changes `PixelState` and so makes every graphic
 * rebuild its quads and ask again.
 */
#include "engine/canvas/Sprite.h"

#include <pugixml.hpp>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <iterator>
#include <ranges>
#include <sstream>
#include <utility>

#include "engine/base/Log.h"
#include "engine/files/Assets.h"
#include "engine/files/ReadFile.h"
#include "engine/graphics/Bitmap.h"
#include "engine/graphics/Display.h"
#include "engine/graphics/Texture.h"

namespace {

/// Drawings are turned into pixels at powers of this many pixels a unit, so that few sizes of each exist.
constexpr float sharpnessStep = 1.41421356f;
constexpr float longestRasterSide = 4096;
/// All backdrops fit into three times the window's pixels. What is shown larger still is a soft effect, such as rays.
constexpr float mostWindowsToFill = 3;

// The smaller of two limits, by side and by area. For 1000 by 1000 units in a window of 1920 by
// 1080 pixels they are 4.096 and about 2.49, so 2.49 holds.
float GetMostPixelsPerUnit(Vec2 size) {
    const Vec2 window = Display::GetUnitSize() * Display::GetPixelsPerUnit();
    return std::min(longestRasterSide / std::max(size.x, size.y),
                    std::sqrt(mostWindowsToFill * window.x * window.y / (size.x * size.y)));
}

int pixelRound = 0;

SpriteAtlas& GetAtlas() {
    static SpriteAtlas atlas;
    return atlas;
}

// The map holds one reference to each sprite, so a use count of 1 means that nobody else has it.
auto& GetLoaded() {
    static std::map<std::string, SpritePtr, std::less<>> loaded;
    return loaded;
}

/// A drawing's canvas units are those of its view box.
Vec2 MeasureInUnits(const std::string& svgText) {
    pugi::xml_document document;
    document.load_string(svgText.c_str());
    std::istringstream viewBox(document.child("svg").attribute("viewBox").value());
    Vec4 box{0};
    viewBox >> box.x >> box.y >> box.z >> box.w;
    // A view box that is missing or cannot be read leaves zeros, and the drawing's own size is
    // used.
    return box.z > 0 && box.w > 0 ? Vec2(box.z, box.w) : Bitmap::MeasureSvg(svgText);
}

/// Slices stand in the file slices.json beside the picture, as left, top, right and bottom.
SpriteSlices ReadSlices(const std::filesystem::path& asset) {
    const std::string list = (asset.parent_path() / "slices.json").string();
    const std::optional<JsonDocument> document = Assets::Find(list) ? Assets::TryReadJson(list) : std::nullopt;
    const JsonView entry = document ? document->GetRoot()[asset.stem().string()] : JsonView();
    if (!entry) return {};
    const Vec4 cuts = entry["slice"].AsVec4();
    // Regrouped into lower left and upper right cuts: 1, 2, 3, 4 become `low` 1,4 and `high` 3,2.
    return {{cuts[0], cuts[3]}, {cuts[2], cuts[1]}, entry["outside"].AsFloat(0), entry["tiled"].AsBool(false)};
}

bool NamesAny(const pugi::xml_attribute& words, const std::vector<std::string>& states) {
    std::istringstream list(words.value());
    for (std::string word; list >> word;) {
        if (std::ranges::count(states, word) > 0) return true;
    }
    return false;
}

void KeepLayersOf(const std::vector<std::string>& states, pugi::xml_node parent) {
    for (pugi::xml_node next = parent.first_child(); next;) {
        // The next sibling is fetched first, because removing a layer ends its use as a starting
        // point.
        pugi::xml_node layer = std::exchange(next, next.next_sibling());
        const pugi::xml_attribute when = layer.attribute("data-when");
        // A layer with `data-when` needs one of its states to be chosen, and a chosen state in
        // `data-unless` removes it in any case. A missing attribute names no state.
        if ((when && !NamesAny(when, states)) || NamesAny(layer.attribute("data-unless"), states)) {
            parent.remove_child(layer);
            continue;
        }
        // A layer that was hidden in the drawing by `display` has to show once its state is
        // chosen.
        if (when) layer.remove_attribute("display");
        KeepLayersOf(states, layer);
    }
}

/// Shows nothing, in place of a picture that is missing or broken.
SpritePtr MakeBlank(std::string_view name) {
    constexpr const char* nothing = R"(<svg xmlns="http://www.w3.org/2000/svg" width="1" height="1"/>)";
    return std::make_shared<Sprite>(std::string(name), nothing, SpriteSlices());
}

/// One that breaks off in the middle has a size, but cannot be drawn. Without `pixelsPerUnit`, it has its own size.
Bitmap Draw(const std::string& svgText, std::string_view name, std::optional<float> pixelsPerUnit = {}) {
    try {
        // `FromSvg` scales the drawing's own size, not its view box: at 2 pixels a unit, a view
        // box 24 wide in a drawing 48 wide needs the scale 2 * 24 / 48 = 1.
        const float scale =
            pixelsPerUnit ? *pixelsPerUnit * MeasureInUnits(svgText).x / Bitmap::MeasureSvg(svgText).x : 1;
        return Bitmap::FromSvg(svgText, scale);
    } catch (const std::exception& fault) {
        Assets::Report("The picture '{}': {}", name, fault.what());
        return Bitmap(Int2(1));
    }
}

SpritePtr Decode(std::string name, std::string bytes, SpriteSlices slices) {
    // Whatever does not begin with the PNG signature is taken for the text of a drawing.
    if (!bytes.starts_with("\x89PNG")) return std::make_shared<Sprite>(std::move(name), std::move(bytes), slices);
    const auto texture = std::make_shared<Texture>(Bitmap::FromPng(bytes), /*mipmaps=*/true);
    return std::make_shared<Sprite>(std::move(name), texture, slices);
}

SpritePtr Read(std::string_view name, const std::string& asset) {
    try {
        std::string bytes = Assets::ReadText(asset);
        const size_t mark = name.find('#');
        // What follows the `#` are the states to show. The slices are looked up by the file, so
        // all variants share them.
        if (mark != name.npos) bytes = Sprite::ChooseStates(bytes, name.substr(mark + 1));
        return Decode(std::string(name), std::move(bytes), ReadSlices(asset));
    } catch (const std::exception& fault) {
        Assets::Report("{}: {}", asset, fault.what());
        return MakeBlank(name);
    }
}

}  // namespace

PixelState PixelState::GetCurrent() {
    return {Display::GetPixelsPerUnit(), pixelRound};
}

// The map's key includes the states, so each choice is a sprite of its own. An SVG wins over a PNG
// of the same name. A broken file is remembered as a blank, a missing one is not remembered.
SpritePtr Sprite::Find(std::string_view name) {
    auto& loaded = GetLoaded();
    if (const auto known = loaded.find(name); known != loaded.end()) return known->second;
    for (const char* extension : {"svg", "png"}) {
        const std::string asset = fmt::format("art/{}.{}", name.substr(0, name.find('#')), extension);
        if (Assets::Find(asset)) return loaded.emplace(name, Read(name, asset)).first->second;
    }
    return nullptr;
}

std::string Sprite::ChooseStates(const std::string& svgText, std::string_view states) {
    pugi::xml_document document;
    document.load_string(svgText.c_str());
    std::istringstream words{std::string(states)};
    KeepLayersOf({std::istream_iterator<std::string>(words), {}}, document);
    std::ostringstream chosen;
    document.save(chosen, "", pugi::format_raw | pugi::format_no_declaration);
    return chosen.str();
}

// Never returns null. For a missing picture each call reports again and makes another blank.
SpritePtr Sprite::Load(std::string_view name) {
    if (SpritePtr sprite = Find(name)) return sprite;
    Assets::Report("There is no picture '{}'", name);
    return MakeBlank(name);
}

// The sprite does not enter the map: every call reads the file anew, and `ReleaseUnused` does not
// visit it. It has no slices, and a failure caught here gives null.
SpritePtr Sprite::FromFile(const std::string& path) {
    try {
        return Decode(std::filesystem::path(path).stem().string(), ReadWholeFile(path).value_or(""), {});
    } catch (const std::runtime_error& error) {
        Log::Warning("Cannot read the picture {}: {}", path, error.what());
        return nullptr;
    }
}

void Sprite::ReleaseUnused() {
    // Whatever is shown asks for its pixels again in each round. A page with few of them is given up as a whole: they
    // move to another.
    constexpr float leastShareOfPage = 0.4f;
    std::map<const Texture*, float> shownShares;
    for (const SpritePtr& sprite : GetLoaded() | std::views::values) {
        // Held by the map alone, so nobody can be showing it.
        if (sprite.use_count() == 1) continue;
        for (const auto& [picture, round] : sprite->rasters | std::views::values) {
            const Vec2 share = picture.patch.uv.size;
            if (round == pixelRound) shownShares[picture.patch.texture] += share.x * share.y;
        }
    }
    std::erase_if(GetLoaded(), [&](const auto& entry) {
        const SpritePtr& sprite = entry.second;
        std::erase_if(sprite->rasters, [&](const auto& raster) {
            const Texture& texture = *raster.second.picture.patch.texture;
            // A page of which 0.3 is shown loses all its rasters, even those in use; they are
            // drawn again on request. The page still being filled is spared, however empty. Pages
            // without an entry count as 0.
            return shownShares[&texture] < leastShareOfPage && !GetAtlas().IsFilling(texture);
        });
        // Checked after the rasters are dropped. An unused drawing stays as long as one of its
        // rasters lies on a page that is kept; an unused PNG has none and goes at once.
        return sprite.use_count() == 1 && sprite->rasters.empty();
    });
    // Comes last, since the stamps above are compared with the round that is ending.
    ++pixelRound;
}

// The static keeps the pixel stored for good, outside the rasters that `ReleaseUnused` handles.
TexturePatch Sprite::GetWhitePatch() {
    static const StoredPicture white = GetAtlas().Add(Bitmap(Int2(1), Pixel::From(Color::White())));
    return white.patch;
}

// Members are initialised in the order of their declaration, so `size` must be declared before
// `svgText`, which moves the text away. The same holds for `size` and `texture` below.
Sprite::Sprite(std::string name, std::string svgText, SpriteSlices slices)
    : name(std::move(name)), size(MeasureInUnits(svgText)), slices(slices), svgText(std::move(svgText)) {}

Sprite::Sprite(std::string name, std::shared_ptr<Texture> texture, SpriteSlices slices)
    : name(std::move(name)), size(texture->GetSize()), slices(slices), texture(std::move(texture)) {}

TexturePatch Sprite::GetPatch(Vec2 shownSize) const {
    if (texture) return TexturePatch::Whole(*texture);

    constexpr float roundingNoise = 0.02f;
    const float most = GetMostPixelsPerUnit(size);
    const Vec2 zoom = glm::abs(shownSize) / size * Display::GetPixelsPerUnit();
    // At least one pixel along the longer side, and no more than the limit for big pictures.
    const float pixelsPerUnit = std::clamp(std::max(zoom.x, zoom.y), 1 / std::max(size.x, size.y), most);
    // Rounds up, so that pictures are shrunk rather than enlarged: 2 pixels a unit give step 2,
    // and 2.1 give step 3, about 2.83. Without the small allowance, a rounding error in the
    // logarithms could lift an exact 2 to step 3.
    const int sharpness = std::ceil(std::log(pixelsPerUnit) / std::log(sharpnessStep) - roundingNoise);
    auto raster = rasters.find(sharpness);
    if (raster == rasters.end()) {
        // Rounding up may pass the limit, so it is applied once more.
        const float density = std::min<float>(std::pow(sharpnessStep, sharpness), most);
        raster = rasters.emplace(sharpness, Raster{GetAtlas().Add(Draw(svgText, name, density)), pixelRound}).first;
    }
    // Marks the raster as shown in this round, also when it was found and not drawn.
    raster->second.round = pixelRound;
    return raster->second.picture.patch;
}

// A PNG shares its one texture; a drawing is drawn anew at its own size on each call, outside the
// atlas.
std::shared_ptr<Texture> Sprite::MakeTexture() const {
    return texture ? texture : std::make_shared<Texture>(Draw(svgText, name), /*mipmaps=*/true);
}

void ReadField(JsonView json, SpritePtr& sprite) {
    const std::string_view name = json.AsText();
    // An empty name means no sprite, while an unknown one gives a reported blank.
    sprite = name.empty() ? nullptr : Sprite::Load(name);
}
