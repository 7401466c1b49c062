#pragma once

#include "core/Singleton.h"
#include "inventory/rules/BuffSources.h"

/// Feeds the scene-free buff rules from the player's profile, and keeps the buffs that the screens before a match
/// show. A fight takes its `BuffSetup` from here and then owns its buffs. See docs/buffs.md.
class BoostController : public Singleton<BoostController> {
public:
    using LineUp = std::span<const WrestlerPtr>;

    /// Adds to two line-ups the pending match's mode, their active links, and the player's trophy and slot buckets.
    static BuffSetup MakeBuffSetup(LineUp player, LineUp opponent);
    /// The boosts of the trophy that the player's faction holds.
    static std::vector<const BoostData*> GetTrophyBoosts();

    void UpdatePreviewBoosts(LineUp player, LineUp opponent);
    /// The health that the wrestler will have in the pending match. It scales its own opponents' stats.
    BuffedHealth GetHealthInBattle(PlayerType side, const WrestlerPtr& wrestler) const;
    std::vector<BuffData> GetPreviewBuffs(PlayerType side, const WrestlerItem& wrestler) const;
    /// The number on a wrestler's boost badge, which leaves out what gear gives.
    int GetBoostCountOfWrestler(PlayerType side, const WrestlerItem& wrestler) const;

private:
    /// They are empty until the first update.
    BuffTables previewTables;
};
