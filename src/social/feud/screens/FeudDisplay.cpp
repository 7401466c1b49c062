#include "social/feud/screens/FeudDisplay.h"

FeudDisplay GetFeudDisplay(FactionFeudManager::State state, bool isJoined, bool isOppSelected) {
    using enum FactionFeudManager::State;
    switch (state) {
    case Inactive: return FeudDisplay::Ended;
    case Searching: return FeudDisplay::PendingSearching;
    case Brawling: return isOppSelected ? FeudDisplay::BrawlingClaimedOpp : FeudDisplay::BrawlingNoOpp;
    case Upcoming:
    case Active: break;
    }
    return isJoined ? FeudDisplay::PendingJoined : FeudDisplay::PendingUnjoined;
}

FeudMove GetFeudMove(FeudDisplay shown, FeudDisplay next) {
    const auto isBrawl = [](FeudDisplay display) {
        return display == FeudDisplay::BrawlingNoOpp || display == FeudDisplay::BrawlingClaimedOpp;
    };
    if (next == FeudDisplay::Ended) return FeudMove::Close;
    return isBrawl(shown) == isBrawl(next) ? FeudMove::Redraw : FeudMove::ChangePage;
}

std::optional<FactionFeudManager::Show> FindUnseenShow(const FactionFeudManager& feuds) {
    using enum FactionFeudManager::Show;
    const auto isUnseen = [](FactionFeudManager::Show show, const std::string& id) {
        return !id.empty() && !FactionFeudManager::HasSeen(show, id);
    };
    const bool isFighting = feuds.GetTeam() && feuds.GetOpponentTeam() && feuds.IsPlayerTeamSet();
    if (isFighting && isUnseen(OpponentFound, feuds.GetTeam()->brawlID)) return OpponentFound;
    // Some servers still name the teams of an earlier feud.
    const bool hasFought = feuds.GetPreviousTeam() && feuds.GetPreviousOpponentTeam() &&
                           feuds.GetPreviousTeam()->feudID == feuds.GetFeud()->ID;
    if (hasFought && isUnseen(BrawlEnd, feuds.GetPreviousTeam()->brawlID)) return BrawlEnd;
    return feuds.HasUnseenResult() ? std::optional(FeudEnd) : std::nullopt;
}

std::vector<FactionFeudLeaderboardEntryData> FindTopFactions(
    const std::vector<FactionFeudLeaderboardEntryData>& leaderboard, int ownRank, size_t count) {
    std::vector top(leaderboard.begin(), leaderboard.begin() + std::min(count, leaderboard.size()));
    const auto own = std::ranges::find(leaderboard, ownRank, &FactionFeudLeaderboardEntryData::rank);
    if (own != leaderboard.end() && own - leaderboard.begin() >= std::ssize(top)) top.back() = *own;
    return top;
}
