/*
 * Loads the leagues from "db_Leagues.json" and answers which of them are open, new or unlockable.
 * Populate reads one row, including its schedule, but the quests arrive later: SetQuestData hands
 * them out for one difficulty at a time, and until then GetQuests returns empty lists. Questions
 * about time compare the schedule with the server's clock at the moment of the call, so their
 * answers can change between two calls. The manager's lists hold pointers to its own entries.
 */
#include "modes/pve/tables/LeagueData.h"

#include "core/params/MiscParams.h"
#include "core/time/ServerClock.h"
#include "engine/base/Log.h"
#include "modes/pve/tables/MapNodeTemplateData.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/tables/Cells.h"

TABLE(LeagueDataManager);

using Cells::LoadText;

namespace {

// Case does not matter, but a text that matches no quest line throws, so a wrong row is not taken
// for some default line.
QuestLineEnum ReadQuestLine(const JsonObject& row) {
    const std::string text = QZUtils::LoadString(row, "QuestLine");
    for (const QuestLineEnum line : GetEnumNames(QuestLineEnum{}).values) {
        if (EqualsIgnoringCase(GetEnumName(line), text)) return line;
    }
    throw FieldError(FieldError::Kind::BadText, "QuestLine", text);
}

/// Reads "255,200,0". Anything shorter is black.
Color ReadColor(std::string_view text) {
    const std::vector<std::string> parts = Split(text, ',');
    if (parts.size() < 3) return {0, 0, 0, 1};
    // Channels are scaled from 0-255 to 0-1: "255,200,0" gives 1, about 0.78 and 0. Parts after
    // the third are ignored, and the colour is opaque.
    const auto channel = [&](int index) { return QZUtils::ParseInvariantDefault<float>(parts[index]) / 255; };
    return {channel(0), channel(1), channel(2), 1};
}

LeagueSchedule ReadSchedule(const LeagueData& league, const JsonObject& row) {
    LeagueSchedule schedule;
    // Columns are numbered from 1, and the first missing StartTime column ends the search. An
    // empty StartTime2 is merely skipped and StartTime3 still read, but without a StartTime2
    // column StartTime3 is not reached.
    for (int number = 1; row.contains(fmt::format("StartTime{}", number)); ++number) {
        const std::string start = LoadText(row, fmt::format("StartTime{}", number));
        if (start.empty()) continue;
        const std::string endColumn = fmt::format("EndTime{}", number);
        if (!row.contains(endColumn)) break;
        const std::string end = LoadText(row, endColumn);
        // A pair that the schedule rejects is logged and left out, while the windows after it are
        // still read.
        if (!schedule.AddWindow(start, end))
            Log::Error("db_Leagues.json, row \"{0}\": StartTime{1} \"{2}\" and EndTime{1} \"{3}\" are no pair of times",
                       league.ID, number, start, end);
    }
    return schedule;
}

}  // namespace

void LeagueData::Populate(const JsonObject& row) {
    ID = LoadText(row, "ID");
    Name = LoadText(row, "Name");
    Arena = LoadText(row, "Arena");
    EraAndStableID = LoadText(row, "EraAndStableID");
    QuestLine = ReadQuestLine(row);
    IsFightCard = QZUtils::LoadBool(row, "IsFightCard", false);
    Priority = QZUtils::ParseInvariantDefault<int>(LoadText(row, "Priority"));

    BackgroundTextureLeft = Cells::LoadPath(row, "TileBackgroundTextureLeft", "UI/FactionFeuds/");
    BackgroundTextureRight = Cells::LoadPath(row, "TileBackgroundTextureRight", "UI/Tours/");
    MapTemplatePath = Cells::LoadPath(row, "MapPrefab", "UI/Maps/");
    AdvertisementTemplate = LoadText(row, "AdvertisementPrefab");
    LogoArt = Cells::LoadPath(row, "LogoArt", "UI/EventLogos/");
    EventCarousel_ID = LoadText(row, "EventCarousel_ID");

    BookID = LoadText(row, "BookID");
    BookName = LoadText(row, "BookName");
    BookDescription = LoadText(row, "BookDesc");
    BookTexture = Cells::LoadPath(row, "BookTexture", "UI/Book/");
    BookTitleColor = ReadColor(LoadText(row, "BookTitleColor"));
    // An ID from which no reward can be made is dropped, so the list may be shorter than the
    // column.
    for (const std::string& itemId : Cells::SplitList(LoadText(row, "BookFeatureItems"), ',')) {
        if (std::optional<RewardEntry> item = CreateRewardEntry(*this, itemId, 1, 0)) BookFeatureItems.push_back(*item);
    }

    // The ID has to be read before this, as the schedule's error message names the row by it.
    Schedule = ReadSchedule(*this, row);
    // The columns count from 1 but the list from 0, so Daily_Q1 is at index 0. Empty texts are
    // kept, so later quests do not move up.
    for (int number = 1; number <= MiscParams::DailyPvEQuestCount(); ++number)
        DailyQuestIDs.push_back(LoadText(row, fmt::format("Daily_Q{}", number)));
    // These columns count from 0, like the difficulties themselves. An empty ID matters later:
    // CanUnlock passes it on as a difficulty without a map template.
    for (int difficulty = 0; difficulty < LeagueDifficulties::count; ++difficulty)
        MapNodeTemplateIDs[difficulty] = LoadText(row, fmt::format("MapNodeTemplateID_{}", difficulty));
    // The template is looked up by the league's own ID and may be null.
    MapTemplateData = MapNodeTemplateDataManager::Instance().GetData(ID, AllowNull);
}

