#pragma once

#include <string>

#include "battle/board/rules/core/BoardChange.h"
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
    /// Its "picture" for that look.
    std::string GetPicture(const BoardLook& look) const;
    /// `pattern` with the look filled in: {hits} from 1 to "pictureHits", {charge} the eighths of its hits that it
    /// has taken, {color} or "none", or for several colours "none mixed with-red with-blue", {pose} or "usualPose" or
    /// "idle", {links} such as "up left", {parts} such as "red0 blue2".
    std::string GetPicture(const BoardLook& look, std::string pattern) const;
    /// How one of its "effects" looks and sounds; null when it does not say.
    const JsonObject* FindEffect(std::string_view effect) const;
    Weaknesses ReadWeaknesses() const;

protected:
    void ReadSize(std::string_view widthKey, std::string_view heightKey);
};
