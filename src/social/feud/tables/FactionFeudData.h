#pragma once

#include <array>

#include "core/tables/DataManager.h"
#include "core/time/DateTime.h"
#include "engine/base/Color.h"

class FactionFeudLeaderboardData;
class FightCardSlotTemplateData;

/// A feud between factions: its rules, its look, and when it takes place. The server holds the feuds of the table one
/// after the other and begins again after the last. It tells each as a row of its own.
class FactionFeudData : public LoadableData {
public:
    static constexpr int MAX_SLOT = 3;

    /// A text key.
    std::string Name;
    /// Teams prepare from `priorTime`, join from `startTime`, and score until `endTime`. In the table, these are the
    /// times of the first round.
    DateTime priorTime;
    DateTime startTime;
    DateTime endTime;
    /// The length of a brawl, in minutes.
    int warTimer = 0;
    /// The members of a team.
    int maxMember = 0;
    /// How many superstars a member's line-ups must have together.
    int MinSuperstarsRequired = 0;
    /// How many of each consumable a fight allows.
    int consumableLimit = 1;
    /// The places of a member's line-ups. None is null.
    std::array<const FightCardSlotTemplateData*, MAX_SLOT> slots{};
    /// Null without prizes.
    const FactionFeudLeaderboardData* leaderboard = nullptr;
    std::string scoringID;

    /// The feud's picture; an empty path means that there is none.
    std::string battleHubOTAArt;
    Color primaryColor1, primaryColor2, secondaryColor1, secondaryColor2;

    void Populate(const JsonObject& row) override;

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
