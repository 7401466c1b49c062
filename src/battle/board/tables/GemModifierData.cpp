/*
 * Reads the gem modifier rows, tells which player a modifier acts on, and builds its picture path
 * and description. Ownership rests on `AffectsPlayer`, which `GetTexturePath` asks from the view
 * of player 0. `ParseDescription` first fills in the plain tokens from the piece, then expands the
 * script macros, and both turn values into text through `ConvertToString`. That looks up display
 * names in the gem and modifier tables, so these must be loaded by then.
 */
#include "battle/board/tables/GemModifierData.h"

#include <fmt/core.h>

#include "battle/board/rules/core/PZGameBlock.h"
#include "battle/board/tables/GemData.h"
#include "core/json/EnumReaders.h"
#include "core/text/QelLocalization.h"

TABLE(GemModifierDataManager);

namespace {

// Any other index, such as a negative one, means that there is no owner.
bool IsPlayer(int index) {
    return index == 0 || index == 1;
}

bool IsSet(const BoxedValue& value) {
    return !std::holds_alternative<std::monostate>(value);
}

// "val3" splits into the stem "val" and the digit 3; "val6" and a bare "val" are refused. An empty
// name is harmless: the length wraps round to the largest value and `substr` clips it.
bool IsScriptValueName(std::string_view name) {
    const bool isNumbered = !name.empty() && name.back() >= '1' && name.back() <= '5';
    const std::string_view stem = name.substr(0, name.size() - 1);
    return name == "Description" ||
           (isNumbered && (stem == "TriggerMinVal" || stem == "TriggerMaxVal" || stem == "val"));
}

// For "GemModifierParam1, val2" the text of the first parameter names the script, and the reader
// is asked for its "val2". Mistakes in the arguments come back as text that shows up in the
// description; without a reader the macro becomes empty.
std::string ExpandScriptMacro(std::string_view arguments, const AppliedModifier& modifier,
                              const GemModifierData::TriggerScriptReader& readScript) {
    const auto error = [](std::string_view what) { return fmt::format("[GetTriggerScriptParam error - {}]", what); };
    const std::vector<std::string> parts = SplitTrimmed(arguments, ',');
    if (parts.size() < 2) return error("too few parameters (requires 2)");
    if (parts.size() > 2) return error("too many parameters (requires 2)");
    const bool isFirst = parts[0] == "GemModifierParam1";
    if (!isFirst && parts[0] != "GemModifierParam2") return error("invalid parameter 1: " + parts[0]);
    if (!IsScriptValueName(parts[1])) return error("invalid parameter 2: " + parts[1]);
    const std::string scriptName = GemModifierData::ConvertToString(isFirst ? modifier.param1 : modifier.param2);
    return readScript ? readScript(scriptName, parts[1]) : "";
}

}  // namespace

void GemModifierData::Populate(const JsonObject& row) {
    // The same key is kept as text and as an enum value, because `GetDataByModifier` finds the row
    // by the enum's name.
    ID = QZUtils::LoadString(row, "GemModifierID");
    gemModifier = QZUtils::LoadEnum<GemModifier>(row, "GemModifierID");
    DisplayName = QZUtils::LoadLocalizedString(row, "GemDisplayName", "");
    ValidGemIDs = SplitTrimmed(QZUtils::LoadString(row, "ValidGemIDs", ""), ',');
    std::erase(ValidGemIDs, "");
    // `IsValidGemID` does a binary search, which needs this order.
    std::ranges::sort(ValidGemIDs);
    TexturePath1 = "UI/" + QZUtils::LoadString(row, "Texture1", "");
    TexturePath2 = "UI/" + QZUtils::LoadString(row, "Texture2", "");
    affectedPlayer = QZUtils::LoadEnum(row, "AffectedPlayer", AffectedPlayer::Both);
    AIPriority_AffectsSelf = QZUtils::LoadInt(row, "AIPriority_AffectsSelf", 0);
    AIPriority_AffectsOpponent = QZUtils::LoadInt(row, "AIPriority_AffectsOpponent", 0);
    Description_AffectsSelf = QZUtils::LoadLocalizedString(row, "Description_AffectsSelf", "");
    Description_AffectsOpponent = QZUtils::LoadLocalizedString(row, "Description_AffectsOpponent", "");
}

// Without an owner only `Both` acts on anyone. For an `Opponent` modifier owned by player 1,
// player 0 is not the owner and the kind is not `Owner`; the two sides agree, so it acts on player
// 0.
bool GemModifierData::AffectsPlayer(int playerIndex, int ownerPlayerIndex) const {
    if (!IsPlayer(playerIndex)) return false;
    if (!IsPlayer(ownerPlayerIndex)) return affectedPlayer == AffectedPlayer::Both;
    return !HasOwnership() || (playerIndex == ownerPlayerIndex) == (affectedPlayer == AffectedPlayer::Owner);
}

