// The record in which a wrestler is stored and travels between the server and the game.

#include "superstars/rules/WrestlerItem.h"
#include "core/params/MiscParams.h"
#include "superstars/rules/RecordFields.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/tables/looks/SkinData.h"
#include "superstars/tables/looks/SkinVisualData.h"
#include "superstars/tables/upgrades/VornGearData.h"

namespace {

/// The highest number that any wrestler's unique id has held in this process.
int64_t maxUniqueId = 0;

/// The server writes a unique id as a text or as a number.
std::string ReadUniqueId(const JsonObject& record) {
    const JsonValue* id = record.if_contains("UniqueID");
    if (id && id->is_number()) return std::to_string(QZUtils::LoadLong(record, "UniqueID"));
    return ReadRecordField<std::string>(record, "UniqueID", "0");
}

bool AreSameWeapons(const std::vector<WeaponPtr>& a, const std::vector<WeaponPtr>& b) {
    return std::ranges::is_permutation(a, b, {}, &WeaponItem::UniqueID, &WeaponItem::UniqueID);
}

JsonArray WriteTexts(const std::vector<std::string>& texts) {
    return JsonArray(texts.begin(), texts.end());
}

}  // namespace

WrestlerItem::WrestlerItem(const JsonObject& record, const IWrestlerOwner* owner) : IsBot(!owner), owner(owner) {
    UnlockOrder = static_cast<int>(Owner().GetWrestlers().size());
    Deserialize(record);
}

void WrestlerItem::AssignUniqueId() {
    UniqueId = std::to_string(++maxUniqueId);
}

void WrestlerItem::ResetMaxUniqueId() {
    maxUniqueId = 0;
}

void WrestlerItem::SetUniqueId(std::string id) {
    maxUniqueId = std::max<int64_t>(maxUniqueId, QZUtils::ParseInvariantDefault<int>(id));
    UniqueId = std::move(id);
}

JsonObject WrestlerItem::SaveToDict() const {
    JsonObject record{
        {"ID", Form->ID},
        {"UniqueID", UniqueId},
        {"CurrentHP", health.CurrentHP},
        {"HPUpdatedTime", health.HPUpdatedTime},
        {"HPInjuredTime", health.HPInjuredTime},
        {"Xp", Xp},
        {"SS_TP_Pool", 0},
        {"Favorite", Favorite},
        {"UnlockOrder", UnlockOrder},
        {"IsEvoed", IsEvoed() ? 1 : 0},
        {"Talent", Talent()},
        {"StartedRarity", StartedRarity},
        {"StartedTier", "Bronze"},
        {"Level", Level()},
    };
    moves.SaveToDict(record);
    if (!WeaponSet.empty()) {
        JsonArray& weapons = record["Weapons"].emplace_array();
        for (const WeaponPtr& weapon : WeaponSet) weapons.push_back(weapon->ToDict(true));
    }

    record["GearLevel"] = GearLevel;
    JsonArray& gearSlots = record["GearSlots"].emplace_array();
    for (int slot = 0; slot < GetGearSlotCount(); ++slot) gearSlots.emplace_back(GearSlotState.test(slot));
    record["InFightCard"] = InFightCard;
    SaveTrainers(record);
    record["SkinsOwned"] = WriteTexts(acquiredSkinIDs);
    record["SkinID"] = Look().GetSkinDataID();
    record["SkinLocked"] = IsSkinLocked();
    return record;
}

JsonObject WrestlerItem::ToServerRecord() const {
    JsonObject record = SaveToDict();
    if (WeaponSet.empty()) record["Weapons"].emplace_array();
    return record;
}

void WrestlerItem::SaveTrainers(JsonObject& record) const {
    JsonObject talents;
    for (const std::optional<Trainer>& trainer : Trainers) {
        if (trainer) talents[trainer->wrestlerID()] = JsonObject{{"Talent", trainer->talent()}};
    }
    record["TrainerIDs"] = WriteTexts(GetTrainerIDs());
    record["Trainers"] = std::move(talents);
    record["TrainingID"] = TraineeID();
}

