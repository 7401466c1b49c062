#pragma once

#include <string>

#include "battle/board/core/BoardChange.h"
#include "core/json/Json.h"

/// What templates of pieces and of tiles have in common. They are the entries of the files in `assets/board/`.
struct BoardTemplate {
    std::string name;
    /// Its place among the templates of its sort.
    int index = 0;
    /// All its keys, also those that only the view reads.
    JsonObject keys;
    int width = 1;
    int height = 1;
    /// The cells that it covers when it stands in the top left corner.
    CellSet shape;
    int points = 0;

    bool IsLarge() const { return width > 1 || height > 1; }
    /// Its "picture" with "{hits}", "{color}", "{pose}" and "{links}" filled in. The hits are kept between 1 and
    /// "pictureHits"; no colour is "none", the usual pose is "usualPose" or else "idle".
    std::string GetPicture(const BoardLook& look) const;
    Weaknesses ReadWeaknesses() const;

protected:
    void ReadSize(std::string_view widthKey, std::string_view heightKey);
};
