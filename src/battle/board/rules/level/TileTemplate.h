#pragma once

#include <memory>

#include "battle/board/rules/level/BoardTemplate.h"

class Tile;

/// One kind of tile: what it forbids while it is intact, and the model of which every such tile is a copy. One that
/// is larger than a cell is a group; its cells can have tiles of their own.
struct TileTemplate : BoardTemplate {
    struct Class {
        std::unique_ptr<Tile> (*create)();
        std::unique_ptr<Tile> (*copy)(const Tile&);
    };

    /// Its gem joins no match, and its obstacle takes no hit.
    bool forbidsMatching = false;
    /// Its piece does not fall and cannot be swapped.
    bool forbidsMoving = false;
    /// Its cell gets no new piece after the first fill, and its obstacle brings forth none.
    bool forbidsSpawning = false;
    /// Nothing destroys its piece.
    bool forbidsDestroying = false;
    Class tileClass{};
    std::shared_ptr<Tile> model;

    /// Reads `keys` and makes a blank model. Throws for a bad value or an unknown class.
    void Read();

    template <class SomeTile>
    static Class Describe() {
        return {[]() -> std::unique_ptr<Tile> { return std::make_unique<SomeTile>(); },
                [](const Tile& original) -> std::unique_ptr<Tile> {
                    return std::make_unique<SomeTile>(static_cast<const SomeTile&>(original));
                }};
    }
    template <class SomeTile>
    static bool Register(std::string_view className) {
        return Register(className, Describe<SomeTile>());
    }

private:
    static bool Register(std::string_view className, Class tileClass);
};
