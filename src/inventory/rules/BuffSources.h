#pragma once

#include "battle/fight/rules/buffs/BuffTables.h"
#include "battle/rules/MatchMode.h"
#include "inventory/rules/SlotBucket.h"

class BoostData;

/// All that the buffs of a match come from, as plain data. In the game `BoostController` fills it from the profile.
struct BuffSetup {
    struct Side {
        /// Nobody behind an empty place counts.
        std::vector<WrestlerPtr> lineUp = {};
        /// The row of the side's active link, if it has one.
        const EraAndStableData* link = nullptr;
        /// From the trophy that the side's faction has won.
        std::vector<const BoostData*> trophyBoosts = {};
        /// Of a fight card or a feud.
        std::vector<SlotBucket> slotBuckets = {};
    };

    MatchMode mode = MatchMode::PVE;
    Side user = {};
    Side opponent = {};

    const Side& Get(PlayerType side) const { return side == PlayerType::User ? user : opponent; }
};

/// The boosts of a trophy's text, whose ids stand between semicolons. Each counts once; unknown ids are skipped.
std::vector<const BoostData*> ParseTrophyBoosts(std::string_view trophyBoost);
/// In this order: trophy, skin collection, slot buckets, and the boosts whose window is open.
std::vector<const BoostData*> GetWrestlerBoosts(const WrestlerItem& wrestler, const BuffSetup::Side& side,
                                                MatchMode mode);
/// One buff for each distinct boost, with the values of repeated ones added up.
std::vector<BuffData> GetBuffList(std::span<const BoostItem* const> boosts);
/// The computer's own wrestlers have other trainer buffs than those that a player has trained.
TrainerType GetTrainerFilterTypeByGameMode(PlayerType side, MatchMode mode);

/// The buffs as the screens before a match show them: a wrestler has the colour advantage if any opponent is of the
/// class that he beats, and no debuff counts.
BuffTables BuildPreviewBoosts(const BuffSetup& setup);

/// The buffs of a running fight, which owns them. A new wave needs new ones.
class FightBuffs {
public:
    /// Gathers the buffs once, with the first wrestler of each side in the ring.
    explicit FightBuffs(BuffSetup setup);

    /// Says who is in the ring now. The colour advantage and the debuffs follow these two.
    void UpdateFightBoosts(const WrestlerItem& user, const WrestlerItem& opponent);

    const BuffTables& GetTables() const { return tables; }
    std::vector<BuffData> GetCurrentBuffsInBattle(PlayerType side, const WrestlerItem& wrestler) const;

private:
    BuffSetup setup;
    BuffTables tables;
};

/// A wrestler's health after the buffs on health.
struct BuffedHealth {
    int current = 0;
    int max = 0;
};
/// With `storedHealth`, what has come back since the last fight is left out.
BuffedHealth GetWrestlerHealthBoost(const BuffTables& tables, PlayerType side, const WrestlerItem& wrestler,
                                    bool storedHealth = false);
/// For the roster, where no match is pending and only trainers count.
BuffedHealth GetWrestlerHealthWithTrainerBuffR15(const WrestlerItem& wrestler, bool storedHealth = false);
