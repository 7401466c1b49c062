#pragma once

#include <optional>
#include <string_view>

/// Red, green, blue and opacity from 0 to 1, as they are written in pictures (sRGB, not premultiplied).
struct Color {
    float r = 1;
    float g = 1;
    float b = 1;
    float a = 1;

    static constexpr Color White() { return {1, 1, 1, 1}; }
    static constexpr Color Black() { return {0, 0, 0, 1}; }
    static constexpr Color Clear() { return {0, 0, 0, 0}; }
    /// Reads "#rgb", "#rgba", "#rrggbb" or "#rrggbbaa".
    static std::optional<Color> FromHex(std::string_view text);

    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    constexpr Color operator*(const Color& tint) const { return {r * tint.r, g * tint.g, b * tint.b, a * tint.a}; }
    bool operator==(const Color&) const = default;
};

Color Mix(const Color& from, const Color& to, float share);
