#pragma once

#include <set>
#include <string>

/// While one lives, it notes each key that this thread's field readers ask for, whether or not the key is there.
class KeyLookups {
public:
    KeyLookups();
    KeyLookups(const KeyLookups&) = delete;
    ~KeyLookups();

    std::set<std::string> keys;
};
