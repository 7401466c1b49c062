#pragma once

#include <span>
#include <string>
#include <vector>

#include "battle/fight/rules/buffs/BuffTypes.h"

class BoostItem;
class EraAndStableData;
class TrainerData;
class WeaponEffectData;
class WeaponItem;

/// One change to one battle value that a wrestler carries: from a boost, a link, gear, a weapon, a trainer or the
/// colour advantage. `BuffMath.h` applies lists of them to values.
class BuffData {
public:
    /// A text for the player's side and one for the computer's.
    struct Descriptions {
        std::string player;
        std::string enemy;
    };

    /// The id of the row that it comes from; empty for a link.
    std::string BuffID;
    BuffType Type = BuffType::Buff;
    BuffParamType ParamType = BuffParamType::Percent;
    BuffEffectType Effect = BuffEffectType::None;
    BuffSource Source = BuffSource::None;
    TrainerType trainerType = TrainerType::Both;

    // These limit the buff to some colours, one gem modifier or some kinds of move.
    GemType Gem = GemType::None;
    GemModifier ModGemType = GemModifier::None;
    AbilityType Move = AbilityType::None;

    /// A fraction for a percent buff, else an amount.
    float Value = 0;
    /// Of `ChanceToRegainHealth`: the chance, in percent.
    float Value2 = 0;
    /// The second column's distinct entries, unless that holds a plain number.
    std::vector<std::string> Value2Strings;

    std::string Desc;
    std::string DescAI;
    /// The picture's path; of a trainer's buff, the trainer's portrait.
    std::string IconName;
    int MinTalent = 0;
    /// The stars to show beside it; 0 for none.
    int TrainerRarity = 0;

    BuffData() = default;
    explicit BuffData(const BoostItem& boost);
    /// The bonus of a link, from the link's row.
    explicit BuffData(const EraAndStableData& link);
    explicit BuffData(const TrainerData& trainer);
    BuffData(const WeaponItem& weapon, const WeaponEffectData& effect, int variantNo);

    /// Makes this the colour advantage, which adds `fraction` to the damage of all gems.
    void SetRPSBuffData(float fraction, std::string desc, std::string descAI, std::string iconName);
    /// Sets the effect from a buff kind such as "Gem_Dmg_Perc". Kinds that reduce something negate `Value`.
    void RegisterBuffData(std::string_view kind);
    /// Reads the second column: colours, a gem modifier, kinds of move, a fraction, or else a list of keys.
    void LoadValue2(std::string_view text);
    void MergeBuffEffect(const BuffData& other);

    /// Whether it counts for a value from this origin. `ChanceToRegainHealth` rolls anew at every call.
    bool IsActive(const BuffFilter& filter) const;
    /// `Value2Strings`, or one empty text.
    std::vector<std::string> GetValue2List() const;

    /// Fills in <val1>, <val2>, <gem_type> and <move_color>.
    std::string ReplaceDescription(std::string text) const;
    /// Describes a weapon's buff at another level of the weapon, with the values that change in `color`.
    std::string GetPreviewDescription(const WeaponItem& weapon, int newLevel, std::string_view color,
                                      std::string_view kind) const;
    /// Describes a link's bonus. Both texts are empty for a link that gives no buff.
    static Descriptions GetBuffDescription(const EraAndStableData& link);

private:
    void Load(std::string_view kind, float value, std::string_view value2);
    void Describe(std::string_view kind);
};

using BuffSpan = std::span<const BuffData>;
