#include "net/protocol/HealingRecords.h"
#include "profile/tables/CurrencyData.h"
#include "server/fightcards/PlayerFightCards.h"
#include "server/frame/Handlers.h"
#include "server/profile/StoredPlayer.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

void ChargeForHealing(Call& call, int packs) {
    StoredPlayer& player = StoredPlayer::Of(call);
    if (player.HasInfiniteHearts()) return;
    player.BeginTransaction("use", "Health Refill");
    player.Charge(CurrencyIds::HealthPack, packs);
}

// Nobody is healed during a fight card.
WrestlerItem& RequirePatient(Call& call, std::string_view wrestlerId) {
    WrestlerItem& wrestler = StoredPlayer::Of(call).RequireWrestler(wrestlerId);
    PlayerFightCards::RequireFree(call, wrestler);
    return wrestler;
}

JsonObject HealToFull(Call& call, std::string_view wrestlerId) {
    WrestlerItem& wrestler = RequirePatient(call, wrestlerId);
    ChargeForHealing(call, wrestler.GetRequiredHealthPackCountToMaxHealth());
    wrestler.RestoreFullHealth();
    return wrestler.ToServerRecord();
}

WrestlerHealedMessage HealWrestler(Call& call, const HealWrestlerRequest& request) {
    WrestlerItem& wrestler = RequirePatient(call, request.wrestlerId);
    const HealthRules rules = wrestler.GetHealthRules();
    ChargeForHealing(call, wrestler.health.GetPacksForOneHeal(rules));
    wrestler.health.HealOnce(rules);
    return {wrestler.ToServerRecord()};
}
HANDLER(HealWrestler);

WrestlerHealedMessage HealWrestlerMax(Call& call, const HealWrestlerMaxRequest& request) {
    return {HealToFull(call, request.wrestlerId)};
}
HANDLER(HealWrestlerMax);

// Nobody needs to be named twice, and a list without end would keep all other players waiting.
WrestlersHealedMessage HealWrestlerListMax(Call& call, const HealWrestlerListMaxRequest& request) {
    if (request.wrestlerIds.size() > StoredPlayer::Of(call).GetWrestlers().size()) Refuse(ErrorCode::BadRequest);
    WrestlersHealedMessage healed;
    for (const std::string& wrestlerId : request.wrestlerIds) healed.wrestlers.push_back(HealToFull(call, wrestlerId));
    return healed;
}
HANDLER(HealWrestlerListMax);

/// Lets a play or a test hurt a wrestler without a fight: `server give Damage_CH_comet 500`.
bool GiveDamage(Call& call, const std::string& itemId, int amount) {
    constexpr std::string_view prefix = "Damage_";
    if (!itemId.starts_with(prefix)) return false;
    WrestlerItem& wrestler = StoredPlayer::Of(call).RequireWrestler(itemId.substr(prefix.size()));
    wrestler.health.SetShown(wrestler.GetCurrentHP() - amount, wrestler.GetHealthRules());
    call.Send(WrestlerHealedMessage{wrestler.ToServerRecord()});
    return true;
}
ON_GIFT(GiveDamage);

}  // namespace
