#include "server/fightcards/PlayerFightCards.h"

#include "core/params/MiscParams.h"
#include "core/time/ServerClock.h"
#include "loot/tables/GachaWeightTable.h"
#include "modes/fightcards/rules/CardOpponents.h"
#include "modes/fightcards/tables/FightCardData.h"
#include "modes/fightcards/tables/FightCardLootData.h"
#include "modes/fightcards/tables/FightCardRewardsData.h"
#include "modes/lineup/rules/LineupSlots.h"
#include "modes/pve/rules/CampaignRoute.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "net/protocol/HealingRecords.h"
#include "profile/tables/CurrencyData.h"
#include "server/frame/Call.h"
#include "server/profile/StoredPlayer.h"
#include "server/pve/PlayerCampaign.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

std::vector<const GachaWeightTable*> FindLootTables(const std::vector<std::string>& ids) {
    std::vector<const GachaWeightTable*> tables;
    for (const std::string& id : ids) tables.push_back(GachaWeightDataManager::Instance().GetData(id));
    return tables;
}

}  // namespace

PlayerFightCards& PlayerFightCards::Of(Call& call) {
    return call.Use<PlayerFightCards>();
}

PlayerFightCards::PlayerFightCards(Call& call)
    : call(call), stored(call.State<StoredFightCards>()), progress(call.State<StoredCampaign>().progress) {
    FreeEndedLineups();
    RefillTickets();
}

// The progress stays for a fight that is still running. The league's next window starts it anew.
void PlayerFightCards::FreeEndedLineups() {
    WrestlersHealedMessage released;
    for (auto& [leagueId, card] : stored.cards) {
        if (card.transactionId.empty()) continue;
        const LeagueData* league = LeagueDataManager::Instance().GetData(leagueId, AllowNull);
        const FightCardData* row = FightCardDataManager::Instance().FindByLeagueID(leagueId);
        // One that was entered while a clock was ahead has another end, and is over too.
        const bool isRunning = row && card.ends == row->GetEnd() && QZUtils::EpochTime() < card.ends;
        if (!league || isRunning) continue;
        for (const WrestlerPtr& wrestler : Release(*league, card))
            released.wrestlers.push_back(wrestler->ToServerRecord());
    }
    if (!released.wrestlers.empty()) call.Send(released);
}

void PlayerFightCards::RefillTickets() {
    const int64_t next = QZUtils::EpochTime(MiscParams::FightCardTicketRestoreDate());
    if (stored.ticketRefill == next) return;
    stored.ticketRefill = next;
    StoredPlayer& player = StoredPlayer::Of(call);
    const int missing =
        MiscParams::FightCardTicketMax() - player.GetCurrencyAmount(CurrencyIds::FightCardGenericTicket);
    if (missing > 0) player.Grant(CurrencyIds::FightCardGenericTicket, missing);
}

std::vector<WrestlerPtr> PlayerFightCards::Release(const LeagueData& league, StoredFightCards::Card& card) {
    const std::vector<WrestlerPtr> lineup = GetLineup(league);
    for (const WrestlerPtr& wrestler : lineup) wrestler->InFightCard = false;
    card.transactionId.clear();
    return lineup;
}

std::vector<WrestlerPtr> PlayerFightCards::GetLineup(const LeagueData& league) const {
    std::vector<WrestlerPtr> lineup;
    const LeagueStatus* status = progress.FindLeague(0, &league);
    for (const std::string& id : status ? status->characterIds : std::vector<std::string>()) {
        for (const WrestlerPtr& wrestler : StoredPlayer::Of(call).GetWrestlers()) {
            if (wrestler->Form->ID == id) lineup.push_back(wrestler);
        }
    }
    return lineup;
}

void PlayerFightCards::RequireFree(Call& call, const WrestlerItem& wrestler) {
    // This frees him if his card has ended.
    Of(call);
    if (wrestler.InFightCard || wrestler.InFactionFeud) Refuse(ErrorCode::NotNow);
}

void PlayerFightCards::Forget(const LeagueData& league) {
    if (LeagueStatus* status = progress.FindLeague(0, &league)) *status = {};
}

void PlayerFightCards::ForgetIfEnded(const LeagueData& league) {
    if (stored.cards[league.ID].transactionId.empty()) Forget(league);
}

StoredFightCards::Card& PlayerFightCards::GetRun(const FightCardData& card) {
    StoredFightCards::Card& run = stored.cards[card.League->ID];
    if (run.ends != card.GetEnd()) run = {.ends = card.GetEnd()};
    return run;
}

