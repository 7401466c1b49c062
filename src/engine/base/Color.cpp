/*
 * Reads colours from hexadecimal text and blends two colours channel by channel.
 */
#include "engine/base/Color.h"

#include <charconv>
#include <cmath>

std::optional<Color> Color::FromHex(std::string_view text) {
    if (!text.starts_with('#')) return std::nullopt;
    text.remove_prefix(1);
    // Five digits count as two per channel, match neither 6 nor 8, and are refused.
    const size_t digits = text.size() > 4 ? 2 : 1;
    if (text.size() != 3 * digits && text.size() != 4 * digits) return std::nullopt;

    float channels[] = {1, 1, 1, 1};
    for (size_t i = 0; i * digits < text.size(); ++i) {
        const char* first = text.data() + i * digits;
        unsigned value = 0;
        // Stopping early means a character that is no hex digit, as in "1g".
        if (std::from_chars(first, first + digits, value, 16).ptr != first + digits) return std::nullopt;
        // One digit equals its doubled form: 8 / 15 is the same as 0x88 / 255.
        channels[i] = value / (digits == 2 ? 255.f : 15.f);
    }
    return Color{channels[0], channels[1], channels[2], channels[3]};
}

Color Mix(const Color& from, const Color& to, float share) {
    return {std::lerp(from.r, to.r, share), std::lerp(from.g, to.g, share), std::lerp(from.b, to.b, share),
            std::lerp(from.a, to.a, share)};
}