void WrestlerItem::Deserialize(const JsonObject& record) {
    Form = WrestlerDataManager::Instance().GetData(QZUtils::LoadString(record, "ID", ""));
    SetUniqueId(ReadUniqueId(record));
    health = {.CurrentHP = ReadRecordField(record, "CurrentHP", 0),
              .HPUpdatedTime = ReadRecordField<int64_t>(record, "HPUpdatedTime", 0),
              .HPInjuredTime = ReadRecordField<int64_t>(record, "HPInjuredTime", 0)};
    Xp = ReadRecordField(record, "Xp", 0);
    StartedRarity = std::max(ReadRecordField(record, "StartedRarity", 1), 1);
    GearLevel = std::max(ReadRecordField(record, "GearLevel", 1), 1);
    GearSlotState.reset();
    ReadGearSlots(record);
    WeaponSet = ReadWeapons(record);
    Favorite = QZUtils::LoadBool(record, "Favorite", false);
    UnlockOrder = ReadRecordField(record, "UnlockOrder", UnlockOrder);
    InFightCard = QZUtils::LoadBool(record, "InFightCard", false);
    moves.Deserialize(*Form, record);
    ReadTrainers(record);

    acquiredSkinIDs = ReadRecordTexts(record, "SkinsOwned");
    EquipedSkinVisual = Form->SSGroup->DefaultSkinData;
    if (const SkinData* skin =
            SkinDataManager::Instance().GetData(ReadRecordField<std::string>(record, "SkinID", ""), AllowNull))
        EquipSkin(skin->SkinVisual->ID);
    ReadLookLock(record, false);
}

bool WrestlerItem::UpdateWrestler(const JsonObject& record) {
    const int talentBefore = Talent();
    const std::vector<WeaponPtr> weaponsBefore = WeaponSet;

    // The server's own times win over those that setting the health has just stamped.
    if (record.contains("CurrentHP")) SetCurrentHP(ReadRecordField(record, "CurrentHP", health.CurrentHP));
    health.HPUpdatedTime = ReadRecordField(record, "HPUpdatedTime", health.HPUpdatedTime);
    health.HPInjuredTime = ReadRecordField(record, "HPInjuredTime", health.HPInjuredTime);
    Xp = ReadRecordField(record, "Xp", Xp);
    InFightCard = QZUtils::LoadBool(record, "InFightCard", InFightCard);
    if (FindRecordList(record, "Loadout")) moves.Equip(*Form, ReadRecordTexts(record, "Loadout"));
    if (FindRecordList(record, "TrainerIDs")) ReadTrainers(record);
    if (std::string id = ReadUniqueId(record); id != "0") SetUniqueId(std::move(id));

    if (const int slot = ReadRecordField(record, "Slot", -1); slot >= 0 && slot < GetGearSlotCount())
        GearSlotState.set(slot);
    ReadGearSlots(record);
    if (const int level = ReadRecordField(record, "GearLevel", -1); level >= 0) GearLevel = std::max(level, 1);
    if (FindRecordList(record, "Weapons")) WeaponSet = ReadWeapons(record);
    ReadLookLock(record, isLookLocked);

    return Talent() != talentBefore || !AreSameWeapons(WeaponSet, weaponsBefore);
}

// A booking locks the look by itself, and only for as long as it lasts.
void WrestlerItem::ReadLookLock(const JsonObject& record, bool fallback) {
    isLookLocked = QZUtils::LoadBool(record, "SkinLocked", fallback) && !InFightCard && !InFactionFeud;
}

void WrestlerItem::ReadGearSlots(const JsonObject& record) {
    const JsonArray* slots = FindRecordList(record, "GearSlots");
    if (!slots) return;
    for (int slot = 0; slot < GetGearSlotCount(); ++slot) {
        const JsonValue* state = slots->if_contains(slot);
        GearSlotState[slot] = state && (*state == JsonValue(true) || *state == JsonValue(1));
    }
}

void WrestlerItem::ReadTrainers(const JsonObject& record) {
    const std::vector<std::string> ids = ReadRecordTexts(record, "TrainerIDs");
    const JsonObject* details = FindRecordObject(record, "Trainers");
    ResetTrainerSlot();
    for (size_t slot = 0; slot < std::min(ids.size(), Trainers.size()); ++slot) {
        if (ids[slot].empty()) continue;
        const JsonObject* detail = details ? FindRecordObject(*details, ids[slot]) : nullptr;
        Trainers[slot] = Trainer{ids[slot], detail ? ReadRecordField(*detail, "Talent", 0) : 0, owner};
    }
    traineeID = ReadRecordField<std::string>(record, "TrainingID", "");
}

std::vector<WeaponPtr> WrestlerItem::ReadWeapons(const JsonObject& record) const {
    std::vector<WeaponPtr> weapons;
    const JsonArray* list = FindRecordList(record, "Weapons");
    if (!list) return weapons;
    for (const JsonValue& entry : *list) {
        // An entry is a unique id or a whole weapon. Either way, one that the owner holds is that very object.
        const JsonObject* whole = entry.if_object();
        WeaponPtr weapon;
        if (entry.is_string()) weapon = Owner().FindWeapon(entry.get_string());
        if (whole) weapon = Owner().FindWeapon(ReadRecordField<std::string>(*whole, "UniqueID", ""));
        if (!weapon && whole &&
            WeaponDataManager::Instance().ContainsKey(ReadRecordField<std::string>(*whole, "ID", "")))
            weapon = std::make_shared<WeaponItem>(*whole, owner);
        if (weapon) weapons.push_back(std::move(weapon));
    }
    return weapons;
}
