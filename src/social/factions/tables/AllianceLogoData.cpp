#include "social/factions/tables/AllianceLogoData.h"

#include "core/json/FieldReaders.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "profile/tables/Cells.h"
#include "profile/tables/CurrencyData.h"

TABLE(AllianceLogoDataManager);

void AllianceLogoData::Populate(const JsonObject& row) {
    ID = Cells::LoadText(row, "Id");
    Index = QZUtils::LoadInt(row, "Index", 0);
    Name = Cells::LoadText(row, "Name");
    Filename = Cells::LoadText(row, "Filename");
    Cost = ItemDataStrings(*this, Cells::LoadText(row, "Cost"));
    for (const std::string& requirement : Cells::SplitList(Cells::LoadText(row, "Requirement"), ';')) {
        const std::vector<std::string> parts = SplitTrimmed(requirement, ':');
        if (parts.size() < 2 || parts[0] != "Level") continue;
        RequiredLevels.push_back(QZUtils::TryParseInvariant<int>(parts[1]).value_or(1));
    }
}

bool AllianceLogoData::IsUnlocked(int factionLevel) const {
    return std::ranges::all_of(RequiredLevels, [&](int level) { return factionLevel >= level; });
}

std::string AllianceLogoData::GetRequirements() const {
    std::string lines;
    for (const int level : RequiredLevels) lines += FillText("!!FACTION_LOGO_REQUIREMENT_LEVEL_DESC", {level}) + "\n";
    return lines;
}

AllianceLogoDataManager::AllianceLogoDataManager() : DataManager("db_AllianceLogos.json") {
    AddDependency(CurrencyDataManager::Instance());
}

const AllianceLogoData* AllianceLogoDataManager::GetDataByName(std::string_view name) const {
    if (const AllianceLogoData* logo = Find([&](const AllianceLogoData& row) { return row.Name == name; })) return logo;
    const auto isTranslation = [&](const AllianceLogoData& row) { return QelLocalization::Get(row.Name) == name; };
    const AllianceLogoData* logo = Find(isTranslation);
    return logo ? logo : GetDefaultLogoData();
}

std::string AllianceLogoDataManager::GetPicture(std::string_view name) const {
    const AllianceLogoData* logo = GetDataByName(name);
    return logo ? logo->Filename : "";
}

const AllianceLogoData* AllianceLogoDataManager::GetDefaultLogoData() const {
    return Find([](const AllianceLogoData& row) { return row.Index == 0; });
}
