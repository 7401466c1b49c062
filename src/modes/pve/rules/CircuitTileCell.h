#pragma once

#include "modes/pve/rules/CampaignProgress.h"

/// A book or a single league at one difficulty.
struct CircuitProgressInfo {
    /// Whether any of its leagues is.
    bool Unlocked = false;
    /// The stars of each active league by its id, and their sum.
    std::map<std::string, StarProgress> Progress;
    StarProgress BookStars;
    /// The quests that are unlocked and were never played.
    int NewQuestStackCount = 0;
    /// The first active league.
    const LeagueData* League = nullptr;
};

/// The least and the greatest talent that some quests recommend. Without quests both are 0.
struct TalentRange {
    int min = 0;
    int max = 0;

    static TalentRange Of(const LeagueData& league, int difficulty);
    bool operator==(const TalentRange&) const = default;
};

/// What one tile of a list of leagues shows. The tile stands for its league's whole book, if that has one.
struct CircuitTileCell {
    const LeagueData* League = nullptr;
    /// A league outside a book always is.
    bool Unlocked = false;
    /// Its league is complete at every difficulty.
    bool Complete = false;
    /// These two are sums over all difficulties.
    StarProgress Progress = {};
    int TotalNewQuestStackCount = 0;
    /// The translated name of what must be won to open a locked tile.
    std::string LeagueNameForUnlock = {};
    /// By difficulty. One that is not offered or has no stars to win is left out.
    std::map<int, CircuitProgressInfo> ProgressInfo = {};

    /// The stars are taken from `lifetime` if that is given.
    static CircuitTileCell GetStarProgress(const LeagueData& league, const CampaignProgress& progress,
                                           const CampaignProgress* lifetime = nullptr);
    /// The stars of all books of the main line, at every difficulty.
    static StarProgress CountCampaignStars(const CampaignProgress& progress);

    /// The leagues of the book, or the single one.
    std::vector<const LeagueData*> GetLeagues() const;
    TalentRange GetRecommendedTalent(int difficulty) const;
};
