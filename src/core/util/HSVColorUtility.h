#pragma once

#include "engine/base/Color.h"

/// Hue, saturation and value, each from 0 to 1. Hue 0 and hue 1 are both red.
struct Hsv {
    float hue = 0;
    float saturation = 0;
    float value = 0;
};

/// Darker, lighter and paler variants of a colour, for tiles, bars and effects. Each keeps the colour's opacity.
class HSVColorUtility {
public:
    static Hsv RGBToHSV(const Color& color);
    static Color HSVToRGB(Hsv hsv, float alpha = 1);

    /// 1 changes nothing, 0 gives black, 2 gives full value.
    static Color AdjustLumHSV(const Color& color, float amount);
    static Color AdjustLumHSVInvert(const Color& color, float amount) { return AdjustLumHSV(color, 2 - amount); }
    /// 1 changes nothing, 0 gives grey, 2 gives full saturation.
    static Color AdjustSatHSV(const Color& color, float amount);
    static Color OffsetHue(const Color& color, float offset);
    static Color AdjustLumToGrayValue(const Color& color, float value);
    /// Adds to the value. With `alsoModSat`, what goes past full value whitens the colour.
    static Color PopLumHSV(const Color& color, float amount, bool alsoModSat);
    /// The tint that makes a grey picture of that value look like `color`.
    static Color ColorMatchOnGrayTexture(const Color& color, float grayValue);
    /// The hue and saturation of `hueColor` at the value of `color`.
    static Color MixColorHueSat(const Color& color, const Color& hueColor);
    /// 0 for middle grey, 1 when every channel is at one of its ends.
    static float ColorIntensity(const Color& color);
};
