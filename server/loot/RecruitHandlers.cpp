#include <algorithm>

#include "loot/rules/Promotion.h"
#include "net/protocol/PromotionRecords.h"
#include "net/protocol/RosterRecords.h"
#include "profile/tables/CurrencyData.h"
#include "server/factions/FactionChat.h"
#include "server/factions/FactionProfiles.h"
#include "server/factions/Factions.h"
#include "server/fightcards/PlayerFightCards.h"
#include "server/frame/Deeds.h"
#include "server/frame/Handlers.h"
#include "server/frame/RequireRow.h"
#include "server/profile/StoredPlayer.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/PosterData.h"

namespace {

void TellOfRecruit(Call& call, const WrestlerItem& recruit) {
    Deeds::Tell(call, {"recruit", {recruit.Form->ID}});
    Factions& factions = Factions::Of(call);
    const StoredFaction* faction = factions.FindOf(call.playerId);
    if (!faction) return;
    AllianceUserData& profile = factions.GetMember(call.playerId).profile;
    FactionProfiles::Refresh(call, profile);
    FactionChat::PostRosterSize(call, *faction, profile);
}

// A table may list the shards among the fees too, and then they are due only once.
void ChargeShardsAndFees(StoredPlayer& player, const WrestlerData& form, int shards,
                         std::span<const ItemDataStrings> fees) {
    const CurrencyData* shard = form.ShardType;
    if (shard && std::ranges::count(fees, shard->ID, &ItemDataStrings::CurrencyID) == 0)
        player.Charge(shard->ID, shards);
    player.Charge(fees);
}

// Only a group's first form is to be had for shards; the others come by promotion.
WrestlerUnlockedMessage UnlockWrestler(Call& call, const UnlockWrestlerRequest& request) {
    const WrestlerData& form = RequireRow<WrestlerDataManager>(request.characterId);
    const WrestlerDataManager& forms = WrestlerDataManager::Instance();
    const WrestlerData* first = forms.GetForm(form.SSGroupID, form.SSGroup->BaseRarity);
    if (!first) first = forms.GetLowestForm(form.SSGroupID);
    if (!form.ShardType || &form != first) Refuse(ErrorCode::BadRequest);
    StoredPlayer& player = StoredPlayer::Of(call);
    const JsonObject transaction = player.BeginTransaction("progression", "Superstar Recruit").ToJson();
    const WrestlerItem& wrestler = player.AddWrestler(form);
    ChargeShardsAndFees(player, form, form.UnlockShardCost, form.UnlockCurrency);
    TellOfRecruit(call, wrestler);
    return {{wrestler.ToServerRecord(), transaction}};
}
HANDLER(UnlockWrestler);

// The poster stands in for the shards, and the fee is the same.
WrestlerRecruitedMessage RecruitWrestler(Call& call, const RecruitWrestlerRequest& request) {
    const PosterData& poster = RequireRow<PosterDataManager>(request.posterId);
    if (!poster.WrestlerToRecruit) Refuse(ErrorCode::BadRequest);
    StoredPlayer& player = StoredPlayer::Of(call);
    const JsonObject transaction = player.BeginTransaction("progression", "Superstar Recruit").ToJson();
    player.TakePoster(poster);
    const WrestlerItem& wrestler = player.AddWrestler(*poster.WrestlerToRecruit);
    player.Charge(wrestler.Form->UnlockCurrency);
    TellOfRecruit(call, wrestler);
    return {{wrestler.ToServerRecord(), transaction}};
}
HANDLER(RecruitWrestler);

WrestlerPromotedMessage EvoWrestler(Call& call, const EvoWrestlerRequest& request) {
    StoredPlayer& player = StoredPlayer::Of(call);
    WrestlerItem& wrestler = player.RequireWrestler(request.characterId);
    const WrestlerData& form = *wrestler.Form;
    const WrestlerData* next = Promotion::GetNextForm(wrestler);
    if (!next) Refuse(ErrorCode::LimitReached);
    PlayerFightCards::RequireFree(call, wrestler);

    const int talentBefore = wrestler.Talent();
    player.BeginTransaction("progression", "Superstar Evolve");
    ChargeShardsAndFees(player, form, form.PromotionShardCost, form.PromoteCurrency);
    Promotion::Apply(wrestler, *next);
    for (const char* condition : {"evo", "Rarity"}) Deeds::Tell(call, {condition, {next->ID}});
    Deeds::Tell(call, {"Talent", {next->ID}, wrestler.Talent() - talentBefore});
    return {wrestler.ToServerRecord()};
}
HANDLER(EvoWrestler);

}  // namespace
