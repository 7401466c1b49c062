#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/Neighbour.h"

class SceneObject;

/// Tells the player where an item can be won, and takes them there.
class IItemFinder {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    /// Opens the popup that says where an item is found. It has a tab for each of `relatedIds`.
    virtual void OpenFindPopup(std::string_view /*itemId*/, const std::vector<std::string>& /*relatedIds*/) {}
    /// Puts links to the places where an item is found below `parent`.
    virtual void ListPlacesToFind(std::string_view /*itemId*/, SceneObject& /*parent*/) {}
};
