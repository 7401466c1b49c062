#pragma once

#include "superstars/rules/IWrestlerOwner.h"
#include "superstars/rules/Trainer.h"
#include "superstars/rules/WrestlerHealth.h"
#include "superstars/rules/WrestlerMoves.h"
#include "superstars/rules/WrestlerStats.h"

class SkinData;
class SkinVisualData;
struct UnlockSubject;

/// One wrestler as the game and the server hold it: in a roster, as an opponent or in a preview. The fields are what
/// is stored. Level, stats, talent and present health are functions of them, and are never out of date.
///
/// Gear slots are in WrestlerGear.h, requirements and class texts in WrestlerClass.h, trainers' buffs in
/// TrainerBuffs.h, and opponents and bots are built in Opponents.h.
class WrestlerItem {
public:
    /// A move that a group has at some rarity.
    struct AbilityResult {
        AbilityPtr ability;
        /// A wrestler of the higher form that brings the move. It is null for a move that is `unlocked`.
        WrestlerPtr wrestler;
        bool unlocked = false;
        int unlock_rarity = 0;
    };

    /// The wrestler at the present rarity. This is never null.
    const WrestlerData* Form = nullptr;
    std::string UniqueId = "0";
    /// The rarity at which the player first got the wrestler.
    int StartedRarity = 1;
    int UnlockOrder = 0;

    int Xp = 0;
    /// The gear tier that the wrestler works on, counted from 1, and which of its slots are filled.
    int GearLevel = 1;
    FilledGearSlots GearSlotState;
    /// Asking about health may store what time has done to it.
    mutable WrestlerHealth health;
    WrestlerMoves moves;

    /// There is one entry for each trainer slot, or none at all.
    std::vector<std::optional<Trainer>> Trainers;
    /// The first weapon is the equipped one.
    std::vector<WeaponPtr> WeaponSet;
    std::vector<std::string> acquiredSkinIDs;
    /// This is null when the group has no default look.
    const SkinVisualData* EquipedSkinVisual = nullptr;

    bool Favorite = false;
    bool InFightCard = false;
    bool InFactionFeud = false;
    /// The server has locked the look without a booking that would explain it.
    bool isLookLocked = false;
    /// No player's rank limits the level of a bot.
    bool IsBot = false;
    int AILevel = 0;
    /// Screens keep these marks here.
    bool IsComingSoon = false;
    bool IsChecked = false;
    bool HasRPSAdvantage = false;

    /// Makes a wrestler at level 1 and full health, whom nobody owns yet.
    explicit WrestlerItem(const WrestlerData& form, int aiLevel = 0);
    // These two throw `std::invalid_argument` for an id without a row.
    explicit WrestlerItem(std::string_view wrestlerID, int aiLevel = 0);
    /// Reads a record. Without an owner the wrestler is another player's, and counts as a bot.
    WrestlerItem(const JsonObject& record, const IWrestlerOwner* owner);
    WrestlerItem(const WrestlerItem&) = delete;
    WrestlerItem& operator=(const WrestlerItem&) = delete;

    /// Goes back to level 1, the first gear tier, full health and the form's own moves.
    void InitWrestler();
    /// Gives the wrestler an id above all that this process has met.
    void AssignUniqueId();
    static void ResetMaxUniqueId();

    /// The roster sets itself here, and null again when it lets the wrestler go or ends.
    void SetOwner(const IWrestlerOwner* player);
    bool IsPlayerOwned() const { return owner != nullptr; }
    const IWrestlerOwner& Owner() const { return owner ? *owner : IWrestlerOwner::Nobody(); }
    /// What an `UnlockCondition` asks about this wrestler, the owner and a weapon.
    UnlockSubject GetUnlockSubject(const WeaponItem* weapon = nullptr) const;

    // The record

    /// Everything that `Deserialize` reads, and the level and talent for readers who have no tables.
    JsonObject SaveToDict() const;
    /// Like `SaveToDict`, but it also says that there are no weapons, so that `UpdateWrestler` takes the last one away.
    JsonObject ToServerRecord() const;
    /// Takes over a whole record in place, also one of a higher form. An unknown id throws before anything changes.
    void Deserialize(const JsonObject& record);
    /// Applies the keys that a partial record has, except form, move levels and skins. Returns whether talent or
    /// weapons changed.
    bool UpdateWrestler(const JsonObject& record);

    // Level, stats and talent

    const WrestlerStats& Stats() const;
    const XPLevelData& LevelData() const { return Stats().level; }
    int Level() const { return LevelData().mCurrentLevel; }
    int MaxLevel() const { return Form->MaxLevel; }
    bool IsMaxLevel() const { return Level() >= MaxLevel(); }
    /// Whether the owner's rank or the form allows no further level.
    bool IsLevelCapped() const { return LevelData().mIsAtMaxLevel; }
    /// The level that all of the owner's experience items would bring.
    int GetMaxLevelWithCurrentInventory() const;
    bool CanLevelup() const { return Level() < GetMaxLevelWithCurrentInventory(); }
    /// Sets the experience with which that level begins.
    void SetLevel(int level);

    /// A stat with what gear adds to it.
    int GetStat(WrestlerStat stat) const;
    int GetStatForGemType(GemType color) const { return GetStat(GetStatOfGemType(color)); }
    int HP() const { return GetStat(WrestlerStat::HP); }
    int HP_BASE() const { return Stats().base.Get(WrestlerStat::HP); }
    /// The boosts of the gear that are not part of the stats.
    const std::vector<const BoostItem*>& PersistentBuffs() const { return Stats().GetGearBonus().PersistentBuffs; }

    /// The one number that says how strong a wrestler is: level, moves, gear and weapons together.
    int Talent() const;
    int TalentScoreCards() const { return moves.GetPower(Form->Rarity); }

