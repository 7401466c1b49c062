#pragma once

#include <array>
#include <optional>
#include <vector>

#include "battle/fight/scene/Ring.h"
#include "battle/fight/scene/WrestlerModel.h"

/// The wrestlers of both sides, and who belongs where. A sequence only changes these facts; whoever is not in his
/// place then goes there by himself, and rests in the way that suits the fight.
class RingCast {
public:
    static constexpr int nobody = -1;

    struct Team {
        std::vector<Ref<WrestlerModel>> models;
        /// He is the one in the ring.
        int active = 0;
        /// These partners have run in for a moment, and each has a mark of his own.
        std::vector<int> guests;
        /// He deals or takes the blow at hand. If he is a guest, the active one makes room for him.
        int front = nobody;
        /// He has been relieved, and keeps the fighting mark until he has slapped hands.
        int relieved = nobody;
        /// The team is being presented outside the ring, and nobody of it goes anywhere yet.
        bool isWaiting = false;
        /// The outline of the active one pulses.
        bool isFlashing = false;
    };
    struct Hold {
        RingHold kind = RingHold::Pin;
        std::string act;
        RingSeat holder;
        RingSeat held;
    };

    std::optional<Hold> hold;
    std::optional<PlayerType> charging;
    std::optional<PlayerType> worried;
    std::optional<PlayerType> winner;

    Team& GetTeam(PlayerType side) { return teams[static_cast<size_t>(side)]; }
    const Team& GetTeam(PlayerType side) const { return teams[static_cast<size_t>(side)]; }
    /// Both are empty if there is no such wrestler.
    Ref<WrestlerModel> Find(RingSeat seat) const;
    Ref<WrestlerModel> FindActive(PlayerType side) const { return Find({side, GetTeam(side).active}); }
    template <class Visit>
    void ForEach(Visit visit) const;

    /// Brings a wrestler to the front, as a guest unless he is the active one.
    void Call(RingSeat seat);
    /// Brings all partners of a side in as guests.
    void CallPartners(PlayerType side);
    /// Lets a wrestler get up who lies on the mat.
    void Wake(RingSeat seat) const;
    /// Sends the guests back, and ends all else that lasts only for a sequence.
    void EndInterlude();
    bool IsInHold(RingSeat seat) const { return hold && (seat == hold->holder || seat == hold->held); }
    /// Whether he has arrived and does nothing else. That is true of a wrestler who does not exist.
    bool IsInPlace(RingSeat seat) const;
    /// Whether he can be struck: he may still be reeling, but not on his way or on his back.
    bool IsInReach(RingSeat seat) const;
    /// Where a newcomer stands before he climbs in.
    static Mark GetAisleMark(PlayerType side);

    /// Sends all who are free on their way, and lets them step aside for each other.
    void Update();
    /// Puts everybody in his place at once.
    void Settle();
    void Settle(WrestlerModel& model) const;
    /// Tells the set where the bodies are, for camera, ropes and shadows.
    void Report(const Ring::Set& set) const;

private:
    int GetFront(PlayerType side) const;
    /// His place among the partners who are still in the fight.
    int GetRank(RingSeat seat) const;
    Mark GetApronMark(RingSeat seat) const;
    Mark GetHome(RingSeat seat) const;
    std::string_view GetRest(const WrestlerModel& model) const;
    /// One who wants to go to the fighting mark waits until his partner has left the front of the ring.
    bool IsPartnerInTheWay(RingSeat seat) const;
    void SendHome(WrestlerModel& model) const;
    /// Of two who would run into each other, the one with the higher number steps aside.
    int GetRightOfWay(const WrestlerModel& model) const;
    void GiveWay(WrestlerModel& model) const;

    std::array<Team, 2> teams;
};

template <class Visit>
void RingCast::ForEach(Visit visit) const {
    for (const Team& team : teams) {
        for (const Ref<WrestlerModel>& model : team.models) {
            if (model) visit(*model);
        }
    }
}