const LeagueData::QuestList& LeagueData::GetQuests(int difficulty) const {
    // The empty list is static because the method returns a reference, which must outlive the
    // call.
    static const QuestList none;
    return difficulty >= 0 && difficulty < LeagueDifficulties::count ? QuestsWithDifficulty[difficulty] : none;
}

// The first boss in the list wins. The result is null if there is none or the difficulty is out of
// range.
const QuestData* LeagueData::GetBossQuest(int difficulty) const {
    const QuestList& quests = GetQuests(difficulty);
    const auto boss = std::ranges::find_if(quests, &QuestData::IsBoss);
    return boss == quests.end() ? nullptr : *boss;
}

bool LeagueData::CanUnlock(int difficulty) const {
    // The range is tested first because the difficulty serves as an index below.
    if (difficulty < 0 || difficulty >= LeagueDifficulties::count) return false;
    return LeagueDifficulties::CanLeagueUnlock(difficulty,
                                               {QuestLine, IsFightCard, !MapNodeTemplateIDs[difficulty].empty()});
}

// A league without a time limit is active whatever its schedule says.
bool LeagueData::IsActive() const {
    return !IsLimitedTime() || Schedule.GetCurrent(QZUtils::ServerTimeUtc());
}

int64_t LeagueData::GetTimeLeft() const {
    // Without a current window the end is 0 and the difference negative, which becomes 0. An end
    // at 1000 and a clock at 940 give 60. A result of 0 therefore does not tell a finished event
    // from a league that has no window.
    return std::max<int64_t>(GetEndTimestamp() - QZUtils::EpochTime(), 0);
}

int64_t LeagueData::GetEndTimestamp() const {
    const std::optional<StartEndTime> window = Schedule.GetCurrent(QZUtils::ServerTimeUtc());
    return window ? QZUtils::EpochTime(window->EndTime) : 0;
}

int64_t LeagueData::GetTimeUntilStart() const {
    // The clock is read once for both sides, so a league with no further start gives exactly 0.
    const DateTime now = QZUtils::ServerTimeUtc();
    return QZUtils::EpochTime(Schedule.GetNextStartTime(now).value_or(now)) - QZUtils::EpochTime(now);
}

// An event is new until the player has seen it since its latest start. Seen just before the start
// it is new again; seen at that very second it is not. An event that has not started yet also
// counts as new.
bool LeagueData::IsNew(DateTime lastSeen) const {
    if (!IsLimitedTime()) return false;
    const std::optional<DateTime> start = Schedule.GetLastStartTime(QZUtils::ServerTimeUtc());
    return !start || lastSeen < *start;
}

QuestBonus::Status LeagueData::GetBonusStatus() const {
    return QuestBonus::GetBonusStatus(QuestBonuses, QZUtils::ServerTimeUtc());
}

LeagueDataManager::LeagueDataManager() : DataManager("db_Leagues.json") {
    // Populate looks up map templates, so their table has to be there before the leagues are read.
    AddDependency(MapNodeTemplateDataManager::Instance());
    AddRewardTables(*this);
}

LeagueDataManager::List LeagueDataManager::GetActiveEvents(bool onlyLimitedTime, bool oneEntryPerBook,
                                                           std::initializer_list<QuestLineEnum> questLines) const {
    List found;
    for (const LeagueData* league : GetDatabase()) {
        if (onlyLimitedTime && !league->IsLimitedTime()) continue;
        // An empty list of quest lines lets all of them through.
        if (!std::empty(questLines) && std::ranges::count(questLines, league->QuestLine) == 0) continue;
        // The comparison is with leagues already found, which are active, so a closed chapter does
        // not hide an open one later in the same book. The first active chapter in table order
        // stands for the book, and leagues outside books are not merged.
        if (oneEntryPerBook && league->IsBook() && std::ranges::count(found, league->BookID, &LeagueData::BookID) > 0)
            continue;
        if (league->IsActive()) found.push_back(league);
    }
    return found;
}

LeagueDataManager::List LeagueDataManager::GetLeagues(QuestLineEnum questLine) const {
    return FindAll([&](const LeagueData& league) { return league.QuestLine == questLine; });
}

LeagueDataManager::List LeagueDataManager::GetLeagueListByBookID(std::string_view bookId) const {
    return FindAll([&](const LeagueData& league) { return league.BookID == bookId; });
}

// If several daily events overlap, the first in table order is taken; without one the result is
// null.
const LeagueData* LeagueDataManager::GetCurrentDailyPvEEvent() const {
    const List dailies = GetActiveEvents(true, false, {QuestLineEnum::Daily});
    return dailies.empty() ? nullptr : dailies.front();
}

int LeagueDataManager::GetActiveChapterCountInBook(const List& leagues) {
    return static_cast<int>(std::ranges::count_if(leagues, &LeagueData::IsActive));
}

// An unknown ID gives an empty text instead of an error.
std::string LeagueDataManager::GetLeagueNameByID(std::string_view id) const {
    const LeagueData* league = GetData(id, AllowNull);
    return league ? league->Name : "";
}

// Replaces the quests of one difficulty, which has to be a valid index. It does nothing before the
// leagues are loaded.
void LeagueDataManager::SetQuestData(int difficulty, const LeagueData::QuestList& quests) {
    if (!IsLoaded()) return;
    // Every league is cleared first, even one that gets no quests this time, so a second call
    // neither doubles entries nor leaves old pointers behind.
    for (const LeagueData* league : GetDatabase()) Edit(league).QuestsWithDifficulty[difficulty].clear();
    for (const QuestData* quest : quests) {
        // Quests keep the order of the given list, and one without a league is left out.
        if (quest->League) Edit(quest->League).QuestsWithDifficulty[difficulty].push_back(quest);
    }
}
