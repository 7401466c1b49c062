#pragma once

#include "engine/base/Math.h"

#include <string>

struct SDL_Window;

/// The program's window with its OpenGL ES 3 context; there is one at most. Scenes run without it, because
/// textures, meshes and shaders reach the graphics card only when they are first drawn.
class GlContext {
public:
    struct Settings {
        std::string title;
        /// In pixels. Zero asks for an upright window that fits the desktop.
        Int2 size{0};
        /// Needs no display; nothing is shown.
        bool offscreen = false;
        /// Takes itself for a window without a graphics card, also offscreen or with one.
        bool software = false;
    };

    explicit GlContext(const Settings& settings);
    ~GlContext();
    GlContext(const GlContext&) = delete;
    GlContext& operator=(const GlContext&) = delete;

    static bool Exists();
    /// Whether a player watches a window that the processor has to draw, for want of a graphics card. Offscreen it is
    /// false, unless the settings ask for it.
    static bool IsShownBySoftware();

    Int2 GetPixelSize() const;
    /// Pixels for each unit of the window system's mouse positions.
    float GetPixelDensity() const;
    bool IsMinimized() const;
    /// Brings the window before all others.
    void Raise();
    void Present();

private:
    void Open(const Settings& settings);
    void Close();

    SDL_Window* window = nullptr;
    void* context = nullptr;
};
