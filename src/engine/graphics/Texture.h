#pragma once

#include "engine/base/Math.h"
#include "engine/graphics/GlName.h"

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

class Bitmap;

/// A picture that shaders read; v = 0 is the first row written, so the top of a bitmap.
/// What is written waits in main memory until the texture is next bound.
class Texture {
public:
    enum class Format {
        Rgba,
        OneChannel,
        /// Read through a `sampler2DShadow`.
        Depth
    };
    struct Settings {
        Format format = Format::Rgba;
        /// From 1 on it is read through a `sampler2DArray`.
        int layers = 0;
        bool mipmaps = false;
        /// The first row is the picture's lowest, as in everything that was drawn by a camera.
        bool bottomUp = false;
    };

    /// Starts transparent.
    Texture(Int2 size, const Settings& settings);
    explicit Texture(const Bitmap& bitmap, bool mipmaps = false);
    static const std::shared_ptr<Texture>& White();

    Int2 GetSize() const { return size; }
    bool IsBottomUp() const { return settings.bottomUp; }

    void Write(const Bitmap& bitmap, Int2 place = Int2(0), int layer = 0);
    /// `bytes` are rows without gaps, in the texture's format.
    void Write(std::span<const uint8_t> bytes, Int2 place, Int2 extent, int layer = 0);

    /// Returns the OpenGL name.
    unsigned Bind(int unit);

private:
    struct Patch {
        std::vector<uint8_t> bytes;
        Int2 place;
        Int2 extent;
        int layer;
    };

    unsigned GetTarget() const;
    void Allocate();
    void Upload(const Patch& patch);

    Int2 size;
    Settings settings;
    std::vector<Patch> waiting;
    GlName name{GlName::Kind::Texture};
};
