#pragma once

#include "core/tables/DataManager.h"
#include "core/time/Schedule.h"
#include "engine/base/Color.h"

class FactionFeudLeaderboardData;
class FightCardSlotTemplateData;

/// A feud between factions: its rules, its look, and when it takes place. The server holds those without schedules one
/// after the other and begins again after the last. It tells each as a row of its own.
class FactionFeudData : public LoadableData {
public:
    /// A text key.
    std::string Name;
    /// Teams prepare from `priorTime`, join from `startTime`, and score until `endTime`. In the table, these are the
    /// times of the first round.
    DateTime priorTime;
    DateTime startTime;
    DateTime endTime;
    /// The only times at which the feud takes place, unless there are none. Each begins with the preparation.
    std::vector<Schedule> schedules;
    TimeSpan preparation{0};
    /// When the feud after this one starts. Only the server knows that, and not every server tells it.
    std::optional<DateTime> nextStart;
    static constexpr std::string_view nextStartColumn = "NextStartTime";
    /// The length of a brawl, in minutes.
    int warTimer = 0;
    /// The members of a team.
    int maxMember = 0;
    /// How many superstars a member's line-ups must have together.
    int MinSuperstarsRequired = 0;
    /// How many of each consumable a fight allows.
    int consumableLimit = 1;
    /// The places of a member's line-ups, of which there are up to three.
    std::vector<const FightCardSlotTemplateData*> slots;
    /// Null without prizes.
    const FactionFeudLeaderboardData* leaderboard = nullptr;
    std::string scoringID;

    /// The feud's emblem, and the picture at the edge of its line-ups. An empty path means that there is none.
    std::string battleHubOTAArt;
    std::string backgroundOTAArt;
    Color primaryColor1, primaryColor2, secondaryColor1, secondaryColor2;

    void Populate(const JsonObject& row) override;
    /// The same for a row that the server sends, which may lack times.
    void Read(const JsonObject& row);

    /// The row of the same feud at another time. All times are Unix seconds.
    JsonObject MakeRow(std::string_view id, int64_t prior, int64_t start, int64_t end) const;

    bool IsBeforeStart() const;
    /// The row of home's carousel, which differs between the preparation and the feud itself.
    const std::string& GetEventCarouselID() const;

private:
    JsonObject row;
    std::string carouselIdWhileOpen;
    std::string carouselIdWhilePreparing;
};

class FactionFeudDataManager : public DataManager<FactionFeudDataManager, FactionFeudData> {
public:
    FactionFeudDataManager();
};
