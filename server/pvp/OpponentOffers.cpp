#include "server/pvp/OpponentOffers.h"

#include <numeric>

#include "core/util/QelRandom.h"
#include "modes/lineup/rules/LineupRules.h"
#include "modes/pvp/tables/PVPConfigData.h"
#include "modes/pvp/tables/PVPLeaderboardData.h"
#include "server/frame/Call.h"
#include "server/profile/StoredPlayer.h"
#include "server/pvp/TournamentTeam.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

constexpr int mostRealOpponents = 3;
constexpr int fewestOpponents = 3;
/// A team of the cast has at least this share of the talent of the player's best one.
constexpr double weakestTeam = 0.85;
/// The row of a league may keep it weaker, but not below this share: the best players begin each tournament in the
/// lowest league, too.
constexpr double weakestTeamOfLeague = 0.5;
/// So many rank points above the lowest league, it may have twice that talent.
constexpr double pointsToDoubleTalent = 100;
/// Over so many rank points, the weakest teams gain the talent of the player's best one, until the league allows no
/// more.
constexpr double pointsToOutgrowPlayer = 500;

/// The talent of the best team that the player could send. The injured count, since they can be healed.
int GetBestTalent(Call& call) {
    const LineupRules rules{.mode = MatchMode::PVP};
    std::vector<int> talents;
    for (const WrestlerPtr& wrestler : StoredPlayer::Of(call).GetWrestlers()) {
        if (rules.IsAvailable(*wrestler)) talents.push_back(wrestler->Talent());
    }
    std::ranges::sort(talents, std::greater());
    talents.resize(std::min<size_t>(talents.size(), TournamentTeam::mostFighters));
    return std::accumulate(talents.begin(), talents.end(), 0);
}

/// The talent of those whom the cast sends against the player. It follows his best team, so he has rivals however good
/// he gets; but they keep to the most that his league's row allows. In the lowest league they send nobody whom a
/// newcomer could not beat, and above it they get bolder bit by bit.
TalentLimits GetTalentLimits(Call& call, const TournamentPlace& own) {
    const PVPLeaderboardDataManager& leagues = PVPLeaderboardDataManager::Instance();
    const PVPLeaderboardData* second = leagues.GetLeagueAbove(*leagues.GetData(0));
    const int climbed = second ? std::max(own.points - second->RankPointRangeStart, 0) : 0;
    const int best = GetBestTalent(call);
    const int least = static_cast<int>(best * (weakestTeam + climbed / pointsToOutgrowPlayer));
    const int mostOfLeague =
        std::max(leagues.GetLeagueFor(own.points).BotMaxTalent, static_cast<int>(best * weakestTeamOfLeague));
    return {.least = std::min(least, mostOfLeague),
            .most = static_cast<int>(best * (1 + climbed / pointsToDoubleTalent))};
}

OpponentOffers::Offer MakeOffer(Call& call, const TournamentPlace& own, const TournamentPlace& opponent) {
    const auto [win, loss] = own.GetDeltas(opponent);
    return {.opponentId = opponent.id, .winDelta = win, .loseDelta = loss, .talent = GetTalentLimits(call, own)};
}

}  // namespace

TalentLimits OpponentOffers::GetAttackerTalent(Call& call, const TournamentPlace& own) {
    return {.most = GetTalentLimits(call, own).most};
}

const std::vector<OpponentOffers::Offer>& OpponentOffers::List(Call& call, const TournamentTable& table, bool renew) {
    const auto isShielded = [&](const Offer& offer) {
        const std::optional<TournamentPlace> place = table.Find(offer.opponentId);
        return !place || place->IsShielded();
    };
    if (renew || std::ranges::count_if(offers, std::not_fn(isShielded)) < fewestOpponents) Choose(call, table);
    std::erase_if(offers, isShielded);
    return offers;
}

// Real players come first. Of the cast, some of those nearest in points are chosen, and if possible none twice.
void OpponentOffers::Choose(Call& call, const TournamentTable& table) {
    const TournamentPlace own = *table.Find(call.playerId);
    std::vector<TournamentPlace> places = table.List();
    const auto wasOffered = [&](const TournamentPlace& place) {
        return std::ranges::count(offers, place.id, &Offer::opponentId) > 0;
    };
    std::erase_if(places, [&](const TournamentPlace& place) { return place.id == own.id || place.IsShielded(); });
    std::ranges::sort(places, {}, [&](const TournamentPlace& place) { return std::abs(place.points - own.points); });
    std::vector<TournamentPlace> chosen;
    for (const TournamentPlace& place : places) {
        if (chosen.size() < mostRealOpponents && !place.castMember) chosen.push_back(place);
    }
    const size_t count = PVPConfigDataManager::Get().opponentCount;
    std::erase_if(places, [&](const TournamentPlace& place) { return !place.castMember || wasOffered(place); });
    places.resize(std::min(places.size(), 2 * count));
    while (chosen.size() < count && !places.empty()) {
        const auto next = places.begin() + QelRandom::GetRandomIndex(static_cast<int>(places.size()));
        chosen.push_back(*next);
        places.erase(next);
    }
    offers.clear();
    for (const TournamentPlace& place : chosen) offers.push_back(MakeOffer(call, own, place));
}

const OpponentOffers::Offer& OpponentOffers::OfferRevenge(Call& call, const TournamentTable& table,
                                                          const TournamentPlace& attacker,
                                                          const std::string& revengeId) {
    const TournamentPlace own = *table.Find(call.playerId);
    revenge = MakeOffer(call, own, attacker);
    revenge.revengeId = revengeId;
    revenge.talent = GetAttackerTalent(call, own);
    return revenge;
}

const OpponentOffers::Offer* OpponentOffers::Find(const std::string& opponentId, const std::string& revengeId) const {
    if (!revengeId.empty())
        return revenge.opponentId == opponentId && revenge.revengeId == revengeId ? &revenge : nullptr;
    const auto offer = std::ranges::find(offers, opponentId, &Offer::opponentId);
    return offer == offers.end() ? nullptr : &*offer;
}
