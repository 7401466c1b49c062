#pragma once

#include <span>

#include "loot/rules/RewardEntry.h"
#include "modes/pve/rules/CampaignProgress.h"
#include "net/protocol/CampaignRecords.h"

class Call;
class GachaWeightTable;
struct QuestLoot;

/// What the server stores of a player's campaign.
struct StoredCampaign {
    static constexpr std::string_view stateKey = "campaign";
    CampaignProgress progress;
    /// The best stars ever won in limited-time leagues.
    CampaignProgress lifetime;
    std::string lastActiveQuest;
    std::string lastActiveQuestMain;

    void Describe(WireFields& f) {
        f("progress", progress);
        f("lifetime", lifetime);
        f("lastActiveQuest", lastActiveQuest);
        f("lastActiveQuestMain", lastActiveQuestMain);
    }
};

/// What one win has granted. The rewards are as `StoredPlayer::Grant` returned them.
struct QuestPrizes {
    int rankXP = 0;
    int factionXP = 0;
    std::optional<RewardEntry> firstClearPrize = {};
    std::vector<RewardEntry> baseRewards = {};
    /// There is none if the quest has no loot table.
    std::vector<RewardEntry> lootBoxes = {};
};

/// The asking player's campaign, for the length of one request. Where the player may not do something, an operation
/// refuses the whole request. The caller names the transaction.
class PlayerCampaign {
public:
    static PlayerCampaign& Of(Call& call);
    explicit PlayerCampaign(Call& call);

    /// Refuses with `UnknownId` unless it is a quest of a league and has opponents.
    static const QuestData& RequireQuest(std::string_view questId, int difficulty);

    /// Marks the quest as played. Refuses with `QuestLocked`, with `LimitReached` when no play is left, with
    /// `NotOwned`, with `NotNow` for an injured wrestler, and with `BadRequest` for a team that the quest does not
    /// admit.
    void Start(const QuestData& quest, std::span<const std::string> wrestlerIds);
    /// Records a win of at least one star, counts it against the replay limit, and grants its prizes with so many loot
    /// boxes. Refuses with `QuestLocked` and `LimitReached`.
    QuestPrizes Win(const QuestData& quest, int stars, int boxes);
    /// Rolls and grants the loot box of a star, counted from 0. A quest without loot tables gives none.
    std::optional<RewardEntry> OpenLootBox(const QuestData& quest, int boxIndex);
    /// A fight card keeps the fractions of health that a match's opponents have left for the next attempt.
    void KeepOpponentHealth(const QuestData& quest, std::span<const float> fractions);
    /// Charges a ticket for each fight and wins it with all stars, which the player must have earned before.
    std::vector<QuestPrizes> Skip(const QuestData& quest, int count);
    /// Charges the quest's price and gives all plays back. Refuses with `NotNow` while a play is left.
    void RefreshLimit(const QuestData& quest);
    /// Wins, without prizes, every quest of an easier difficulty and all that stand before this one in its table.
    void WinAllBefore(const QuestData& quest);

    PVEProgressMessage DescribeProgress();

private:
    /// It first opens the leagues that are due.
    void RequireRunning(const QuestData& quest);
    void RequirePlays(const QuestData& quest, int count) const;
    void CheckTeam(const QuestData& quest, std::span<const std::string> wrestlerIds) const;
    QuestLoot GetLoot(const QuestData& quest) const;
    std::optional<RewardEntry> RollBox(const QuestLoot& loot, int boxIndex);
    std::optional<RewardEntry> Roll(const GachaWeightTable& table);

    Call& call;
    StoredCampaign& stored;
    CampaignProgress& progress;
};
