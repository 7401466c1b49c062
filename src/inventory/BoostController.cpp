#include "inventory/BoostController.h"

#include "engine/scene/ComponentClass.h"
#include "modes/fightcards/IFightCards.h"
#include "profile/PlayerInfoScript.h"
#include "social/feud/IFeud.h"
#include "superstars/LinkBonusController.h"
#include "superstars/rules/WrestlerItem.h"

COMPONENT(BoostController);

namespace {

const EraAndStableData* FindRow(const std::optional<LinkBonusItem>& link) {
    return link ? EraAndStableDataManager::Instance().GetData(link->link_ID, AllowNull) : nullptr;
}

}  // namespace

BuffSetup BoostController::MakeBuffSetup(LineUp player, LineUp opponent) {
    BuffSetup setup{.mode = GameStateData::Current().GetMatchMode(),
                    .user = {.lineUp = {player.begin(), player.end()}, .trophyBoosts = GetTrophyBoosts()},
                    .opponent = {.lineUp = {opponent.begin(), opponent.end()}}};
    if (const Ref<LinkBonusController> links = LinkBonusController::Instance()) {
        setup.user.link = FindRow(links->p1_active_link);
        setup.opponent.link = FindRow(links->p2_active_link);
    }
    if (setup.mode == MatchMode::FC) setup.user.slotBuckets = Neighbour<IFightCards>().GetCurrentSlotBuckets();
    if (setup.mode == MatchMode::FF) setup.user.slotBuckets = Neighbour<IFeud>().GetFeudSlotBuckets();
    return setup;
}

std::vector<const BoostData*> BoostController::GetTrophyBoosts() {
    return ParseTrophyBoosts(Neighbour<IFeud>().GetTrophyBoostText());
}

void BoostController::UpdatePreviewBoosts(LineUp player, LineUp opponent) {
    previewTables = BuildPreviewBoosts(MakeBuffSetup(player, opponent));
}

BuffedHealth BoostController::GetHealthInBattle(PlayerType side, const WrestlerPtr& wrestler) const {
    const bool isOpponent = side == PlayerType::Opponent;
    const BuffedHealth health = GetWrestlerHealthBoost(previewTables, side, *wrestler, isOpponent);
    const GameStateData& battle = GameStateData::Current();
    const bool isScaled =
        isOpponent && battle.CurrentActiveQuest && std::ranges::count(battle.OpponentWrestlers, wrestler) > 0;
    if (!isScaled) return health;
    const float factor = battle.CurrentActiveQuest->AIStatsFactors[static_cast<size_t>(WrestlerStat::HP)];
    const int max = static_cast<int>(std::ceil(static_cast<float>(health.max) * factor));
    return {CombatantBuffs::KeepHealthShare(health.current, health.max, max), max};
}

std::vector<BuffData> BoostController::GetPreviewBuffs(PlayerType side, const WrestlerItem& wrestler) const {
    return previewTables.GetBuffs(side, wrestler.Form->SSGroupID);
}

int BoostController::GetBoostCountOfWrestler(PlayerType side, const WrestlerItem& wrestler) const {
    const auto isCounted = [](const BuffData& buff) { return buff.Source != BuffSource::Gear; };
    return static_cast<int>(std::ranges::count_if(GetPreviewBuffs(side, wrestler), isCounted));
}
