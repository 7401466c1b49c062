#pragma once

#include "core/tables/DataManager.h"
#include "engine/base/EnumNames.h"

/// Whom a loading tip is for: everybody, a player before or after the first-time experience, or one whose fight is
/// loading.
enum class TipsType { Common, BeforeFTUE, AfterFTUE, BeforeFight };
ENUM_NAMES(TipsType, Common, BeforeFTUE, AfterFTUE, BeforeFight);

/// A line of advice that the slide show of the loading screens presents.
class TipsData : public LoadableData {
public:
    int TipNum = 0;
    /// These two are text keys.
    std::string Title;
    std::string Description;
    std::string TipImage;
    /// When it is empty, the slide show picks a superstar.
    std::string SuperstarTexturePath;
    ::TipsType TipsType = ::TipsType::Common;

    void Populate(const JsonObject& row) override;
};

class TipsDataManager : public DataManager<TipsDataManager, TipsData> {
public:
    TipsDataManager() : DataManager("db_Tips.json") {}

    /// The tips of that type in file order. For `Common`, and for a type that has none, all but those of fights,
    /// shuffled.
    std::vector<const TipsData*> GetTipsList(TipsType type) const;
};
