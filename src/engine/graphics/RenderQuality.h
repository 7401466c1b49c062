#pragma once

/// How much work goes into the picture: `WorldService<RenderQuality>()`. A change shows from the next frame on.
struct RenderQuality {
    /// Whether camera views are multisampled.
    bool smoothEdges = true;
    /// The sharpness of camera views, as a share of the display's.
    float viewResolution = 1;
    /// Whether figures have their cool rim, for which they are drawn once more.
    bool rimLight = true;
    /// The share of their particles that effects give off.
    float particleShare = 1;
};
