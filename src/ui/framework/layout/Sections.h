#pragma once

#include "ui/framework/layout/Pieces.h"

/// Pieces as finished nodes, sorted into the parts of a frame.
struct Sections {
    /// The width that the foot bar has decides that of its plates. Only a bar that `leads` has a gold one.
    Sections(std::vector<Piece> pieces, float width, bool leads);

    /// The plates as one node; the gold one comes last.
    JsonObject MakeFootBar() const;
    /// The lists as one node named "Room", in which a tab bar also shows its screens. It still needs a height.
    JsonObject MakeRoom() const;
    /// Adds the unseen nodes, if there are any, as one that covers its parent.
    void AddUnseenTo(JsonArray& children) const;
    /// Gives `node` the look, the size and the content of a paper tile. One with nothing to show gets no size.
    static void FillTile(JsonObject& node, std::vector<Piece> pieces);

    JsonArray tabs;
    JsonArray column;
    JsonArray lists;
    JsonArray plates;
    JsonArray unseen;
};
