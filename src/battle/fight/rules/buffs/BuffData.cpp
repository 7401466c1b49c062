#include "battle/fight/rules/buffs/BuffData.h"

#include <cmath>

#include "battle/board/tables/GemData.h"
#include "battle/board/tables/GemModifierData.h"
#include "core/json/EnumReaders.h"
#include "core/text/QelLocalization.h"
#include "core/util/QelRandom.h"

namespace {

using enum BuffEffectType;

/// The kinds of buff. Each is written with "_Perc" or "_Abs" behind its stem, unless it names the one ending it has.
struct BuffKind {
    std::string_view stem;
    BuffEffectType effect;
    BuffType type = BuffType::Buff;
    GemType gem = GemType::None;
    GemModifier modifier = GemModifier::None;
    AbilityType move = AbilityType::None;
    std::optional<std::string_view> onlyEnding = {};

    bool IsNamed(std::string_view name) const {
        if (!name.starts_with(stem)) return false;
        const std::string_view ending = name.substr(stem.size());
        return onlyEnding ? ending == *onlyEnding : ending == "_Perc" || ending == "_Abs";
    }
};

constexpr BuffType debuff = BuffType::Debuff;
constexpr BuffKind buffKinds[] = {
    {"Gem_Dmg", GemDamage},
    {"ModGem_Dmg", GemDamage},
    {"Gem_Def", GemDamage, debuff},
    {.stem = "Gem_All_Dmg", .effect = GemDamage, .gem = GemType::Rainbow},
    {"Gem_All_Def", GemDamage, debuff, GemType::Rainbow},
    {"GemAndMove_Dmg", GemDamageAndMoveEffectImprove},
    {"GemAndMove_Def", GemDamageAndMoveEffectImprove, debuff},
    {.stem = "GemAndMove_All_Dmg", .effect = GemDamageAndMoveEffectImprove, .gem = GemType::Rainbow},
    {"GemAndMove_All_Def", GemDamageAndMoveEffectImprove, debuff, GemType::Rainbow},

    {"Move_Dmg", MoveEffectImprove},
    {"Move_Def", MoveEffectImprove, debuff},
    {.stem = "Move_Bonus_Dmg_Fshr", .effect = MoveEffectImprove, .move = AbilityType::Finisher},
    {.stem = "Move_Bonus_Def_Fshr", .effect = MoveEffectImprove, .type = debuff, .move = AbilityType::Finisher},
    {"Move_Heal", MoveHealImprove},
    {"Move_Steal", MoveStealImprove},
    {"Move_Steal_Def", MoveStealImprove, debuff},
    {"Move_Bleed", MoveBleedImprove},
    {"Move_Submission_Dmg", MoveSubmissionDamage},
    {"Move_Submission_Def", MoveSubmissionDamage, debuff},
    {"Move_Submission_Turn", MoveSubmissionTurn},

    {"Move_Generate", Generate},
    {"Move_Change", Generate},
    {"Move_Change_Random", GemColorChange_Random},
    {"Move_Generate_Area", GenerateArea},
    {"Move_Generate_Line", GenerateLine},
    {"Move_Destroy", GemDestroy},
    {"Move_Destroy_Rnd", GemDestroy},
    {"Move_Destroy_Area", GemDestroyArea},
    {"Move_Destroy_Line", GemDestroyLine},
    {"Move_Steal_Gem", MoveStealGemImprove},
    {.stem = "ModGem_Effect_Multi", .effect = GemEffectImprove, .modifier = GemModifier::Multiplier},
    {.stem = "ModGem_Effect_Strike", .effect = GemEffectImprove, .modifier = GemModifier::Strike},
    {.stem = "ModGem_Effect_Block", .effect = GemEffectImprove, .modifier = GemModifier::Block},
    {.stem = "ModGem_Effect_Heal", .effect = GemEffectImprove, .modifier = GemModifier::Heal},
    {.stem = "Gem_Drop_Rate", .effect = Droprate, .onlyEnding = ""},
    {.stem = "Gem_Board_Setup", .effect = StartDroprate, .onlyEnding = ""},

    {"Health", Health},
    {"Health_Opponent_Red", Health, debuff},
    {"Health_Regen", ChanceToRegainHealth},
    {.stem = "Move_Charge", .effect = Charge, .onlyEnding = "_Abs"},
    {.stem = "Move_StartCharge", .effect = StartCharge, .onlyEnding = "_Abs"},
    {.stem = "Move_Cost_Red", .effect = MoveCostReduce, .onlyEnding = "_Abs"},
    {.stem = "TagCounter", .effect = TagCounterReduce, .onlyEnding = "_Abs"},
    {.stem = "PinBar_Dmg", .effect = PinBarModifier, .onlyEnding = "_Abs"},
    {.stem = "PinBar_Def", .effect = PinBarModifier, .type = debuff, .onlyEnding = "_Abs"},
};

bool IsReduction(BuffEffectType effect) {
    return effect == MoveCostReduce || effect == TagCounterReduce;
}

/// "Fist, Star" for two colours; empty for none.
std::string NameColors(GemType colors) {
    if (colors == GemType::None) return "";
    if (colors == GemType::Rainbow) return QelLocalization::Get("!!GEM_ALL");
    const GemDataManager& gems = GemDataManager::Instance();
    if (const GemData* gem = gems.GetDataByGemType(colors)) return gem->DisplayName;
    std::string names;
    for (const GemType color : gemColors) {
        const GemData* gem = SharesFlag(colors, color) ? gems.GetDataByGemType(color) : nullptr;
        if (gem) names += (names.empty() ? "" : ", ") + gem->DisplayName;
    }
    return names;
}

std::string ToRoundedText(float number) {
    // The default rounding mode takes halves to the even neighbour.
    return std::to_string(std::llrint(number));
}

}  // namespace

