#pragma once

/// How much work goes into the picture: `WorldService<RenderQuality>()`. A change shows from the next frame on.
struct RenderQuality {
    /// How long a camera view may show the same picture, in seconds.
    float viewInterval = 0;
    /// How far a figure may stray from its clay to save triangles, in its units. Loaded figures keep their mesh.
    float clayTolerance = 0;
    /// Whether figures have their cool rim, for which they are drawn once more.
    bool rimLight = true;
    /// The share of their particles that effects give off.
    float particleShare = 1;
};
