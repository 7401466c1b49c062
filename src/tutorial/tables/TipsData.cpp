#include "tutorial/tables/TipsData.h"

#include "core/json/EnumReaders.h"
#include "core/util/QelRandom.h"
#include "superstars/tables/TextColumns.h"

TABLE(TipsDataManager);

void TipsData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "TipID", "");
    TipNum = QZUtils::LoadInt(row, "TipNum", 0);
    Title = QZUtils::LoadString(row, "Title", "");
    Description = QZUtils::LoadString(row, "Description", "");
    TipImage = PictureIn("UI/Tips/", QZUtils::LoadString(row, "TipImage", ""));
    SuperstarTexturePath = QZUtils::LoadString(row, "SuperstarTexturePath", "");
    TipsType = QZUtils::LoadEnum(row, "TipsType", ::TipsType::Common);
}

std::vector<const TipsData*> TipsDataManager::GetTipsList(TipsType type) const {
    std::vector<const TipsData*> tips = FindAll([type](const TipsData& tip) { return tip.TipsType == type; });
    if (type != TipsType::Common && !tips.empty()) return tips;
    tips = FindAll([](const TipsData& tip) { return tip.TipsType != TipsType::BeforeFight; });
    QelRandom::Shuffle(tips);
    return tips;
}