void BuffData::SetRPSBuffData(float fraction, std::string desc, std::string descAI, std::string iconName) {
    *this = {};
    BuffID = "RPS";
    Source = BuffSource::RPS;
    Effect = GemDamage;
    Gem = GemType::Rainbow;
    Value = fraction;
    IconName = std::move(iconName);
    Desc = ReplaceDescription(std::move(desc));
    DescAI = ReplaceDescription(std::move(descAI));
}

void BuffData::RegisterBuffData(std::string_view kind) {
    Type = BuffType::Buff;
    ParamType = kind.find("_Perc") != std::string_view::npos ? BuffParamType::Percent : BuffParamType::Absolute;
    const auto found = std::ranges::find_if(buffKinds, [&](const BuffKind& known) { return known.IsNamed(kind); });
    if (found == std::end(buffKinds)) return;

    Effect = found->effect;
    Type = found->type;
    if (found->gem != GemType::None) Gem = found->gem;
    if (found->modifier != GemModifier::None) ModGemType = found->modifier;
    if (found->move != AbilityType::None) Move = found->move;
    if (Effect == Droprate || Effect == StartDroprate) ParamType = BuffParamType::Percent;
    if (IsReduction(Effect)) Value = -Value;
}

void BuffData::LoadValue2(std::string_view text) {
    if (text.empty()) return;
    // Each reading that fails clears its field, and the first that succeeds leaves the later fields alone.
    const auto read = [&]<class Enum>(Enum& field) {
        const std::optional<Enum> value = QZUtils::TryParseEnum<Enum>(text);
        field = value.value_or(Enum::None);
        return value.has_value();
    };
    if (!read(Gem) && !read(ModGemType) && !read(Move)) {
        const std::optional<float> number = QZUtils::TryParseInvariant<float>(text);
        Value2 = number.value_or(0);
        if (number) return;
    }
    Value2Strings.clear();
    for (std::string& entry : SplitTrimmed(text, ',')) {
        if (std::ranges::count(Value2Strings, entry) == 0) Value2Strings.push_back(std::move(entry));
    }
}

void BuffData::Load(std::string_view kind, float value, std::string_view value2) {
    Value = value;
    // A whole number would be read as a colour, but here it can only be the chance.
    if (kind.starts_with("Health_Regen_")) {
        Value2 = QZUtils::ParseInvariantDefault<float>(value2);
    } else {
        LoadValue2(value2);
    }
    RegisterBuffData(kind);
}

void BuffData::MergeBuffEffect(const BuffData& other) {
    Value += other.Value;
    Value2 += other.Value2;
}

bool BuffData::IsActive(const BuffFilter& filter) const {
    if (filter.secondly) return false;
    const bool fitsGem = SharesFlag(filter.gem, Gem);
    const bool fitsModifier = ModGemType != GemModifier::None && ModGemType == filter.modifier;
    const bool fitsMove = (Gem == GemType::None || SharesFlag(filter.moveColor, Gem)) &&
                          (Move == AbilityType::None || SharesFlag(filter.moveType, Move));
    switch (Effect) {
    case GemDamage:
    case Generate:
    case GemDestroy:
    case GenerateArea:
    case GenerateLine:
    case GemDestroyArea:
    case GemDestroyLine: return fitsGem || fitsModifier;
    case Charge:
    case StartCharge:
    case Droprate:
    case StartDroprate:
    case MoveCostReduce: return fitsGem;
    case MoveEffectImprove:
    case MoveSubmissionDamage:
    case MoveSubmissionTurn: return fitsMove;
    case GemEffectImprove:
    case MoveStealGemImprove: return fitsModifier;
    case GemDamageAndMoveEffectImprove: return Gem == GemType::Rainbow || fitsGem || fitsModifier || fitsMove;
    case ChanceToRegainHealth: return static_cast<float>(QelRandom::GetValue(0, 10000)) / 100 < Value2;
    case GemColorChange_Random:
    case Health:
    case MoveHealImprove:
    case MoveStealImprove:
    case MoveBleedImprove:
    case PinBarModifier:
    case TagCounterReduce: return true;
    default: return false;
    }
}

std::vector<std::string> BuffData::GetValue2List() const {
    return Value2Strings.empty() ? std::vector<std::string>(1) : Value2Strings;
}

std::string BuffData::ReplaceDescription(std::string text) const {
    const auto fill = [&](std::string_view token, std::string_view value) {
        text = ReplaceAll(std::move(text), token, value);
    };
    if (const std::string name = NameColors(Gem); !name.empty()) {
        for (const std::string_view token : {"<gem_type>", "<move_color>", "<val2>"}) fill(token, name);
    }
    // A buff on moves that names no colour counts for all.
    if (Gem == GemType::None) fill("<move_color>", QelLocalization::Get("!!GEM_ALL"));
    if (const GemModifierData* modifier = GemModifierDataManager::GetDataByModifier(ModGemType)) {
        fill("<gem_type>", modifier->DisplayName);
    }
    if (!Value2Strings.empty()) {
        std::string list = Value2Strings.front();
        for (size_t i = 1; i < Value2Strings.size(); ++i) list += ", " + Value2Strings[i];
        fill("<val2>", list);
    }
    const float scale = ParamType == BuffParamType::Percent ? 100 : 1;
    // The text of a reduction says in words that it takes away.
    fill("<val1>", ToRoundedText((IsReduction(Effect) ? -Value : Value) * scale));
    // A chance is in percent already.
    fill("<val2>", ToRoundedText(Effect == ChanceToRegainHealth ? Value2 : Value2 * scale));
    return text;
}