std::string PlayerFightCards::Join(const FightCardData& card, std::span<const std::string> wrestlerIds) {
    if (!card.CheckAvailability()) Refuse(ErrorCode::NotNow);
    StoredFightCards::Card& run = GetRun(card);
    if (!run.transactionId.empty()) Refuse(ErrorCode::NotNow);
    StoredPlayer& player = StoredPlayer::Of(call);
    std::vector<WrestlerPtr> lineup;
    for (const std::string& id : wrestlerIds) {
        if (!id.empty()) player.RequireWrestler(id);
        const auto owned = std::ranges::find(player.GetWrestlers(), id, [](const auto& one) { return one->Form->ID; });
        lineup.push_back(id.empty() ? nullptr : *owned);
    }
    if (LineupSlots(card.Slots).Check(lineup, card.MinSuperstarsRequired) != LineupSlots::Fault::None)
        Refuse(ErrorCode::BadRequest);

    if (run.usedFreePlays < card.FreePlays) {
        ++run.usedFreePlays;
    } else {
        player.BeginTransaction("buy", "fight_card");
        player.Charge(CurrencyIds::FightCardGenericTicket, card.TicketCost);
    }
    run.transactionId = fmt::format("{}-{}", card.ID, ++stored.joinCount);
    Forget(*card.League);
    progress.UpdateQuestStarCount(0, CampaignRoute::GetFirstQuest(*card.League, 0), QuestStatus::neverPlayed);
    LeagueStatus& status = *progress.FindLeague(0, card.League);
    status.characterIds.assign(wrestlerIds.begin(), wrestlerIds.end());
    for (const WrestlerPtr& wrestler : lineup) {
        if (!wrestler) continue;
        status.totalTalent += wrestler->Talent();
        wrestler->InFightCard = true;
    }
    return run.transactionId;
}

std::vector<WrestlerPtr> PlayerFightCards::Exit(const FightCardData& card) {
    const auto run = stored.cards.find(card.League->ID);
    if (run == stored.cards.end() || run->second.transactionId.empty()) return {};
    const std::vector<WrestlerPtr> released = Release(*card.League, run->second);
    Forget(*card.League);
    return released;
}

std::vector<WrestlerPtr> PlayerFightCards::GetOpponents(const QuestData& quest) const {
    const FightCardData* card = FightCardDataManager::Instance().FindByLeagueID(quest.League->ID);
    const std::vector<WrestlerPtr> lineup = GetLineup(*quest.League);
    return card && !lineup.empty() ? BuildCardOpponents(*card, lineup)[quest.ID] : std::vector<WrestlerPtr>();
}

QuestLoot PlayerFightCards::GetLoot(const QuestData& quest) const {
    const FightCardData* card = FightCardDataManager::Instance().FindByLeagueID(quest.League->ID);
    const std::vector<WrestlerPtr> opponents = GetOpponents(quest);
    if (opponents.empty()) return {};
    QuestLoot loot;
    const LeagueData::QuestList& quests = quest.League->GetQuests(0);
    const auto match = static_cast<size_t>(std::ranges::find(quests, &quest) - quests.begin());
    const FightCardRewardsData* tier = card->FindTier(progress.FindLeague(0, quest.League)->totalTalent);
    if (tier && match < tier->Items.size()) loot.firstPrize = tier->Items[match];
    if (card->LootTable) {
        const int talent = GetOpponentTalent(opponents, true);
        const FightCardLootData::Entry& entry = card->LootTable->GetEntryForPower(talent);
        loot.baseTables = FindLootTables(entry.BasicPull);
        loot.boxTables = FindLootTables(entry.LootBox);
    }
    return loot;
}

void PlayerFightCards::Describe(BooksRecord& record) const {
    for (const auto& [leagueId, card] : stored.cards) {
        const LeagueData* league = LeagueDataManager::Instance().GetData(leagueId, AllowNull);
        const FightCardData* row = FightCardDataManager::Instance().FindByLeagueID(leagueId);
        if (!league || !row || card.ends != row->GetEnd()) continue;
        BooksRecord::Book& book = record.books[league->IsBook() ? league->BookID : "Default"];
        LeagueProgressRecord& told = book.difficulties[std::string(LeagueDifficulties::names[0])].leagues[leagueId];
        told.usedFreePlays = card.usedFreePlays;
        if (!card.transactionId.empty()) told.transactionId = card.transactionId;
    }
}
