/*
 * Starts SDL's video system, then opens a window and an OpenGL ES 3 context, and takes them down
 * in reverse order. Two flags shared by the whole program tell whether a context exists and
 * whether the processor does its drawing. They are set once opening has succeeded and cleared
 * before the context goes.
 */
#include "engine/graphics/GlContext.h"

#include "engine/base/Log.h"
#include "engine/graphics/Display.h"
#include "engine/graphics/Gl.h"

#include <SDL.h>

namespace {

constexpr float shareOfDesktop = 0.9f;
constexpr Int2 smallestWindow{180, 320};
constexpr std::array softwareRenderers{"llvmpipe", "softpipe", "Software", "SwiftShader"};
bool exists = false;
bool isShownBySoftware = false;

// Needs a current context, because glGetString has nothing to report without one.
bool HasSoftwareRenderer() {
    const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return std::ranges::any_of(softwareRenderers,
                               [&](const char* name) { return renderer.find(name) != renderer.npos; });
}

// Shrinks the shortest picture to nine tenths of the desktop's usable height and never enlarges
// it. A height of 1080 gives a scale of 0.9 * 1080 / 1138 = 0.854 and so a window of 547 x 972.
Int2 FitToDesktop() {
    SDL_Rect desktop;
    if (SDL_GetDisplayUsableBounds(0, &desktop) != 0) return Display::shortestSize;
    const float scale = std::min(1.0f, shareOfDesktop * desktop.h / Display::shortestSize.y);
    return glm::round(Display::shortestSize * scale);
}

}  // namespace

GlContext::GlContext(const Settings& settings) {
    // Stays outside the try: Close ends all of SDL and would take the first window with it.
    if (exists) Throw("There is a window already");
    try {
        Open(settings);
    } catch (...) {
        // No destructor runs when a constructor throws, so whatever Open had made by then is
        // released here.
        Close();
        throw;
    }
    exists = true;
    isShownBySoftware = settings.software || (!settings.offscreen && HasSoftwareRenderer());
}

GlContext::~GlContext() {
    exists = false;
    isShownBySoftware = false;
    Close();
}

void GlContext::Open(const Settings& settings) {
    // The driver is chosen while SDL starts, so the hint has to come first. The override priority
    // also beats an environment variable.
    if (settings.offscreen) SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) Throw("Cannot reach the display: {}", SDL_GetError());
    // Without a display SDL falls back to this driver, and the program would run unseen.
    if (!settings.offscreen && std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen") {
        Throw("There is no display; --headless runs without one");
    }

    // SDL reads these attributes when it creates the window and the context; set later, they would
    // not affect them.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    for (const auto channel : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE}) SDL_GL_SetAttribute(channel, 8);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);

    const Int2 upright = settings.offscreen ? Int2(Display::shortestSize) : FitToDesktop();
    const Int2 size = settings.size == Int2(0) ? upright : settings.size;
    window = SDL_CreateWindow(settings.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
                              SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window) Throw("Cannot open a window: {}", SDL_GetError());
    if (!settings.offscreen) SDL_SetWindowMinimumSize(window, smallestWindow.x, smallestWindow.y);

    context = SDL_GL_CreateContext(window);
    if (!context) Throw("OpenGL ES 3 is not available: {}", SDL_GetError());
    SDL_GL_SetSwapInterval(1);
    // Rows of pixel data are packed without gaps. OpenGL's default of 4 would expect padding after
    // rows whose byte count is no multiple of four.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glDisable(GL_DITHER);
}

void GlContext::Close() {
    if (context) SDL_GL_DeleteContext(context);
    if (window) SDL_DestroyWindow(window);
    SDL_Quit();
}

bool GlContext::Exists() {
    return exists;
}

bool GlContext::IsShownBySoftware() {
    return isShownBySoftware;
}

Int2 GlContext::GetPixelSize() const {
    Int2 size;
    SDL_GL_GetDrawableSize(window, &size.x, &size.y);
    return size;
}

float GlContext::GetPixelDensity() const {
    int width = 0;
    SDL_GetWindowSize(window, &width, nullptr);
    // A drawable 2560 pixels wide in a window 1280 units wide gives 2. The lower bound of 1 avoids
    // a division by zero.
    return static_cast<float>(GetPixelSize().x) / std::max(width, 1);
}

bool GlContext::IsMinimized() const {
    return SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED;
}

void GlContext::Raise() {
    if (IsMinimized()) SDL_RestoreWindow(window);
    SDL_RaiseWindow(window);
}

void GlContext::Present() {
    SDL_GL_SwapWindow(window);
}
