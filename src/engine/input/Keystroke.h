#pragma once

#include <string>

#include "engine/base/EnumNames.h"

/// The keys that the game tells apart. `Back` is the device's back key and a keyboard's escape key.
enum class Key {
    None,
    Back,
    Enter,
    Tab,
    Space,
    Backspace,
    Delete,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    SelectAll,
    Copy,
    Cut,
    Paste
};

ENUM_NAMES(Key, Back, Enter, Tab, Space, Backspace, Delete, Left, Right, Up, Down, Home, End, SelectAll, Copy, Cut,
           Paste);

/// A key that went down or repeats, or a piece of typed text.
struct Keystroke {
    Key key = Key::None;
    bool shift = false;
    std::string text;
};
