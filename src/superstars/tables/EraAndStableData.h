#pragma once

#include "battle/board/rules/core/GemType.h"
#include "core/tables/DataManager.h"
#include "core/time/DateTime.h"
#include "core/util/NamedEnum.h"

// Of several links in one line-up, the one whose category comes first here is the active one.
NAMED_ENUM(Link_Category, TimedEvent, Ironhold, Era, Feuds, Boost, Undefined);

/// Something that wrestlers belong to: a class, an era, a stable, a tier or a rarity. The id's prefix tells which.
/// A row that a link names also says what that link grants.
class EraAndStableData : public LoadableData {
public:
    std::string Name;
    std::string LogoTexture;
    std::string Description;

    Link_Category Category = Link_Category::Undefined;
    /// The kind of buff that the link applies, and its two values.
    std::string Buff;
    std::string LinkResultValue1;
    std::string LinkResultValue2;
    /// A timed link is active between these.
    DateTime StartTime = zeroDateTime;
    DateTime EndTime = zeroDateTime;

    void Populate(const JsonObject& row) override;
};

class EraAndStableDataManager : public DataManager<EraAndStableDataManager, EraAndStableData> {
public:
    EraAndStableDataManager() : DataManager("db_EraAndStableGroup.json") {}

    /// "Color_Red" gives Red; an id that is no class gives None.
    static GemType GetGemTypeForClass(std::string_view id);
};
