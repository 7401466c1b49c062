/*
 * Changes colours by way of hue, saturation and value. Each adjustment converts with RGBToHSV,
 * alters one or two of the parts and returns through HSVToRGB with an opacity passed along. Those
 * that only set the value go through AdjustLumToGrayValue, which clamps it.
 */
#include "core/util/HSVColorUtility.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float sectorCount = 6;

float Clamp01(float value) {
    return std::clamp(value, 0.0f, 1.0f);
}

/// `sector` is where the dominant channel lies on the colour wheel; the other two follow it in the wheel's order.
Hsv FromDominant(float sector, float dominant, float first, float second) {
    const float chroma = dominant - std::min(first, second);
    // Black and greys have no hue and would divide by zero below.
    if (dominant == 0 || chroma == 0) return {0, 0, dominant};
    const float hue = (sector + (first - second) / chroma) / sectorCount;
    // Magenta has red dominant, green 0 and blue 1, which gives -1/6 and wraps to 5/6.
    return {hue < 0 ? hue + 1 : hue, chroma / dominant, dominant};
}

/// Below 1 toward 0, above 1 toward 1.
float Scale(float value, float amount) {
    // With a value of 0.4, an amount of 0.5 gives 0.2, and 1.5 goes half of the way to 1 and gives
    // 0.7.
    return Clamp01(amount > 1 ? std::lerp(value, 1.0f, amount - 1) : value * amount);
}

}  // namespace

Hsv HSVColorUtility::RGBToHSV(const Color& color) {
    // Blue must exceed both others; in a tie red goes before green and green before blue. Each
    // call passes the other two channels in the order that gives the hue its sign.
    if (color.g < color.b && color.r < color.b) return FromDominant(4, color.b, color.r, color.g);
    if (color.r < color.g) return FromDominant(2, color.g, color.b, color.r);
    return FromDominant(0, color.r, color.g, color.b);
}

Color HSVColorUtility::HSVToRGB(Hsv hsv, float alpha) {
    const auto channel = [&](float offset) {
        const float turn = hsv.hue + offset / sectorCount;
        // Dropping the whole turns lets any hue in, which OffsetHue needs as it does not wrap its
        // sum.
        const float sector = (turn - std::floor(turn)) * sectorCount;
        // The inner clamp tells how much of the saturation this channel loses. For hue 0 the
        // sectors are 5, 3 and 1, which give 0, 1 and 1: red stays full, green and blue drop.
        return Clamp01(hsv.value * (1 - hsv.saturation * Clamp01(std::min(sector, 4 - sector))));
    };
    return {channel(5), channel(3), channel(1), alpha};
}

Color HSVColorUtility::AdjustLumHSV(const Color& color, float amount) {
    return amount == 1 ? color : AdjustLumToGrayValue(color, Scale(RGBToHSV(color).value, amount));
}

Color HSVColorUtility::AdjustSatHSV(const Color& color, float amount) {
    if (amount == 1) return color;
    Hsv hsv = RGBToHSV(color);
    hsv.saturation = Scale(hsv.saturation, amount);
    return HSVToRGB(hsv, color.a);
}

Color HSVColorUtility::OffsetHue(const Color& color, float offset) {
    Hsv hsv = RGBToHSV(color);
    hsv.hue += offset;
    return HSVToRGB(hsv, color.a);
}

Color HSVColorUtility::AdjustLumToGrayValue(const Color& color, float value) {
    Hsv hsv = RGBToHSV(color);
    hsv.value = Clamp01(value);
    return HSVToRGB(hsv, color.a);
}

Color HSVColorUtility::PopLumHSV(const Color& color, float amount, bool alsoModSat) {
    Hsv hsv = RGBToHSV(color);
    // Taken before the value is clamped: 0.8 plus 0.5 leaves 0.3, which comes off the saturation.
    const float overflow = std::max(hsv.value + amount - 1, 0.0f);
    hsv.value = Clamp01(hsv.value + amount);
    if (alsoModSat) hsv.saturation = Clamp01(hsv.saturation - overflow);
    return HSVToRGB(hsv, color.a);
}

Color HSVColorUtility::ColorMatchOnGrayTexture(const Color& color, float grayValue) {
    // A tint multiplies the picture, so 0.4 on a grey of 0.8 needs 0.5. A grey of 0 gets full
    // value instead of a division by zero.
    return AdjustLumToGrayValue(color, grayValue > 0 ? RGBToHSV(color).value / grayValue : 1);
}

Color HSVColorUtility::MixColorHueSat(const Color& color, const Color& hueColor) {
    return AdjustLumToGrayValue(hueColor.WithAlpha(color.a), RGBToHSV(color).value);
}

float HSVColorUtility::ColorIntensity(const Color& color) {
    return (std::abs(2 * color.r - 1) + std::abs(2 * color.g - 1) + std::abs(2 * color.b - 1)) / 3;
}
