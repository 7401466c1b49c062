/*
 * Derives a wrestler's level, stats, talent and health rules from a few stored fields, and manages
 * ownership, weapons and looks. `Stats` is the centre: it turns form, experience, rank and gear
 * into one cached result, which `GetStat`, `Talent` and `GetHealthRules` read. Changing a field
 * such as `Xp` therefore needs no refresh call, because the next reader notices the difference.
 * Rank comes from the owner, so `SetOwner` can change the level too.
 */
#include "superstars/rules/WrestlerItem.h"

#include "battle/level/rules/tables/PowerData.h"
#include "core/params/MiscParams.h"
#include "core/time/ServerClock.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/tables/LevelCurve.h"
#include "superstars/tables/RPSData.h"
#include "superstars/tables/Saturate.h"
#include "superstars/tables/TextColumns.h"
#include "superstars/tables/looks/SkinData.h"
#include "superstars/tables/looks/SkinVisualData.h"

WrestlerItem::WrestlerItem(const WrestlerData& form, int aiLevel)
    : Form(&form), StartedRarity(form.Rarity), EquipedSkinVisual(form.SSGroup->DefaultSkinData), AILevel(aiLevel) {
    InitWrestler();
}

WrestlerItem::WrestlerItem(std::string_view wrestlerID, int aiLevel)
    : WrestlerItem(*WrestlerDataManager::Instance().GetData(wrestlerID), aiLevel) {}

void WrestlerItem::InitWrestler() {
    Xp = 0;
    GearLevel = 1;
    GearSlotState.reset();
    InFightCard = false;
    // Experience and gear must be reset before this point, because `Level()` and `HP()` are
    // computed from them. Otherwise the moves would be equipped for the old level and health
    // filled to the old maximum.
    moves.Populate(*Form, Level());
    RestoreFullHealth();
}

void WrestlerItem::SetOwner(const IWrestlerOwner* player) {
    for (std::optional<Trainer>& trainer : Trainers) {
        if (trainer) trainer->owner = player;
    }
    for (const WeaponPtr& weapon : WeaponSet) {
        // `Owner()` still means the previous owner here, which is why `owner` is assigned last. A
        // weapon that the previous owner's inventory holds as this same object keeps its owner,
        // and any other one follows the wrestler.
        const bool staysInInventory = Owner().FindWeapon(weapon->UniqueID) == weapon;
        if (!staysInInventory) weapon->owner = player;
    }
    owner = player;
}

// Without an owner the player level is the highest integer, so a minimum player level cannot fail
// for such a wrestler. Without a weapon `weaponLevel` keeps its default.
UnlockSubject WrestlerItem::GetUnlockSubject(const WeaponItem* weapon) const {
    UnlockSubject subject{.groupID = Form->SSGroupID,
                          .level = Level(),
                          .gearLevel = GearLevel,
                          .rarity = Form->Rarity,
                          .playerLevel = owner ? owner->GetRankLevel() : highestInt};
    if (weapon) subject.weaponLevel = weapon->Level();
    return subject;
}

const WrestlerStats& WrestlerItem::Stats() const {
    const int rankLevel = owner && !IsBot ? owner->GetRankLevel() : 0;
    const WrestlerStats::Inputs inputs{Form, Xp, rankLevel, GearLevel, GearSlotState};
    // The result is rebuilt in place when an input differs. A reference obtained earlier shows the
    // new values after such a call, so copy what must be compared before and after a change.
    if (stats.inputs != inputs) stats = WrestlerStats(inputs);
    return stats;
}

int WrestlerItem::GetMaxLevelWithCurrentInventory() const {
    // The amount is a double, so adding it to `Xp` below cannot overflow an int.
    const double held = VornXPCurrencyValuesDataManager::Instance().GetXPValueOfAllXPCurrencies(Owner());
    // A low rank's grace level may lie above the form's last one. Levels beyond that would be lost at a higher rank.
    const int levelCap = std::min(LevelData().mMaxLevel, MaxLevel());
    return VornLevelDataManager::Instance().GetLevel(levelCap, Saturate(Xp + held));
}

// Stored health and equipped moves stay as they are. A caller who wants full health at the new
// level must call `RestoreFullHealth` afterwards.
void WrestlerItem::SetLevel(int level) {
    Xp = VornLevelDataManager::Instance().GetXPToReachLevel(level);
}

int WrestlerItem::GetStat(WrestlerStat stat) const {
    const WrestlerStats& current = Stats();
    return current.base.Get(stat) + current.GetGearBonus().PersistentParameterBoost.Get(stat);
}

int WrestlerItem::Talent() const {
    const WrestlerStats& current = Stats();
    int talent = current.levelPower + current.gearPower + TalentScoreCards();
    // Each carried weapon counts, not just the equipped first one.
    for (const WeaponPtr& weapon : WeaponSet) talent += weapon->GetPower();
    return talent;
}

