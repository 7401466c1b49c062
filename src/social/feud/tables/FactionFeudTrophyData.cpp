#include "social/feud/tables/FactionFeudTrophyData.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "inventory/tables/BoostData.h"
#include "profile/tables/Cells.h"

TABLE(FactionFeudTrophyDataManager);

void FactionFeudTrophyData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "TrophyID");
    trophyBoost = QZUtils::LoadString(row, "TrophyBoost");
    trophyArt = Cells::LoadPath(row, "TrophyArt", "UI/FactionFeuds/");
}

std::string FactionFeudTrophyData::DescribeBoosts(std::string_view textKey) const {
    std::vector<std::string> effects;
    for (const std::string& id : Cells::SplitList(trophyBoost, ';')) {
        if (const BoostData* boost = BoostDataManager::Instance().GetData(id, AllowNull))
            effects.push_back(QelLocalization::Get(boost->GetBoostDescription(true)));
    }
    std::string text;
    for (size_t i = 0; i < effects.size(); ++i) {
        const char* separator = i == 0 ? "" : i + 1 == effects.size() ? " & " : ", ";
        text += separator + effects[i];
    }
    return text.empty() ? "" : FillText(textKey, {text});
}
