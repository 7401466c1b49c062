/*
 * Keeps the home screen's knowledge of tournaments fresh on arrival and puts the known tournament
 * into the carousel. Both steps start from the same active tournament and treat an end equal to
 * the present server time as over, so either can send the request for the next one.
 */
#include "core/time/ServerClock.h"
#include "frontend/carousel/LimitedTimeEventList.h"
#include "frontend/home/HomeSteps.h"
#include "modes/pvp/IPvp.h"
#include "ui/framework/screens/ITutorial.h"

namespace {

// The next tournament begins when this one ends, and only the server knows it.
void RequestNextTournament() {
    const auto tournament = Neighbour<IPvp>().GetActiveTournament();
    const bool isRunning = tournament && tournament->end > QZUtils::ServerTimeUtc();
    if (!isRunning && Neighbour<ITutorial>().IsFTUEComplete()) Neighbour<IPvp>().RequestTournaments();
}
AT_HOME(Arrival, 70, RequestNextTournament);

void AddTournamentCard(LimitedTimeEventList& list) {
    if (const std::optional<IPvp::Tournament> tournament = Neighbour<IPvp>().GetActiveTournament()) {
        // The card is built from the local copy, so it still shows the ended tournament, whatever
        // the request changes.
        if (tournament->end <= QZUtils::ServerTimeUtc()) RequestNextTournament();
        list.Add(tournament->carouselId,
                 {.id = tournament->tournamentId,
                  .link = "dat.action.tournament",
                  .name = tournament->seasonName,
                  .picture = tournament->logo.empty() ? tournament->bannerArt : tournament->logo,
                  .cardTemplate = tournament->cardTemplate,
                  .end = tournament->end});
    }
}
CAROUSEL(80, AddTournamentCard);

}  // namespace