    // Health

    HealthRules GetHealthRules() const;
    int GetCurrentHP() const { return health.Get(GetHealthRules()); }
    /// Takes health on the scale of `HP_BASE`. Returns whether the wrestler is at full health.
    bool SetCurrentHP(int hp) { return health.Set(hp, GetHealthRules()); }
    /// Adds to the stored health and leaves its times alone.
    void HealWrestler(int amount);
    void RestoreFullHealth() { health = {.CurrentHP = HP()}; }
    bool IsInjured() const { return health.IsInjured(GetHealthRules()); }
    bool isDefeatedFF() const { return IsInjured() || health.CurrentHP < 1; }
    int64_t GetTimeOfRecovery() const { return health.GetTimeOfRecovery(GetHealthRules()); }
    int GetTimeUntilRecoveryFromInjury() const { return health.GetTimeUntilRecovery(GetHealthRules()); }
    int GetTimeUntilFullHealth() const { return health.GetTimeUntilFull(GetHealthRules()); }
    int GetRequiredHealthPackCountToMaxHealth() const { return health.GetRequiredPacks(GetHealthRules()); }
    /// As many of the required packs as the owner holds.
    int GetMaxHealHealthPackCount() const;

    // Moves

    /// This is -1 for a move that is not innate.
    int GetInnateCardUnlockLevel(const AbilityItem& move) const;
    bool IsInnateCardUnlocked(const AbilityItem& move) const;
    /// Whether the owner can pay for the move's next level now.
    bool IsMoveUpgradeAvailable(const AbilityItem& move) const;
    bool IsMoveUpgradeAvailable() const { return GetAvailableMoveUpgrades() > 0; }
    int GetAvailableMoveUpgrades() const;
    /// The position of the first equipped move whose next level the owner can pay for, or -1.
    int CanUpgradeAbilityNow() const;
    /// The wrestler's moves and those that the forms up to a rarity add. -1 means all forms.
    std::vector<AbilityResult> GetAllAbilities(int rarityToGet = -1) const;

    // Class and forms

    /// The colour of the wrestler's power.
    GemType GetMainGemType() const;
    const EraAndStableData* GetClassData() const { return Form->GetClassData(); }
    /// Sets `HasRPSAdvantage` if the wrestler's class beats that of one of the opponents.
    void UpdateRPSAdvantage(std::span<const WrestlerPtr> opponents);

    bool IsEvoed() const { return StartedRarity < Form->Rarity; }
    /// The form at `StartedRarity`, or null.
    const WrestlerData* GetOriginalForm() const;
    bool CanPromote() const;
    /// A preview of the next rarity, at this level and these move levels or at its best. The highest form has none.
    WrestlerPtr CreateNextSS(bool maxTalent) const;
    /// Sets the highest level and move levels and full health, and returns the talent.
    int MaxOutWrestler();
    /// Sets moves and gear to their best, and the level to `level` or, for -1, to the form's highest.
    void SetMaxTalentOnWrestler(int level = -1);
    void SetMinTalentOnWrestler();

    // Trainers

    bool isTrainer() const { return Form->SSGroup->CanBeTrainer; }
    int GetTrainerCount() const;
    /// These two give null for a free slot.
    const Trainer* GetTrainerAt(int slot) const;
    WrestlerPtr GetTrainerWrestlerAt(int slot) const;
    /// There is one id for each slot, and it is empty for a free one.
    std::vector<std::string> GetTrainerIDs() const;
    /// The slot of the trainer with that form, or -1.
    int FindTrainerIndex(std::string_view wrestlerID) const;
    int GetUnlockedTrainerSlotCount() const;
    void ResetTrainerSlot();
    /// Puts each trainer of the list into the slot at its position, unless that is locked.
    void UpdateTrainerInfo(std::span<const std::optional<Trainer>> trainers);
    /// The wrestler whom this one trains, or null.
    WrestlerPtr GetTrainee() const;
    /// The id of the trainee's present form, or an empty text.
    std::string TraineeID() const;
    void SetTraineeID(std::string wrestlerID) { traineeID = std::move(wrestlerID); }

    // Weapons

    /// A wrestler without one gives null, or a new copy of the group's stock weapon if that is asked for.
    WeaponPtr GetEquippedWeapon(bool useStockWeapon = false) const;
    bool HasEquippedWeapon(const WeaponItem& weapon) const;
    /// Replaces the carried weapon with the same unique id, or else adds this one.
    void UpdateEquippedWeapon(WeaponPtr weapon);

    // Looks

    /// An empty id means the default look. A look that the group does not have changes nothing.
    void EquipSkin(std::string_view skinVisualID);
    bool IsEquipedSkinVisualDefault() const;
    /// A booked wrestler keeps his look.
    bool IsSkinLocked() const { return InFightCard || InFactionFeud || isLookLocked; }
    bool IsAcquiredSkin(const SkinVisualData& visual) const;
    bool IsAcquiredSkin(const SkinData& skin) const;
    /// The look that is worn, with its portraits, icon and entrance. It is an empty row when there is none.
    const SkinVisualData& Look() const;
    const std::string& PortraitTexture() const;
    std::string PortraitTextureODL() const;
    std::string ModelPath() const;
    std::string EntranceModelPath() const;

private:
    void SetUniqueId(std::string id);
    void ReadLookLock(const JsonObject& record, bool fallback);
    void ReadGearSlots(const JsonObject& record);
    void ReadTrainers(const JsonObject& record);
    std::vector<WeaponPtr> ReadWeapons(const JsonObject& record) const;
    void SaveTrainers(JsonObject& record) const;

    const IWrestlerOwner* owner = nullptr;
    std::string traineeID;
    mutable WrestlerStats stats;
};
