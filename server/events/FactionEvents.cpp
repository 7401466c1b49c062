#include "server/events/FactionEvents.h"

#include "modes/events/tables/RBEEventData.h"
#include "server/events/EventRivals.h"
#include "server/factions/Factions.h"

namespace {

/// What the players of a faction have scored in one run of an event.
struct FactionPoints {
    std::string eventId;
    int64_t start = 0;
    int points = 0;

    void Describe(WireFields& f) {
        f("eventId", eventId);
        f("start", start);
        f("points", points);
    }
};

struct StoredFactionPoints {
    static constexpr std::string_view stateKey = "eventPoints";
    std::vector<FactionPoints> runs;

    void Describe(WireFields& f) { f("runs", runs); }
};

/// A player who comes back later than this gets no letter about the run.
constexpr int64_t secondsKept = int64_t{60} * 24 * 60 * 60;
/// So many members whom the server plays reach the last milestone, if they play well.
constexpr int membersToTheTop = 5;

FactionPoints* FindPoints(std::vector<FactionPoints>& runs, const RunningEvent& running) {
    const auto known = std::ranges::find_if(
        runs, [&](const FactionPoints& run) { return run.eventId == running.event->ID && run.start == running.start; });
    return known == runs.end() ? nullptr : &*known;
}

}  // namespace

bool FactionEvents::IsInFaction(Call& call) {
    return Factions::Of(call).FindOf(call.playerId) != nullptr;
}

void FactionEvents::AddPoints(Call& call, const RunningEvent& running, int points) {
    auto& runs = call.State<StoredFactionPoints>(Factions::Of(call).FindOf(call.playerId)->data.ID).runs;
    std::erase_if(runs, [&](const FactionPoints& run) { return run.start < running.start - secondsKept; });
    FactionPoints* known = FindPoints(runs, running);
    if (!known) known = &runs.emplace_back(running.event->ID, running.start);
    known->points += points;
}

std::vector<EventStanding> FactionEvents::ListStandings(Call& call, const RunningEvent& running, int topPoints) {
    std::map<std::string, int> pointsOfCast;
    for (const EventStanding& member : ListRivals(running, topPoints / membersToTheTop))
        pointsOfCast[member.userId] = member.score;

    std::vector<EventStanding> standings;
    for (const StoredFaction* faction : Factions::Of(call).FindAll()) {
        const AllianceData& data = faction->data;
        EventStanding& standing = standings.emplace_back();
        standing.name = standing.allianceName = data.Name;
        standing.allianceId = data.ID;
        standing.allianceSymbol = data.Symbol;
        const auto* scored = FindPoints(call.State<StoredFactionPoints>(data.ID).runs, running);
        standing.score = scored ? scored->points : 0;
        for (const std::string& memberId : data.MemberIds) {
            standing.score += pointsOfCast[memberId];
            if (memberId == call.playerId) standing.userId = memberId;
        }
    }
    std::ranges::stable_sort(standings, std::greater(), &EventStanding::score);
    return standings;
}
