/*
 * Turns a template's JSON keys into a picture name, weaknesses and a size, with a default for an
 * absent key. ReadSize stores its result in the template, while the other two read the keys again
 * at each call.
 */
#include "battle/board/level/BoardTemplate.h"

#include <algorithm>

#include "core/json/EnumReaders.h"

std::string BoardTemplate::GetPicture(const BoardLook& look) const {
    std::string picture = QZUtils::LoadString(keys, "picture", "");
    if (picture.find('{') == std::string::npos) return picture;

    // It is at least 1 because std::clamp needs an upper bound that is not below the lower one.
    // With a pictureHits of 3, a counter of 5 shows as 3 and a counter of 0 as 1.
    const int mostHits = std::max(QZUtils::LoadInt(keys, "pictureHits", 1), 1);
    picture = ReplaceAll(std::move(picture), "{hits}", std::to_string(std::clamp(look.counter, 1, mostHits)));
    picture = ReplaceAll(std::move(picture), "{color}", ToLower(GetEnumName(look.color)));
    picture = ReplaceAll(std::move(picture), "{links}", std::to_string(look.links));
    const std::string pose = look.pose ? look.pose : QZUtils::LoadString(keys, "usualPose", "idle");
    return ReplaceAll(std::move(picture), "{pose}", pose);
}

Weaknesses BoardTemplate::ReadWeaknesses() const {
    Weaknesses read;
    // The flag's own initial value is passed as the default, so an absent key leaves it as
    // Weaknesses set it.
    const auto readFlag = [&](std::string_view key, bool& flag) { flag = QZUtils::LoadBool(keys, key, flag); };
    readFlag("destroyedByPowerPieces", read.destroyedByPowerPieces);
    readFlag("destroyedByAdjacentMatch_Orthogonal", read.destroyedByAdjacentMatch_Orthogonal);
    readFlag("destroyedByAdjacentMatch_Diagonal", read.destroyedByAdjacentMatch_Diagonal);
    readFlag("destroyedByAbilities", read.destroyedByAbilities);
    readFlag("destroyedBySpaceRocket", read.destroyedBySpaceRocket);
    readFlag("destroyWhenAtBottom", read.destroyWhenAtBottom);
    read.adjacentMatchGemType = QZUtils::LoadEnum(keys, "adjacentMatchGemType", GemType::None);
    return read;
}

void BoardTemplate::ReadSize(std::string_view widthKey, std::string_view heightKey) {
    width = std::clamp(QZUtils::LoadInt(keys, widthKey, 1), 1, maxGridSize);
    height = std::clamp(QZUtils::LoadInt(keys, heightKey, 1), 1, maxGridSize);
    // The shape is built from the clamped sizes, so it must come after both.
    shape = CellSet::OfArea(0, 0, width, height);
}
