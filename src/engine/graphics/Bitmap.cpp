#include "engine/graphics/Bitmap.h"

#include "engine/base/Log.h"

#include <cairo.h>
#include <librsvg/rsvg.h>

#include <algorithm>
#include <cstring>
#include <fstream>
#include <memory>

namespace {

constexpr int longestSide = 16384;

using Surface = std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)>;
using Painter = std::unique_ptr<cairo_t, decltype(&cairo_destroy)>;
using Drawing = std::unique_ptr<RsvgHandle, decltype(&g_object_unref)>;

/// Cairo keeps blue first.
void SwapRedAndBlue(Bitmap& bitmap) {
    for (Pixel& pixel : bitmap.GetPixels()) std::swap(pixel.r, pixel.b);
}

Surface SurfaceOver(Bitmap& bitmap) {
    const Int2 size = bitmap.GetSize();
    auto* bytes = reinterpret_cast<unsigned char*>(bitmap.GetPixels().data());
    return {cairo_image_surface_create_for_data(bytes, CAIRO_FORMAT_ARGB32, size.x, size.y, size.x * sizeof(Pixel)),
            cairo_surface_destroy};
}

Bitmap Paint(Int2 size, const auto& paint) {
    Bitmap bitmap(size);
    {
        const Surface surface = SurfaceOver(bitmap);
        const Painter painter(cairo_create(surface.get()), cairo_destroy);
        paint(painter.get());
    }
    SwapRedAndBlue(bitmap);
    return bitmap;
}

[[noreturn]] void ThrowSvgError(GError* error) {
    const std::string message = error ? error->message : "no reason given";
    g_clear_error(&error);
    Throw("Broken SVG picture: {}", message);
}

Drawing ParseSvg(std::string_view text) {
    GError* error = nullptr;
    RsvgHandle* handle = rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(text.data()), text.size(), &error);
    if (!handle) ThrowSvgError(error);
    return {handle, g_object_unref};
}

Vec2 Measure(const Drawing& drawing) {
    double width = 0;
    double height = 0;
    if (!rsvg_handle_get_intrinsic_size_in_pixels(drawing.get(), &width, &height) || width <= 0 || height <= 0) {
        Throw("The SVG picture has no width and height");
    }
    return {width, height};
}

cairo_status_t ReadBytes(void* source, unsigned char* target, unsigned count) {
    auto& rest = *static_cast<std::string_view*>(source);
    if (rest.size() < count) return CAIRO_STATUS_READ_ERROR;
    std::memcpy(target, rest.data(), count);
    rest.remove_prefix(count);
    return CAIRO_STATUS_SUCCESS;
}

cairo_status_t AppendBytes(void* target, const unsigned char* bytes, unsigned count) {
    static_cast<std::string*>(target)->append(reinterpret_cast<const char*>(bytes), count);
    return CAIRO_STATUS_SUCCESS;
}

uint8_t ToByte(float share) {
    return static_cast<uint8_t>(std::clamp(share, 0.0f, 1.0f) * 255 + 0.5f);
}

}  // namespace

Pixel Pixel::From(const Color& color) {
    return {ToByte(color.r * color.a), ToByte(color.g * color.a), ToByte(color.b * color.a), ToByte(color.a)};
}

Bitmap::Bitmap(Int2 size, Pixel fill) : size(size) {
    if (std::min(size.x, size.y) < 0 || std::max(size.x, size.y) > longestSide) {
        Throw("A picture cannot have {} x {} pixels", size.x, size.y);
    }
    pixels.assign(size.x * size.y, fill);
}

Bitmap Bitmap::FromPng(std::string_view bytes) {
    const Surface png(cairo_image_surface_create_from_png_stream(ReadBytes, &bytes), cairo_surface_destroy);
    if (cairo_surface_status(png.get()) != CAIRO_STATUS_SUCCESS) Throw("Broken PNG picture");
    const Int2 size{cairo_image_surface_get_width(png.get()), cairo_image_surface_get_height(png.get())};
    return Paint(size, [&](cairo_t* painter) {
        cairo_set_source_surface(painter, png.get(), 0, 0);
        cairo_paint(painter);
    });
}

Bitmap Bitmap::FromSvg(std::string_view text, float scale) {
    constexpr float roundingNoise = 0.001f;
    const Drawing drawing = ParseSvg(text);
    const Vec2 units = Measure(drawing);
    const Vec2 size = glm::max(glm::ceil(units * scale - roundingNoise), 1.0f);
    return Paint(size, [&](cairo_t* painter) {
        cairo_scale(painter, size.x / units.x, size.y / units.y);
        const RsvgRectangle viewport{0, 0, units.x, units.y};
        GError* error = nullptr;
        if (!rsvg_handle_render_document(drawing.get(), painter, &viewport, &error)) ThrowSvgError(error);
    });
}

Vec2 Bitmap::MeasureSvg(std::string_view text) {
    return Measure(ParseSvg(text));
}

std::string Bitmap::ToPng() const {
    Bitmap swapped = *this;
    SwapRedAndBlue(swapped);
    std::string bytes;
    const cairo_status_t status = cairo_surface_write_to_png_stream(SurfaceOver(swapped).get(), AppendBytes, &bytes);
    if (status != CAIRO_STATUS_SUCCESS) Throw("Cannot make a PNG picture: {}", cairo_status_to_string(status));
    return bytes;
}

void Bitmap::SavePng(const std::filesystem::path& file) const {
    std::ofstream stream(file, std::ios::binary);
    stream << ToPng() << std::flush;
    if (!stream) Throw("Cannot write {}", file.string());
}

void Bitmap::Paste(const Bitmap& source, Int2 topLeft) {
    const Int2 end = topLeft + source.size;
    if (topLeft.x < 0 || topLeft.y < 0 || end.x > size.x || end.y > size.y) Throw("The pasted picture does not fit");
    if (source.pixels.empty()) return;
    for (int y = 0; y < source.size.y; ++y) std::copy_n(&source.At({0, y}), source.size.x, &At(topLeft + Int2(0, y)));
}

void Bitmap::FlipRows() {
    for (int top = 0, bottom = size.y - 1; top < bottom; ++top, --bottom) {
        const auto row = pixels.begin() + top * size.x;
        std::swap_ranges(row, row + size.x, pixels.begin() + bottom * size.x);
    }
}
