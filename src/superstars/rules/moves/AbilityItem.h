#pragma once

#include <functional>

#include "battle/fight/rules/buffs/BuffData.h"
#include "battle/rules/tables/AbilityData.h"

class CombatantBuffs;
class WrestlerItem;

/// Whether other buffs would raise or lower the values of a move. The values are flags.
enum class AbilityPreviewState { NO_CHANGE = 0, UP = 1, DOWN = 2, BOTH = 3 };

/// A move, a passive or a consumable's effect at a level. It turns the ranges of its row into the values at that
/// level and writes its description. It is a plain value; without a row, all its values are 0 and its texts empty.
class AbilityItem {
public:
    /// Two lists of buffs to compare a move under, and the colours for values that rise and fall.
    struct BuffComparison {
        BuffSpan buffsNow;
        BuffSpan buffsNew;
        std::string_view upColor = "#00FF00FF";
        std::string_view downColor = "#FF0000FF";
        /// An unchanged value counts as raised when the new buffs change the damage of the move's gems.
        bool checkLose = false;
    };
    struct Preview {
        std::string text;
        AbilityPreviewState state = AbilityPreviewState::NO_CHANGE;
    };

    /// No move is upgraded beyond this, whatever its row says.
    static constexpr int levelCap = 10;

    const AbilityData* Form = nullptr;
    bool isPassive = false;
    bool isConsumable = false;
    /// The level that is saved. `AbilityLevel` adds the battle's bonus to it.
    int storedLevel = 1;
    /// How much the computer favours this move in a loadout.
    int AbilityPriority = -1;
    /// The variant of the trigger script.
    int VariantNo = 0;
    /// In a battle, gives the extra levels of the moves of a colour.
    std::function<int(GemType)> getAbilityLevelBonusCallback;

    AbilityItem() = default;
    explicit AbilityItem(const AbilityData* form, bool isPassive = false, bool isConsumable = false);
    /// Looks the row up in the table of passives or of moves.
    explicit AbilityItem(std::string_view abilityID, bool isPassive = false);

    /// Reads "ID" and "Level".
    static AbilityItem Deserialize(const JsonObject& record, bool isPassive = false);
    void SaveToDict(JsonObject& record) const;

    AbilityType Type() const;
    /// Null unless it is a passive.
    const PassiveAbilityData* GetPassiveForm() const;
    /// Whether it is a passive that runs at the start or the end of turns.
    bool isPassiveDuringTurn() const;
    /// "Slam_3Star" becomes "Slam_5Star".
    static std::string GetAbilityIdWithRarity(std::string id, int rarity);

    // Levels. A growth is 0 at the first level and 1 at the row's last.
    int AbilityLevel() const;
    bool IsAtMaxLevel() const { return AbilityLevel() == levelCap; }
    static float GetLevelGrowth(int level, int maxLevel);
    float LevelGrowth() const;
    float NextLevelGrowth() const;
    /// Whether there is a next level, it is unlocked for the wrestler, and his owner can pay for it.
    bool isUpgradeAvailable(const WrestlerItem& wrestler) const;

    // Values at the level. A negative `growth` stands for the move's own.
    /// 1 without a row.
    int Cost1() const;
    int CoolDown() const;
    int Damage() const;
    int NextLevelDamage() const;
    int TalentScoreAbility() const;
    int CalcDamage(const TriggerScriptData& script, float growth = -1) const;
    /// Value 1 to 6, or for 0 the damage. A value that the script marks as damage passes through the buffs `inBattle`.
    int GetTriggerVal(int number, const TriggerScriptData& script, float growth = -1,
                      const CombatantBuffs* inBattle = nullptr) const;

    // Descriptions; docs/content/moves.md lists their tokens. With `inBattle`, damage is shown as it would be dealt.
    /// `includeTimingInfo` adds when a passive runs and the cooldown, unless the text names them itself.
    std::string GetUnparsedDescription(bool includeTimingInfo = true) const;
    std::string GetParsedDescription(const CombatantBuffs* inBattle = nullptr) const;
    std::string GetParsedInstructions(const CombatantBuffs* inBattle = nullptr) const;
    /// Fills in a text or a text key with the values of `script`, or else of the move's own.
    std::string ReplaceTokens(std::string_view input, const TriggerScriptData* script = nullptr,
                              const CombatantBuffs* inBattle = nullptr) const;

    /// The description at `newLevel`, with the values that have grown since `oldLevel` in `color`.
    std::string GetParsedDescription(int oldLevel, int newLevel, std::string_view color) const;

    /// The description under the new buffs, with each value in the colour of its change.
    Preview GetParsedPreviewDescription(const BuffComparison& comparison) const;
    Preview ReplaceTokens(std::string_view input, const BuffComparison& comparison, bool showUpgrade = false) const;

    /// The description after `buffs`. `showUpgrade` adds the next level's value behind each that grows.
    std::string GetParsedPreviewDescriptionR15(BuffSpan buffs, bool showUpgrade) const;
    std::string GetParsedInstructions15(BuffSpan buffs, const CombatantBuffs* inBattle = nullptr) const;
    std::string ReplaceTokensR15(std::string_view input, BuffSpan buffs, bool showUpgrade,
                                 const CombatantBuffs* inBattle = nullptr) const;

private:
    const TriggerScriptData* GetScript() const { return Form ? Form->triggerScriptData : nullptr; }
};
