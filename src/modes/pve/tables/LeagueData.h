#pragma once

#include <array>

#include "core/tables/DataManager.h"
#include "engine/base/Color.h"
#include "loot/rules/RewardEntry.h"
#include "modes/pve/rules/LeagueDifficulties.h"
#include "modes/pve/rules/LeagueSchedule.h"
#include "modes/pve/rules/QuestBonus.h"

class MapNodeTemplateData;
class QuestData;

/// One chapter of the campaign: a map with its quests. Leagues that share a book id form a book, and each of them
/// repeats the book's name and art. What depends on the time is answered by the server's clock.
class LeagueData : public LoadableData {
public:
    using QuestList = std::vector<const QuestData*>;
    static constexpr std::string_view tutorialLeagueId = "League_FTUE";

    /// A text key.
    std::string Name;
    std::string Arena;
    std::string EraAndStableID;
    QuestLineEnum QuestLine = QuestLineEnum::Main;
    bool IsFightCard = false;
    int Priority = 0;

    // A path is empty where its column is.
    std::string BackgroundTextureLeft;
    std::string BackgroundTextureRight;
    std::string MapTemplatePath;
    std::string AdvertisementTemplate;
    std::string LogoArt;
    std::string EventCarousel_ID;

    std::string BookID;
    /// These two are text keys.
    std::string BookName;
    std::string BookDescription;
    std::string BookTexture;
    Color BookTitleColor = {0, 0, 0, 1};
    /// One of each item that the book advertises.
    std::vector<RewardEntry> BookFeatureItems;

    LeagueSchedule Schedule;
    std::vector<QuestBonus> QuestBonuses;
    std::vector<std::string> DailyQuestIDs;
    /// For each difficulty an id or a weighted list of ids, from which `LeagueManager` chooses.
    std::array<std::string, LeagueDifficulties::count> MapNodeTemplateIDs;
    /// The template that has the league's id, or null. Quests unlock each other along its paths.
    const MapNodeTemplateData* MapTemplateData = nullptr;
    /// The quest tables fill these as they load.
    std::array<QuestList, LeagueDifficulties::count> QuestsWithDifficulty;

    void Populate(const JsonObject& row) override;

    bool IsBook() const { return !BookID.empty(); }
    /// The book's id, or the league's own outside a book.
    const std::string& GetBookOrLeagueID() const { return IsBook() ? BookID : ID; }
    /// In table order. The list is empty for a difficulty that does not exist.
    const QuestList& GetQuests(int difficulty) const;
    /// The first boss quest, or null.
    const QuestData* GetBossQuest(int difficulty) const;
    /// Whether it has a map at that difficulty, and the tuning values offer the difficulty for its quest line.
    bool CanUnlock(int difficulty) const;

    bool IsLimitedTime() const { return Schedule.GetType() != QuestAvailabilityType::Always; }
    /// A league without a schedule is always active.
    bool IsActive() const;
    // These three are in seconds. They are 0 when no window is open, or none is to come.
    int64_t GetTimeLeft() const;
    int64_t GetEndTimestamp() const;
    int64_t GetTimeUntilStart() const;
    /// Whether a limited-time league has opened since the player last saw it, or has yet to open for the first time.
    bool IsNew(DateTime lastSeen) const;
    QuestBonus::Status GetBonusStatus() const;
};

class LeagueDataManager : public DataManager<LeagueDataManager, LeagueData> {
public:
    using List = std::vector<const LeagueData*>;

    LeagueDataManager();

    // All lists are in file order.

    /// An empty `questLines` admits all of them.
    List GetActiveEvents(bool onlyLimitedTime = false, bool oneEntryPerBook = false,
                         std::initializer_list<QuestLineEnum> questLines = {}) const;
    List GetLeagues(QuestLineEnum questLine) const;
    /// The empty id gives the leagues outside any book.
    List GetLeagueListByBookID(std::string_view bookId) const;
    const LeagueData* GetCurrentDailyPvEEvent() const;
    static int GetActiveChapterCountInBook(const List& leagues);
    /// The text key of a league's name, or an empty text.
    std::string GetLeagueNameByID(std::string_view id) const;

    /// A quest table calls this when it has loaded, and with no quests when it unloads.
    void SetQuestData(int difficulty, const LeagueData::QuestList& quests);
};
