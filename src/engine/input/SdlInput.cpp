#include "engine/input/SdlInput.h"

#include <SDL.h>

#include "engine/graphics/Display.h"
#include "engine/input/Input.h"

namespace {

Key FindShortcut(SDL_Keycode code) {
    switch (code) {
    case SDLK_a: return Key::SelectAll;
    case SDLK_c: return Key::Copy;
    case SDLK_x: return Key::Cut;
    case SDLK_v: return Key::Paste;
    default: return Key::None;
    }
}

Key FindKey(SDL_Keycode code) {
    switch (code) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK: return Key::Back;
    case SDLK_RETURN:
    case SDLK_KP_ENTER: return Key::Enter;
    case SDLK_TAB: return Key::Tab;
    case SDLK_SPACE: return Key::Space;
    case SDLK_BACKSPACE: return Key::Backspace;
    case SDLK_DELETE: return Key::Delete;
    case SDLK_LEFT: return Key::Left;
    case SDLK_RIGHT: return Key::Right;
    case SDLK_UP: return Key::Up;
    case SDLK_DOWN: return Key::Down;
    case SDLK_HOME: return Key::Home;
    case SDLK_END: return Key::End;
    default: return FindShortcut(code);
    }
}

void ToggleFullScreen(Uint32 windowId) {
    SDL_Window* window = SDL_GetWindowFromID(windowId);
    const bool isFull = SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN_DESKTOP;
    SDL_SetWindowFullscreen(window, isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
}

void HandleKey(const SDL_KeyboardEvent& event) {
    if (event.keysym.sym == SDLK_F11 && event.state == SDL_PRESSED && !event.repeat) ToggleFullScreen(event.windowID);
    GetInput().ReportAddKey(event.keysym.mod & (KMOD_SHIFT | KMOD_CTRL | KMOD_GUI));
    const bool isLetter = event.keysym.sym >= SDLK_a && event.keysym.sym <= SDLK_z;
    if (isLetter && event.state == SDL_PRESSED && event.keysym.mod & (KMOD_CTRL | KMOD_GUI))
        GetInput().ReportControlLetter(static_cast<char>(event.keysym.sym));
    const Key key = FindKey(event.keysym.sym);
    if (key == Key::None) return;
    if (event.state == SDL_RELEASED) return GetInput().ReportKeyUp(key);
    const bool isPlainLetter = FindShortcut(event.keysym.sym) != Key::None && !(event.keysym.mod & KMOD_CTRL);
    if (!isPlainLetter) GetInput().ReportKeyDown(key, event.keysym.mod & KMOD_SHIFT);
}

void HandleMouse(Uint32 device, TouchPhase phase, int x, int y) {
    if (device == SDL_TOUCH_MOUSEID) return;  // the finger itself is reported too
    const Vec2 position = Display::WindowToScreenPoint(Vec2(x, y));
    GetInput().ReportMouse(position);
    GetInput().ReportTouch(Input::mouseContact, phase, position);
}

void HandleMouseButton(const SDL_MouseButtonEvent& event) {
    const bool down = event.state == SDL_PRESSED;
    if (event.button == SDL_BUTTON_LEFT) {
        HandleMouse(event.which, down ? TouchPhase::Began : TouchPhase::Ended, event.x, event.y);
    } else if (event.button == SDL_BUTTON_X1) {
        down ? GetInput().ReportKeyDown(Key::Back) : GetInput().ReportKeyUp(Key::Back);
    }
}

void HandleFinger(const SDL_TouchFingerEvent& event, TouchPhase phase) {
    SDL_Window* window = SDL_GetWindowFromID(event.windowID);
    if (!window || SDL_GetTouchDeviceType(event.touchId) != SDL_TOUCH_DEVICE_DIRECT) return;
    Int2 size;
    SDL_GetWindowSize(window, &size.x, &size.y);
    GetInput().ReportTouch(event.fingerId, phase, Display::WindowToScreenPoint(Vec2(event.x, event.y) * Vec2(size)));
}

void HandleWindow(const SDL_WindowEvent& event) {
    if (event.event == SDL_WINDOWEVENT_LEAVE) GetInput().ReportMouse(std::nullopt);
    if (event.event == SDL_WINDOWEVENT_FOCUS_LOST) GetInput().ReportAllCancelled();
}

}  // namespace

void HandleSdlEvent(const SDL_Event& event) {
    switch (event.type) {
    case SDL_KEYDOWN:
    case SDL_KEYUP: return HandleKey(event.key);
    case SDL_TEXTINPUT: return GetInput().ReportText(event.text.text);
    case SDL_MOUSEMOTION: return HandleMouse(event.motion.which, TouchPhase::Moved, event.motion.x, event.motion.y);
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: return HandleMouseButton(event.button);
    case SDL_MOUSEWHEEL: return GetInput().ReportWheel({event.wheel.preciseX, event.wheel.preciseY});
    case SDL_FINGERDOWN: return HandleFinger(event.tfinger, TouchPhase::Began);
    case SDL_FINGERMOTION: return HandleFinger(event.tfinger, TouchPhase::Moved);
    case SDL_FINGERUP: return HandleFinger(event.tfinger, TouchPhase::Ended);
    case SDL_WINDOWEVENT: return HandleWindow(event.window);
    default: return;
    }
}

std::string GetClipboardText() {
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

void SetClipboardText(const std::string& text) {
    SDL_SetClipboardText(text.c_str());
}
