#pragma once

#include <optional>

#include "core/json/Json.h"
#include "ui/framework/layout/Stem.h"

/// Where in an automatic layout a node goes.
enum class Zone {
    /// A line of the column.
    Text,
    /// Side by side with its neighbours in the column.
    Picture,
    /// Like a picture, but it can take a click.
    Tile,
    /// A column in the column, which takes in the texts and pictures of its stem.
    Group,
    /// A line of the column that calls an action when its value changes.
    Control,
    /// A button of the foot bar.
    Plate,
    /// Above the column.
    Tabs,
    /// In the height that the column leaves.
    List,
    /// At the centre, outside the layout.
    Unseen
};

struct FieldNode {
    Zone zone;
    JsonObject json;
};

/// What "auto-layout.json" gives a link to this class that has such a name. Empty for a class without a row.
std::optional<FieldNode> FindFieldNode(std::string_view className, const Stem& name);
