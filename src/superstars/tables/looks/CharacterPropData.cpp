/*
 * Reads the prop table into typed records and answers which props go with a move's animator
 * trigger or with a strike's tier and variation. Both queries check the target type first, so a
 * row whose type stays at None matches neither of them, whatever its other columns hold.
 */
#include "superstars/tables/looks/CharacterPropData.h"

#include "core/json/EnumReaders.h"
#include "core/util/Strings.h"
#include "engine/base/ParseNumber.h"

TABLE(CharacterPropDataManager);

namespace {

/// Anything but three numbers between commas is the zero vector.
Vec3 LoadVector(const JsonObject& row, std::string_view key) {
    const std::string text = QZUtils::LoadString(row, key, "");
    const auto parts = Split(text, ',');
    // A text with two or four parts gives the zero vector as a whole, while a part that is no
    // number becomes 0 by itself: "1, x, 3" gives (1, 0, 3).
    if (parts.size() != 3) return Vec3(0);
    const auto read = [&](size_t index) { return ParseNumber<float>(Trim(parts[index])).value_or(0); };
    return {read(0), read(1), read(2)};
}

}  // namespace

void CharacterPropData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID", "");
    // The leading `::` is needed because the member of the same name hides the enum inside this
    // class.
    PropTargetType = QZUtils::LoadEnum(row, "PropTargetType", ::PropTargetType::None);
    PropTargetName = QZUtils::LoadString(row, "PropTargetName", "");
    StrikeTier = QZUtils::LoadInt(row, "StrikeTier", 0);
    Variation = QZUtils::LoadInt(row, "Variation", 0);
    Character_SS_ID = QZUtils::LoadString(row, "Character_SS_ID", "");
    Template = QZUtils::LoadString(row, "Prefab", "");
    PlayerToAttachProp = QZUtils::LoadString(row, "Player", "A");
    BoneToAttach = QZUtils::LoadString(row, "BoneToAttach", "");
    Position = LoadVector(row, "Position");
    Rotation = LoadVector(row, "Rotation");
    MeshToHide = QZUtils::LoadString(row, "MeshToHide", "");
    // Just the exact text "Y" turns a flag on, so a missing column or a lower-case "y" means
    // false.
    NeedTrigger = QZUtils::LoadString(row, "NeedTrigger", "") == "Y";
    PreTurnedOn = QZUtils::LoadString(row, "PreTurnedOn", "") == "Y";
}

std::vector<const CharacterPropData*> CharacterPropDataManager::GetAbilityProps(std::string_view animTrigger) const {
    return FindAll([&](const CharacterPropData& prop) {
        return prop.PropTargetType == PropTargetType::Ability && prop.PropTargetName == animTrigger;
    });
}

std::vector<const CharacterPropData*> CharacterPropDataManager::GetStrikeProps(int tier, int variation) const {
    return FindAll([&](const CharacterPropData& prop) {
        return prop.PropTargetType == PropTargetType::Strike && prop.StrikeTier == tier && prop.Variation == variation;
    });
}
