#pragma once

#include "ui/framework/layout/FieldNodes.h"
#include "ui/framework/layout/Gaps.h"

/// One node of an automatic layout, for a field or for an action that found no field.
struct Piece {
    Stem stem;
    Zone zone;
    /// With its `id` and its `on`.
    JsonObject node;
    /// The field's name, which the elements of a list share.
    std::string_view field;
    /// Its place in that list.
    std::optional<size_t> index;
    /// What a group, a plate or the tile of a record has taken in.
    std::vector<Piece> inner;

    std::string GetCaption() const;
    /// False also for a button that brings its own looks, which nothing may be put on.
    bool IsPlainPlate() const { return zone == Zone::Plate && !node.contains("use"); }
};

/// The first half of the automatic layout: makes a piece for each gap of a component, gives each action to the piece
/// of its stem, and moves texts and pictures into their groups. `AutoLayout` puts the pieces into a frame.
class Pieces {
public:
    explicit Pieces(Component& component);

    /// In the order of the `Describe` list, plates in that of their actions.
    std::vector<Piece> all;
    /// The values of the templates and sprites that were missing, by path.
    JsonObject settings;

private:
    void Add(const Gap& gap, std::vector<Piece>& pieces);
    void Bind(const Action& action);
    void AddPiecesFor(const Action& action);
};
