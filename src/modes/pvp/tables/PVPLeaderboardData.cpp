/*
 * Loads the leagues from their table and answers which one a number of rank points belongs to,
 * what place it has and which comes next. The lookups walk the rows in stored order and rely on
 * ascending RankPointRangeStart. They hand out the table's own objects, which other code compares
 * by address.
 */
#include "modes/pvp/tables/PVPLeaderboardData.h"

#include "core/text/QelLocalization.h"
#include "core/text/TextFormat.h"
#include "profile/tables/Cells.h"

TABLE(PVPLeaderboardDataManager);

void PVPLeaderboardData::Populate(const JsonObject& row) {
    ID = Cells::LoadText(row, "ID");
    LeagueName = Cells::LoadText(row, "LeagueName");
    RankPointRangeStart = QZUtils::LoadInt(row, "RankPointRangeStart", 0);
    RankPointRangeEnd = QZUtils::LoadInt(row, "RankPointRangeEnd", 0);
    IconTexture = Cells::LoadPath(row, "IconTexture", "UI/PVPLeague/");
    // Both pictures have the same file name and differ only in their folder.
    GemTexture = Cells::LoadPath(row, "IconTexture", "UI/PVPLeagueBG/");
    const std::string color = Cells::LoadText(row, "IconColor");
    GemColor = EngineUtils::ColorFromHex(color.empty() ? "1FCCDDFF" : color);
    BotMinTalent = QZUtils::LoadInt(row, "PVPBotMinTalent", 0);
    BotMaxTalent = QZUtils::LoadInt(row, "PVPBotMaxTalent", 0);
}

std::string PVPLeaderboardData::GetRangeText() const {
    const std::string start = QelLocalization::GetFormattedNumber(RankPointRangeStart);
    if (RankPointRangeEnd < 1) return start + "+";
    return fmt::format("{} - {}", start, QelLocalization::GetFormattedNumber(RankPointRangeEnd));
}

const PVPLeaderboardData& PVPLeaderboardDataManager::GetLeagueFor(int rankPoints) const {
    static const PVPLeaderboardData none;
    // Points below the first start still give the first league. With starts of 0, 1000 and 1200,
    // 1100 points pass two rows and give the second.
    const PVPLeaderboardData* reached = GetDatabase().empty() ? &none : GetDatabase().front();
    for (const PVPLeaderboardData* league : GetDatabase()) {
        if (league->RankPointRangeStart <= rankPoints) reached = league;
    }
    return *reached;
}

int PVPLeaderboardDataManager::GetNumber(const PVPLeaderboardData& league) const {
    // The search compares addresses, so a copy of a league would not be found and would get the
    // number of rows plus one.
    return static_cast<int>(std::ranges::find(GetDatabase(), &league) - GetDatabase().begin()) + 1;
}

const PVPLeaderboardData* PVPLeaderboardDataManager::GetLeagueAbove(const PVPLeaderboardData& league) const {
    for (const PVPLeaderboardData* other : GetDatabase()) {
        if (other->RankPointRangeStart > league.RankPointRangeStart) return other;
    }
    return nullptr;
}