HealthRules WrestlerItem::GetHealthRules() const {
    const int topHP = Form->statRanges.Get(WrestlerStat::HP).max;
    const auto getRate = [&](int hp) {
        // With scaling on, a rate of 2 and a top HP of 1000, a wrestler with 500 HP recovers at 2
        // * 500 / 1000 = 1. A top HP of 0 leaves the rate unscaled and avoids the division.
        const bool scales = MiscParams::HPRecoveryScalingWithHP() && topHP != 0;
        return Form->HpRecoveryRate * (scales ? static_cast<float>(hp) / static_cast<float>(topHP) : 1);
    };
    const int baseHP = HP_BASE();
    const int fullHP = HP();
    return {.baseHP = baseHP,
            .fullHP = fullHP,
            .baseRate = getRate(baseHP),
            .fullRate = getRate(fullHP),
            .injurySeconds = int64_t{60} * MiscParams::GetInjuryMinute(Form->Rarity),
            .isFrozen = InFightCard || InFactionFeud,
            .now = QZUtils::EpochTime()};
}

void WrestlerItem::HealWrestler(int amount) {
    // The gap to the maximum limits the gain: at 80 of 100 HP, an amount of 50 adds 20.
    health.CurrentHP += std::min(amount, HP() - health.CurrentHP);
}

int WrestlerItem::GetMaxHealHealthPackCount() const {
    return std::min(GetRequiredHealthPackCountToMaxHealth(), Owner().GetCurrencyAmount(CurrencyIds::HealthPack));
}

GemType WrestlerItem::GetMainGemType() const {
    return Form->MossbedPower ? Form->MossbedPower->ChargeGemType : GemType::None;
}

void WrestlerItem::UpdateRPSAdvantage(std::span<const WrestlerPtr> opponents) {
    // Null opponents are passed over, and an empty list clears the mark.
    HasRPSAdvantage = std::ranges::any_of(
        opponents, [this](const WrestlerPtr& other) { return other && RPS::IsStrongAgainst(*Form, *other->Form); });
}

WeaponPtr WrestlerItem::GetEquippedWeapon(bool useStockWeapon) const {
    if (!WeaponSet.empty()) return WeaponSet.front();
    const std::string& stockID = Form->SSGroup->StockWeapon;
    if (!useStockWeapon || !WeaponDataManager::Instance().ContainsKey(stockID)) return nullptr;
    // Each call makes another object that is not put into `WeaponSet`, so changes to it do not
    // stay with the wrestler.
    return std::make_shared<WeaponItem>(stockID, 0, -1, true);
}

bool WrestlerItem::HasEquippedWeapon(const WeaponItem& weapon) const {
    return std::ranges::count(WeaponSet, weapon.UniqueID, &WeaponItem::UniqueID) > 0;
}

void WrestlerItem::UpdateEquippedWeapon(WeaponPtr weapon) {
    // `weapon` must not be null. A replacement takes the old position, so an updated first weapon
    // stays the equipped one, while a new weapon goes to the end and is equipped only if the set
    // was empty.
    const auto carried = std::ranges::find(WeaponSet, weapon->UniqueID, &WeaponItem::UniqueID);
    if (carried == WeaponSet.end()) {
        WeaponSet.push_back(std::move(weapon));
    } else {
        *carried = std::move(weapon);
    }
}

void WrestlerItem::EquipSkin(std::string_view skinVisualID) {
    if (const SkinVisualData* visual = Form->SSGroup->GetSkinVisualData(skinVisualID)) EquipedSkinVisual = visual;
}

bool WrestlerItem::IsEquipedSkinVisualDefault() const {
    return EquipedSkinVisual == Form->SSGroup->DefaultSkinData;
}

bool WrestlerItem::IsAcquiredSkin(const SkinVisualData& visual) const {
    // The group's default look counts as acquired without an entry in `acquiredSkinIDs`.
    if (visual.ID == Form->SSGroup->DefaultSkinVisualID) return true;
    const SkinData* skin = visual.GetSkinData();
    return skin && IsAcquiredSkin(*skin);
}

bool WrestlerItem::IsAcquiredSkin(const SkinData& skin) const {
    return std::ranges::count(acquiredSkinIDs, skin.ID) > 0;
}

const SkinVisualData& WrestlerItem::Look() const {
    // One shared empty row stands in for a missing look, so callers can read its fields without a
    // null check.
    static const SkinVisualData none;
    return EquipedSkinVisual ? *EquipedSkinVisual : none;
}

const std::string& WrestlerItem::PortraitTexture() const {
    // This tests the pointer instead of using `Look()`, because the empty row would hide the
    // group's own portrait.
    return EquipedSkinVisual ? EquipedSkinVisual->PortraitTexture : Form->SSGroup->PortraitTexture;
}

std::string WrestlerItem::PortraitTextureODL() const {
    return PictureIn("UI/Wrestlers/", PortraitTexture());
}

std::string WrestlerItem::ModelPath() const {
    return Form->SSGroup->GetModelPath(Look(), Look().Template);
}

std::string WrestlerItem::EntranceModelPath() const {
    return Form->SSGroup->GetModelPath(Look(), Look().EntranceTemplate);
}
