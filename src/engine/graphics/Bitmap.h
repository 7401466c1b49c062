#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"

#include <cstdint>
#include <filesystem>
#include <span>
#include <string>
#include <string_view>
#include <vector>

/// Four bytes whose colours are already multiplied by the opacity, as everything on the graphics card is.
struct Pixel {
    uint8_t r = 0;
    uint8_t g = 0;
    uint8_t b = 0;
    uint8_t a = 0;

    static Pixel From(const Color& color);
    bool operator==(const Pixel&) const = default;
};

/// A picture in main memory, top row first. It is usable on any thread; the readers throw on broken data.
class Bitmap {
public:
    Bitmap() = default;
    explicit Bitmap(Int2 size, Pixel fill = {});

    static Bitmap FromPng(std::string_view bytes);
    /// `scale` is the number of pixels for one unit of the drawing. The size is rounded up and the drawing fills it.
    static Bitmap FromSvg(std::string_view text, float scale = 1);
    /// The drawing's own width and height.
    static Vec2 MeasureSvg(std::string_view text);
    std::string ToPng() const;
    void SavePng(const std::filesystem::path& file) const;

    Int2 GetSize() const { return size; }
    std::span<Pixel> GetPixels() { return pixels; }
    std::span<const Pixel> GetPixels() const { return pixels; }
    Pixel& At(Int2 place) { return pixels[place.y * size.x + place.x]; }
    const Pixel& At(Int2 place) const { return pixels[place.y * size.x + place.x]; }

    /// Replaces the pixels from `topLeft` on; `source` must fit.
    void Paste(const Bitmap& source, Int2 topLeft);
    void FlipRows();

private:
    Int2 size{0};
    std::vector<Pixel> pixels;
};
