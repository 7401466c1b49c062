#include "inventory/tables/BoostData.h"

#include "battle/fight/rules/buffs/BuffData.h"
#include "battle/fight/rules/tables/TrainerBuffDescData.h"
#include "battle/rules/tables/TriggerValue.h"
#include "core/json/EnumReaders.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "inventory/rules/BoostItem.h"
#include "profile/tables/Cells.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/TextColumns.h"
#include "superstars/tables/WrestlerData.h"
#include "superstars/tables/lineups/WrestlerLinksData.h"

TABLE(BoostDataManager);

namespace {

Boost_Character_Type GetCharacterType(std::string_view groupID) {
    if (groupID.empty()) return Boost_Character_Type::Persistent;
    if (const auto named = QZUtils::TryParseEnum<Boost_Character_Type>(groupID)) return *named;
    const EraAndStableData* era = EraAndStableDataManager::Instance().GetData(groupID, AllowNull);
    return era && era->Category == Link_Category::Era ? Boost_Character_Type::Group : Boost_Character_Type::Single;
}

void AddOnce(std::vector<std::string>& list, std::string entry) {
    if (std::ranges::count(list, entry) == 0) list.push_back(std::move(entry));
}

}  // namespace

void BoostData::Populate(const JsonObject& row) {
    const auto text = [&](std::string_view key) { return Cells::LoadText(row, key); };
    ID = text("ID");
    Name = text("Name");
    Description = text("Description");
    LogoTexture = PictureIn("UI/ErasAndStables/", text("LogoTexture"));

    DurationType = ParseEnum<Boost_Duration_Type>(text("Type"));
    Duration = QZUtils::LoadInt(row, "Duration", 0);
    StartTime = QZUtils::LoadDateTime(row, "StartTime");
    EndTime = QZUtils::LoadDateTime(row, "EndTime");
    BoostType = text("BoostType");

    EventAffectType = QZUtils::TryParseEnum<Boost_Event_Type>(text("EventAffected")).value_or(Boost_Event_Type::Both);
    WrestlerGroupID = DurationType == Boost_Duration_Type::Trophy ? "All_Vorns_Hybrids" : text("WrestlerGroupID");
    CharacterType = GetCharacterType(WrestlerGroupID);

    Buff = text("BuffType");
    BoostResultValue1 = text("BoostResultValue1");
    BoostResultValue2 = LowerAfterFirstLetter(text("BoostResultValue2"));
}

bool BoostData::IsBoostActive(const WrestlerData& wrestler) const {
    using enum Boost_Character_Type;
    switch (CharacterType) {
    case Single: return wrestler.SSGroupID == WrestlerGroupID;
    case Group: return WrestlerLinksDataManager::Instance().DoesWrestlerHaveLink(wrestler.SSGroupID, WrestlerGroupID);
    case Persistent:
    case All: return true;
    case All_Vorns_Hybrids: return wrestler.SSGroup->CharacterType == ::CharacterType::Human;
    case All_Gorran: return wrestler.SSGroup->CharacterType == ::CharacterType::Zombie;
    }
    return false;
}

bool BoostData::AppliesIn(MatchMode mode) const {
    if (mode == MatchMode::ALL) return true;
    switch (EventAffectType) {
    case Boost_Event_Type::All: return true;
    case Boost_Event_Type::Both: return mode != MatchMode::FF;
    case Boost_Event_Type::PVE: return mode == MatchMode::PVE || mode == MatchMode::FC;
    case Boost_Event_Type::PVP: return mode == MatchMode::PVP;
    case Boost_Event_Type::FF: return mode == MatchMode::FF;
    }
    return false;
}

bool BoostData::IsRunning(DateTime now) const {
    return StartTime < now && now < EndTime;
}

std::string BoostData::GetBoostDescription(bool playerSide) const {
    return Description.empty() ? GetBoostDescriptionForceUpdate(playerSide) : Description;
}

std::string BoostData::GetBoostDescriptionForceUpdate(bool playerSide) const {
    const BuffData buff{BoostItem(*this)};
    return playerSide ? buff.Desc : buff.DescAI;
}

BoostDataManager::BoostDataManager() : DataManager("db_Boost_Tesk.json") {
    AddDependency(EraAndStableDataManager::Instance());
    AddDependency(TrainerBuffDescDataManager::Instance());
}

BoostDataManager::Boosts BoostDataManager::GetActiveBoosts(const WrestlerData& wrestler, MatchMode mode) const {
    const DateTime now = QZUtils::ServerTimeUtc();
    return FindAll([&](const BoostData& row) {
        return row.StartTime <= now && now < row.EndTime && row.AppliesIn(mode) && row.IsBoostActive(wrestler);
    });
}

bool BoostDataManager::IsIndividualBoostActive(const Boosts& boosts) {
    return std::ranges::any_of(boosts, [](const BoostData* row) {
        return row->CharacterType == Boost_Character_Type::Single || row->CharacterType == Boost_Character_Type::Group;
    });
}

std::string BoostDataManager::GetBoostsDescription(const Boosts& boosts) {
    std::vector<std::string> lines;
    for (const BoostData* row : boosts) AddOnce(lines, QelLocalization::Get(row->GetBoostDescription(true)));
    std::string text;
    for (const std::string& line : lines) text += text.empty() ? line : "\n" + line;
    return text;
}

BoostDataManager::Boosts BoostDataManager::GetRunningBoostsOf(std::string_view boostType) const {
    if (boostType.empty()) return {};
    const DateTime now = QZUtils::ServerTimeUtc();
    return FindAll([&](const BoostData& row) { return row.BoostType == boostType && row.IsRunning(now); });
}

std::optional<std::vector<std::string>> BoostDataManager::CheckActiveLTBoost(std::string_view boostType) const {
    if (boostType.empty() || !Find([&](const BoostData& row) { return row.BoostType == boostType; })) return {};
    std::vector<std::string> groupIDs;
    for (const BoostData* row : GetRunningBoostsOf(boostType)) {
        if (!row->WrestlerGroupID.empty()) AddOnce(groupIDs, row->WrestlerGroupID);
    }
    return groupIDs;
}

std::string BoostDataManager::GetActiveBoostDescription(std::string_view boostType) const {
    return GetBoostsDescription(GetRunningBoostsOf(boostType));
}

std::string BoostDataManager::GetBoostNameByID(std::string_view id) const {
    const BoostData* row = GetData(id, AllowNull);
    return row ? row->Name : "";
}