// `Custom` counts as unowned, so with a valid owner it acts on both players.
bool GemModifierData::HasOwnership() const {
    return affectedPlayer == AffectedPlayer::Owner || affectedPlayer == AffectedPlayer::Opponent;
}

std::optional<std::string> GemModifierData::GetTexturePath(int ownerPlayerIndex, int multiplier) const {
    // A `Custom` modifier has a picture only when player 0 owns it, and then it is the first one.
    if (affectedPlayer == AffectedPlayer::Custom && ownerPlayerIndex != 0) return std::nullopt;
    if (HasOwnership() && !IsPlayer(ownerPlayerIndex)) return std::nullopt;
    const std::string& path = AffectsPlayer(0, ownerPlayerIndex) ? TexturePath1 : TexturePath2;
    return ReplaceAll(path, "<multiplier>", std::to_string(multiplier));
}

bool GemModifierData::IsValidGemID(std::string_view gemID) const {
    return std::binary_search(ValidGemIDs.begin(), ValidGemIDs.end(), gemID);
}

bool GemModifierData::IsValidGemType(GemType gemType) const {
    const GemData* gem = GemDataManager::Instance().GetDataByGemType(gemType);
    return gem && IsValidGemID(gem->ID);
}

std::string GemModifierData::ParseDescription(const PZGameBlock& block, std::string description,
                                              const TriggerScriptReader& readScript) {
    if (!block.GetModifier() || block.ownerPlayerIndex < 0) return description;
    const AppliedModifier& modifier = *block.GetModifier();
    const auto fillIn = [&](std::string_view token, const BoxedValue& value) {
        // A token whose value is unset stays in the text as it is.
        if (IsSet(value)) description = ReplaceAll(std::move(description), token, ConvertToString(value));
    };
    fillIn("<GemModifierParam1>", modifier.param1);
    fillIn("<GemModifierParam2>", modifier.param2);
    fillIn("<InterpolatedParams>", modifier.param2);
    fillIn("<Counter>", block.counter);

    constexpr std::string_view opening = "<GetTriggerScriptParam(";
    constexpr std::string_view closing = ")>";
    // The macros name their parameter without angle brackets, so the replacements above don't
    // touch them.
    for (size_t start = description.find(opening); start != std::string::npos;
         start = description.find(opening, start)) {
        const size_t inner = start + opening.size();
        const size_t end = description.find(closing, inner);
        // A macro that is never closed stays as written, with all that follows it.
        if (end == std::string::npos) break;
        const std::string value = ExpandScriptMacro(description.substr(inner, end - inner), modifier, readScript);
        description.replace(start, end + closing.size() - start, value);
        // Skips the inserted text, so a value that itself contains a macro is not expanded again
        // and can't keep the loop going.
        start += value.size();
    }
    return description;
}

// `negate` acts on numbers and flags only. An unset value gives an empty text, and a modifier or
// gem without a row gives its enum name.
std::string GemModifierData::ConvertToString(const BoxedValue& value, bool negate) {
    if (const auto* modifier = std::get_if<GemModifier>(&value)) {
        const GemModifierData* row = GemModifierDataManager::GetDataByModifier(*modifier);
        return row ? row->DisplayName : std::string(GetEnumName(*modifier));
    }
    if (const auto* gemType = std::get_if<GemType>(&value)) {
        const GemData* row = GemDataManager::Instance().GetDataByGemType(*gemType);
        return row ? row->DisplayName : std::string(GetEnumName(*gemType));
    }
    // Widened first, because the lowest int, -2147483648, has no positive counterpart in 32 bits.
    if (const auto* number = std::get_if<int>(&value)) return std::to_string(negate ? -int64_t{*number} : *number);
    if (const auto* number = std::get_if<float>(&value)) return fmt::format("{}", negate ? -*number : *number);
    if (const auto* flag = std::get_if<bool>(&value)) return *flag != negate ? "True" : "False";
    return IsSet(value) ? std::get<std::string>(value) : "";
}

GemModifierDataManager::GemModifierDataManager() : DataManager("db_GemModifier.json") {
    // `IsValidGemType` and `ConvertToString` need the gem rows.
    AddDependency(GemDataManager::Instance());
}

const GemModifierData* GemModifierDataManager::GetDataByModifier(GemModifier modifier) {
    return Instance().GetData(GetEnumName(modifier), AllowNull);
}
