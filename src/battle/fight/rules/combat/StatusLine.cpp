/*
 * Turns a plain copy of a running effect into localised texts and an icon path. The name of the
 * enum value is the key of the table row, and name, description and icon are read from that row on
 * each call. The two gem boost kinds go another way: their name is their filled description, and
 * their one-line text is built from two keys of its own, with the colour wrapped in markup.
 */
#include "battle/fight/rules/combat/StatusLine.h"

#include <fmt/core.h>

#include "battle/board/tables/GemData.h"
#include "battle/fight/rules/tables/StatusEffectData.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"

namespace {

// A kind without a row gives null, so each caller tests the result before reading it.
const StatusEffectData* FindRow(StatusEffectType type) {
    return StatusEffectDataManager::Instance().GetData(GetEnumName(type), AllowNull);
}

bool IsBoost(StatusEffectType type) {
    using enum StatusEffectType;
    return type == GemDamageBoost || type == GemDamageReduce;
}

std::string GetColorName(GemType color) {
    const GemData* gem = GemDataManager::Instance().GetDataByGemType(color);
    // A colour without a row, or one that is not a coloured gem, reads as the text for all
    // colours.
    return gem && IsColoredGem(color) ? gem->DisplayName : QelLocalization::Get("!!BATTLE_STATUS_ALL_COLORS");
}

}  // namespace

bool StatusLine::IsPositive() const {
    using enum StatusEffectType;
    return type == Heal || type == GemDamageBoost || type == Taunt || type == Stealth;
}

std::string StatusLine::GetName() const {
    const StatusEffectData* row = FindRow(type);
    if (!row) return std::string(GetEnumName(type));
    return IsBoost(type) ? GetDescription() : QelLocalization::Get(row->Name);
}

std::string StatusLine::GetDescription() const {
    const StatusEffectData* row = FindRow(type);
    if (!row) return {};
    // The values are the same for every kind: an amount of 5 goes in both as a percentage text and
    // as `hp`.
    return FillText(row->Description, {FillText("!!PERCENT", {amount}), GetColorName(color), {"hp", amount}});
}

std::string StatusLine::GetIconPath() const {
    const StatusEffectData* row = FindRow(type);
    return row ? row->IconPath : "";
}

std::string StatusLine::GetTurnsLeftText() const {
    // An effect that has counted down to 0 lasts until the end of this turn.
    if (turnsLeft < 2) return QelLocalization::Get("!!BATTLE_STATUS_ONE_TURN");
    return FillText("!!BATTLE_STATUS_TURNS", {turnsLeft});
}

std::string StatusLine::GetDisplayText(std::string_view colorCode) const {
    if (!IsBoost(type)) return GetName() + " " + GetTurnsLeftText();
    const std::string colored = fmt::format("<color=#{}>{}!</color>", colorCode, GetColorName(color));
    // Only the two boost kinds get this far, so the sign alone tells boost from reduction.
    const char* key = IsPositive() ? "!!BATTLE_STATUS_GEM_DAM_BOOST" : "!!BATTLE_STATUS_GEM_DAM_REDUCE";
    return FillText(key, {FillText("!!PERCENT", {amount}), colored}) + " " + GetTurnsLeftText();
}
