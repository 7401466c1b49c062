#pragma once

/// How much work goes into the picture: `WorldService<RenderQuality>()`. A change shows from the next frame on.
struct RenderQuality {
    /// Whether a camera view draws half of its picture in one frame and half in the next, so that all frames are
    /// equally light and what lies around it moves evenly.
    bool spreadsViews = false;
    /// How far a figure may stray from its clay to save triangles, in its units. Loaded figures keep their mesh.
    float clayTolerance = 0;
    /// Whether figures have their cool rim, for which they are drawn once more.
    bool rimLight = true;
    /// The share of their particles that effects give off.
    float particleShare = 1;
};
