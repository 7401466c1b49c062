#include "engine/input/SdlInput.h"

#include <SDL2/SDL_events.h>

#include "engine/graphics/Display.h"
#include "support/PlayTest.h"

using SdlInputTest = PlayTest;

TEST_F(SdlInputTest, AClickAndKeysOfTheWindowReachAField) {
    Show(R"({"input": "", "anchor": "top"})");
    const Int2 point(Display::ScreenToWindowPoint({320, 1110}));
    const auto click = [&](Uint32 type, Uint8 state) {
        HandleSdlEvent({.button{.type = type, .button = SDL_BUTTON_LEFT, .state = state, .x = point.x, .y = point.y}});
    };
    const auto strike = [](SDL_Keycode code, Uint16 modifiers) {
        HandleSdlEvent({.key{.type = SDL_KEYDOWN, .state = SDL_PRESSED, .keysym{.sym = code, .mod = modifiers}}});
    };
    const auto type = [] { HandleSdlEvent({.text{SDL_TEXTINPUT, 0, 0, "ab"}}); };
    click(SDL_MOUSEBUTTONDOWN, SDL_PRESSED);
    click(SDL_MOUSEBUTTONUP, SDL_RELEASED);
    RunFrames(2);

    type();
    strike(SDLK_a, KMOD_NONE);
    type();
    Play("frames 1 \n expect text input abab");
    strike(SDLK_a, KMOD_LCTRL);
    type();
    strike(SDLK_BACKSPACE, KMOD_NONE);
    Play("frames 1 \n expect text input a");
}
