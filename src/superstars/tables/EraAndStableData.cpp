/*
 * Reads the rows for classes, eras, stables and the like, with their link settings, and turns the
 * id of a class into its gem colour. Names and descriptions are translated while the row is read,
 * so they hold the language of that moment.
 */
#include "superstars/tables/EraAndStableData.h"

#include "core/json/EnumReaders.h"
#include "core/text/QelLocalization.h"
#include "superstars/tables/WrestlerStat.h"

TABLE(EraAndStableDataManager);

void EraAndStableData::Populate(const JsonObject& row) {
    const auto text = [&](std::string_view key) { return QZUtils::LoadString(row, key, ""); };
    ID = text("ID");
    Name = QelLocalization::Get(text("Name"));
    LogoTexture = text("LogoTexture");
    Description = QelLocalization::Get(text("Description"));
    // An empty column keeps the default, `Undefined`, and is not parsed as an enum.
    if (!text("LinkCategory").empty()) Category = QZUtils::LoadEnum<Link_Category>(row, "LinkCategory");
    Buff = text("BuffType");
    LinkResultValue1 = text("LinkResultValue1");
    LinkResultValue2 = text("LinkResultValue2");
    StartTime = QZUtils::LoadDateTime(row, "StartTime");
    EndTime = QZUtils::LoadDateTime(row, "EndTime");
}

GemType EraAndStableDataManager::GetGemTypeForClass(std::string_view id) {
    constexpr std::string_view prefix = "Color_";
    if (!id.starts_with(prefix)) return GemType::None;
    const GemType color = ParseEnum<GemType>(id.substr(prefix.size())).value_or(GemType::None);
    // A gem that no wrestler stat belongs to is not a class, so its name gives None although it
    // parses.
    return GetStatOfGemType(color) == WrestlerStat::None ? GemType::None : color;
}
