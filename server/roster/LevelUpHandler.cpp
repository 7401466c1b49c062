#include "net/protocol/LevelUpRecords.h"
#include "profile/tables/CurrencyData.h"
#include "roster/rules/LevelUp.h"
#include "server/frame/Deeds.h"
#include "server/frame/Handlers.h"
#include "server/profile/StoredPlayer.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

WrestlerLeveledUpMessage LevelUpWrestler(Call& call, const LevelUpWrestlerRequest& request) {
    StoredPlayer& player = StoredPlayer::Of(call);
    WrestlerItem& wrestler = player.RequireWrestler(request.wrestlerId);
    if (wrestler.IsMaxLevel() || wrestler.IsLevelCapped()) Refuse(ErrorCode::LimitReached);
    if (request.items.empty()) Refuse(ErrorCode::BadRequest);

    player.BeginTransaction("progression", "Superstar Level Up");
    std::vector<LevelUp::XpItem> items = LevelUp::ListItems(wrestler);
    for (const auto& [currencyId, amount] : request.items) {
        const auto item = std::ranges::find(items, currencyId, [](const auto& each) { return each.currency->ID; });
        if (item == items.end()) Refuse(ErrorCode::UnknownId);
        if (amount < 1) Refuse(ErrorCode::BadRequest);
        player.Charge(currencyId, amount);
        item->used = amount;
    }
    const int xp = LevelUp::GetUsedXp(items);
    player.Charge(CurrencyIds::SoftCurrency, LevelUp::GetCost(wrestler, xp));
    const int levelBefore = wrestler.Level();
    const int talentBefore = wrestler.Talent();
    LevelUp::AddXp(wrestler, xp);
    Deeds::Tell(call, {"levelSS", {wrestler.Form->ID}, wrestler.Level() - levelBefore});
    Deeds::Tell(call, {"Talent", {wrestler.Form->ID}, wrestler.Talent() - talentBefore});
    return {wrestler.ToServerRecord()};
}
HANDLER(LevelUpWrestler);

}  // namespace
