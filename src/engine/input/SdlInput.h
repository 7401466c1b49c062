#pragma once

#include <string>

union SDL_Event;

/// Reports an event of the window to `GetInput()`, if it is one of input.
void HandleSdlEvent(const SDL_Event& event);

/// The desktop's clipboard.
std::string GetClipboardText();
void SetClipboardText(const std::string& text);
