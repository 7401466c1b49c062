/*
 * Checks and queues pixel writes in main memory and hands them to OpenGL when the texture is
 * bound. The first `Bind` makes the name, reserves storage of a fixed size and, except for depth,
 * clears it. After that, a bind uploads the queued patches in the order of their writing, so a
 * later one wins where two overlap. `Write` makes no OpenGL call, but `Bind` needs a current
 * context.
 */
#include "engine/graphics/Texture.h"

#include "engine/base/Log.h"
#include "engine/graphics/Bitmap.h"
#include "engine/graphics/Gl.h"

#include <bit>

namespace {

struct FormatFacts {
    GLenum stored;
    GLenum written;
    size_t bytesPerPixel;
};

FormatFacts FactsOf(Texture::Format format) {
    switch (format) {
    case Texture::Format::OneChannel: return {GL_R8, GL_RED, 1};
    case Texture::Format::Depth: return {GL_DEPTH_COMPONENT24, GL_DEPTH_COMPONENT, 4};
    default: return {GL_RGBA8, GL_RGBA, 4};
    }
}

}  // namespace

Texture::Texture(Int2 size, const Settings& settings) : size(size), settings(settings) {
    if (size.x <= 0 || size.y <= 0) Throw("A texture cannot have {} x {} pixels", size.x, size.y);
}

Texture::Texture(const Bitmap& bitmap, bool mipmaps) : Texture(bitmap.GetSize(), {.mipmaps = mipmaps}) {
    Write(bitmap);
}

const std::shared_ptr<Texture>& Texture::White() {
    // Made on the first call and shared from then on. Its one pixel stays in the queue until
    // somebody binds it.
    static const auto white = std::make_shared<Texture>(Bitmap({1, 1}, Pixel::From(Color::White())));
    return white;
}

void Texture::Write(const Bitmap& bitmap, Int2 place, int layer) {
    const auto pixels = bitmap.GetPixels();
    Write({reinterpret_cast<const uint8_t*>(pixels.data()), pixels.size_bytes()}, place, bitmap.GetSize(), layer);
}

void Texture::Write(std::span<const uint8_t> bytes, Int2 place, Int2 extent, int layer) {
    const Int2 end = place + extent;
    const bool fits = place.x >= 0 && place.y >= 0 && end.x <= size.x && end.y <= size.y;
    // The byte count must match exactly: a 4 x 2 patch takes 32 bytes as `Rgba` and 8 as
    // `OneChannel`.
    if (!fits || bytes.size() != extent.x * extent.y * FactsOf(settings.format).bytesPerPixel) {
        Throw("{} bytes for {} x {} pixels do not fit the texture", bytes.size(), extent.x, extent.y);
    }
    // The bytes are copied, so the caller may free its own at once.
    waiting.push_back({{bytes.begin(), bytes.end()}, place, extent, layer});
}

unsigned Texture::Bind(int unit) {
    // Has to be asked before `Get`, which makes the name. Asked afterwards, it would be false and
    // no storage would be allocated.
    const bool isNew = !name.IsMade();
    const unsigned texture = name.Get();
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GetTarget(), texture);
    // Works on the bound texture, so it follows the bind, and it precedes the patches because its
    // blank pixels would wipe them out.
    if (isNew) Allocate();
    if (waiting.empty()) return texture;

    for (const Patch& patch : waiting) Upload(patch);
    waiting.clear();
    // Uploads touch level 0 alone, so the smaller levels are rebuilt once, after the last patch.
    if (settings.mipmaps) glGenerateMipmap(GetTarget());
    return texture;
}

unsigned Texture::GetTarget() const {
    return settings.layers > 0 ? GL_TEXTURE_2D_ARRAY : GL_TEXTURE_2D;
}

void Texture::Allocate() {
    const GLenum target = GetTarget();
    const FormatFacts facts = FactsOf(settings.format);
    // One level for each halving down to 1 pixel: 256 x 100 gives bit_width(256) = 9, from 256 to
    // 1.
    const int levels = settings.mipmaps ? std::bit_width(static_cast<unsigned>(std::max(size.x, size.y))) : 1;
    if (settings.layers > 0) {
        glTexStorage3D(target, levels, facts.stored, size.x, size.y, settings.layers);
    } else {
        glTexStorage2D(target, levels, facts.stored, size.x, size.y);
    }
    glTexParameteri(target, GL_TEXTURE_MIN_FILTER, settings.mipmaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    for (const GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) {
        glTexParameteri(target, axis, GL_CLAMP_TO_EDGE);
    }
    if (settings.format == Format::Depth) {
        glTexParameteri(target, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
        return;
    }
    // Fresh storage has undefined contents, so zeros go into each layer. With `layers` at 0 the
    // `max` still lets the loop run once.
    Patch blank{std::vector<uint8_t>(size.x * size.y * facts.bytesPerPixel), Int2(0), size, 0};
    for (; blank.layer < std::max(settings.layers, 1); ++blank.layer) Upload(blank);
}

void Texture::Upload(const Patch& patch) {
    const GLenum format = FactsOf(settings.format).written;
    const auto& [bytes, place, extent, layer] = patch;
    // An array with a single layer also takes this path, since its target is
    // `GL_TEXTURE_2D_ARRAY`.
    if (settings.layers > 0) {
        glTexSubImage3D(GetTarget(), 0, place.x, place.y, layer, extent.x, extent.y, 1, format, GL_UNSIGNED_BYTE,
                        bytes.data());
    } else {
        glTexSubImage2D(GetTarget(), 0, place.x, place.y, extent.x, extent.y, format, GL_UNSIGNED_BYTE, bytes.data());
    }
}
