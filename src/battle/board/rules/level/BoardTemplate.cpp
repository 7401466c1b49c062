#include "battle/board/rules/level/BoardTemplate.h"

#include <algorithm>

#include "core/json/EnumReaders.h"

namespace {

constexpr int chargeSteps = 8;

int GetCharge(const BoardLook& look) {
    if (look.startingCounter < 1) return chargeSteps;
    return static_cast<int>(chargeSteps * int64_t{look.startingCounter - look.counter} / look.startingCounter);
}

std::string NameColor(GemType color) {
    if (color == GemType::None || IsColoredGem(color)) return ToLower(GetEnumName(color));
    std::string names = "none mixed";
    for (const GemType part : gemColors) {
        if (DoBlockColorsMatch(color, part)) names += " with-" + ToLower(GetEnumName(part));
    }
    return names;
}

std::string NameLinks(const BoardLook& look) {
    const auto name = [&](BoardLook::Link link, const char* word) { return look.links & link ? word : ""; };
    return fmt::format("{}{}{}{}", name(BoardLook::Up, "up "), name(BoardLook::Down, "down "),
                       name(BoardLook::Left, "left "), name(BoardLook::Right, "right "));
}

std::string NameParts(const BoardLook& look) {
    std::string names;
    for (size_t place = 0; place < look.partColors.size(); ++place) {
        const GemType color{look.partColors[place]};
        if (color != GemType::None) names += fmt::format("{}{} ", ToLower(GetEnumName(color)), place);
    }
    return names;
}

}  // namespace

std::string BoardTemplate::GetPicture(const BoardLook& look) const {
    return GetPicture(look, QZUtils::LoadString(keys, "picture", ""));
}

std::string BoardTemplate::GetPicture(const BoardLook& look, std::string pattern) const {
    if (pattern.find('{') == std::string::npos) return pattern;

    const auto fillIn = [&](std::string_view name, const std::string& value) {
        pattern = ReplaceAll(std::move(pattern), name, value);
    };
    const int mostHits = std::max(QZUtils::LoadInt(keys, "pictureHits", 1), 1);
    fillIn("{hits}", std::to_string(std::clamp(look.counter, 1, mostHits)));
    fillIn("{charge}", std::to_string(GetCharge(look)));
    fillIn("{color}", NameColor(look.color));
    fillIn("{pose}", look.pose ? look.pose : QZUtils::LoadString(keys, "usualPose", "idle"));
    fillIn("{links}", NameLinks(look));
    fillIn("{parts}", NameParts(look));
    return pattern;
}

const JsonObject* BoardTemplate::FindEffect(std::string_view effect) const {
    const JsonObject* effects = QZUtils::TryLoadDict(keys, "effects");
    return effects ? QZUtils::TryLoadDict(*effects, effect) : nullptr;
}

Weaknesses BoardTemplate::ReadWeaknesses() const {
    Weaknesses read;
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
    shape = CellSet::OfArea(0, 0, width, height);
}
