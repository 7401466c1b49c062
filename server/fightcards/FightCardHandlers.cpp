#include "modes/fightcards/tables/FightCardData.h"
#include "net/protocol/FightCardRecords.h"
#include "server/fightcards/PlayerFightCards.h"
#include "server/frame/Handlers.h"
#include "server/frame/RequireRow.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

JsonArray WriteRecords(const std::vector<WrestlerPtr>& wrestlers) {
    JsonArray records;
    for (const WrestlerPtr& wrestler : wrestlers) records.push_back(wrestler->ToServerRecord());
    return records;
}

JoinFightCardRequest::Reply JoinFightCard(Call& call, const JoinFightCardRequest& request) {
    const FightCardData& card = RequireRow<FightCardDataManager>(request.fightCardId);
    PlayerFightCards& cards = PlayerFightCards::Of(call);
    const std::string transactionId = cards.Join(card, request.characterIds);
    return {transactionId, WriteRecords(cards.GetLineup(*card.League))};
}
HANDLER(JoinFightCard);

ExitFightCardRequest::Reply ExitFightCard(Call& call, const ExitFightCardRequest& request) {
    const FightCardData& card = RequireRow<FightCardDataManager>(request.fightCardId);
    return {WriteRecords(PlayerFightCards::Of(call).Exit(card))};
}
HANDLER(ExitFightCard);

}  // namespace
