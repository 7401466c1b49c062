#pragma once

#include <functional>
#include <optional>
#include <string>

#include "core/Neighbour.h"
#include "core/time/DateTime.h"
#include "engine/base/Completion.h"

class RewardEntry;
enum class MenuType;

/// The tournaments between players.
class IPvp {
public:
    static constexpr Presence presence = Presence::Sometimes;

    struct Tournament {
        std::string seasonId;
        std::string tournamentId;
        /// A text key.
        std::string seasonName = {};
        std::string bannerArt = {};
        DateTime end = {};
        /// Its row in db_EventCarousel, by which home's carousel shows it.
        std::string carouselId = "Tournament";
        /// The short name of that card, if it is not the usual one.
        std::string cardTemplate = {};
        std::string logo = {};
        /// The player has not looked at it yet.
        bool isNew = false;
        /// The season is there for the first time.
        bool isNewSeason = false;
    };
    struct Standing {
        int elo = 0;
        int fame = 0;
    };

    virtual std::optional<Tournament> GetActiveTournament() const { return {}; }
    /// None until the player's PvP record has come from the server. The result of a match changes it.
    virtual std::optional<Standing> GetStanding() const { return {}; }
    /// Asks the server for the running tournaments, which the home screen advertises.
    virtual void RequestTournaments() {}
    /// Asks for the tournaments unless one is running, and then for the player's record unless it is known.
    virtual void RefreshTournamentAndStanding(Completion loaded) { loaded.Done(); }

    /// A milestone of the season that the player has yet to pass, or the reward of his league or a higher one.
    struct Prize {
        /// Both names are translated. A milestone has no league.
        std::string seasonName;
        std::string leagueName;
        std::string leagueId;
        /// The fame of the milestone, and how much of it the player lacks; -1 for a league.
        int famePoints = -1;
        int missingFame = 0;
        int secondsLeft = 0;
    };
    /// Tells `found` of the first milestone and the first league with a wanted reward, once the server has answered.
    virtual void FindPrizes(std::function<bool(const RewardEntry&)> /*isWanted*/,
                            std::function<void(Prize)> /*found*/) {}
    /// The hub opens that page as soon as it is shown.
    virtual void OpenPageNext(MenuType /*page*/) {}
    /// Shows what that league gets, or else, if `famePoints` is not negative, the milestone.
    virtual void ShowReward(std::string_view /*leagueId*/, int /*famePoints*/) {}
};
