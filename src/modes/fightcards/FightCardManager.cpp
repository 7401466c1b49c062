#include "modes/fightcards/FightCardManager.h"

#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "loot/tables/GachaWeightTable.h"
#include "modes/fightcards/FightCardEvents.h"
#include "modes/fightcards/FightCardMatch.h"
#include "modes/fightcards/tables/FightCardLootData.h"
#include "modes/fightcards/tables/FightCardRewardsData.h"
#include "modes/fightcards/tiles/FightCardSelectTile.h"
#include "modes/lineup/LineupHubScreen.h"
#include "modes/lineup/tables/FightCardSlotTemplateData.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "net/api/MessageHandlers.h"
#include "net/protocol/CampaignRecords.h"
#include "net/protocol/FightCardRecords.h"
#include "net/transport/QZServerOp.h"
#include "profile/PlayerInfoScript.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"

GAME_FEATURE(FightCardManager);

namespace {

void OnJoinedFightCard(const JoinFightCardRequest::Reply& reply) {
    GRResourceData::Current().ProcessUpdateWrestlers(reply.wrestlers);
}
MESSAGE_HANDLER(OnJoinedFightCard);

void OnLeftFightCard(const ExitFightCardRequest::Reply& reply) {
    GRResourceData::Current().ProcessUpdateWrestlers(reply.wrestlers);
}
MESSAGE_HANDLER(OnLeftFightCard);

Analytics::FightCardEntry DescribeEntry(const FightCard& card) {
    const FightCardRewardsData* tier = card.GetTier();
    return {.transactionId = card.transactionId,
            .tournamentId = card.data.ID,
            .superstarsFilled = static_cast<int>(card.GetMembers().size()),
            .rewardTier = tier ? tier->Tier : 1,
            .lockedPower = card.GetLockedTalent(),
            .entryFee = card.data.TicketCost};
}

bool IsDaily(const FightCard& card) {
    return card.data.League->QuestLine == QuestLineEnum::Daily;
}

}  // namespace

const std::vector<FightCardPtr>& FightCardManager::GetCards() const {
    return cards;
}

FightCardPtr FightCardManager::FindCard(std::string_view leagueId) const {
    const auto found = std::ranges::find_if(cards, [&](const auto& card) { return card->data.League->ID == leagueId; });
    return found == cards.end() ? nullptr : *found;
}

// A run that goes on keeps its object, and with it the opponents.
void FightCardManager::RebuildCurrentFightCards() {
    if (!FightCardDataManager::Instance().IsLoaded()) return;
    const auto goesOn = [](const FightCard& card) {
        return card.data.CheckAvailability() && card.ends == card.data.GetEnd();
    };
    // The server frees the line-up of a card that has ended with its next reply. Nobody has to wait for that.
    for (const FightCardPtr& card : cards) {
        if (goesOn(*card)) continue;
        for (const WrestlerPtr& member : card->GetMembers()) member->InFightCard = false;
    }
    std::vector<FightCardPtr> running;
    for (const FightCardData* row : FightCardDataManager::Instance().GetDatabase()) {
        if (!row->CheckAvailability()) continue;
        const FightCardPtr known = FindCard(row->League->ID);
        running.push_back(known && goesOn(*known) ? known : std::make_shared<FightCard>(*row));
    }
    cards = std::move(running);
}

void FightCardManager::OnProgressRead(const BooksRecord& progress) {
    RebuildCurrentFightCards();
    for (const auto& [bookId, book] : progress.books) {
        for (const auto& [name, difficulty] : book.difficulties) {
            for (const auto& [leagueId, league] : difficulty.leagues) {
                const FightCardPtr card = FindCard(leagueId);
                if (!card) continue;
                card->usedFreePlays = league.usedFreePlays.value_or(card->usedFreePlays);
                card->transactionId = league.transactionId.value_or("");
            }
        }
    }
    Refresh();
}

void FightCardManager::Refresh() {
    for (const FightCardPtr& card : cards) card->Refresh();
}

void FightCardManager::RefreshWrestlerListInFightCards() {
    Refresh();
}

void FightCardManager::Join(FightCardPtr card, std::vector<std::string> wrestlerIds, bool wasFilledByItself,
                            Completion joined) {
    StartRoutine(SendJoin(this, std::move(card), std::move(wrestlerIds), wasFilledByItself, std::move(joined)));
}

// The progress that follows has the line-up, its talent and the first match.
Routine FightCardManager::SendJoin(Ref<FightCardManager> manager, FightCardPtr card,
                                   std::vector<std::string> wrestlerIds, bool wasFilledByItself, Completion joined) {
    const auto op = MakeOp(JoinFightCardRequest{card->data.ID, wrestlerIds});
    co_await op->SendAndBlock();
    if (!op->succeeded) co_return joined.Fail();
    co_await Answer([](Completion loaded) { Campaign::RefreshPVEProgress(loaded); });
    Analytics::FightCardEntry entry = DescribeEntry(*card);
    entry.autoFill = wasFilledByItself;
    Analytics::TrackFightCard(Analytics::FightCardProgress::start, entry);
    manager && card->IsJoined() ? joined.Done() : joined.Fail();
}

void FightCardManager::Exit(FightCardPtr card, Completion left) {
    StartRoutine(SendExit(std::move(card), std::move(left)));
}

Routine FightCardManager::SendExit(FightCardPtr card, Completion left) {
    const auto op = MakeOp(ExitFightCardRequest{card->data.ID});
    co_await op->SendAndBlock();
    if (!op->succeeded) co_return left.Fail();
    co_await Answer([](Completion loaded) { Campaign::RefreshPVEProgress(loaded); });
    left.Done();
}

void FightCardManager::ShowResults(FightCardPtr card, bool isQuitting) {
    if (!card->IsJoined()) return;
    using enum Analytics::FightCardProgress;
    Analytics::TrackFightCard(isQuitting ? forfiet : end, DescribeEntry(*card));
    UIManager::Instance()->StopRecoverPreviousScreens();
    UIManager::Instance()->QueuePush("frontEnd_fight_card_results",
                                     ScreenInfo().Add("currentFightCard", card).Add("isQuitting", isQuitting));
}

const LeagueData* FightCardManager::FindLeagueOfCard(std::string_view cardId) const {
    const FightCardData* card = FightCardDataManager::Instance().GetData(cardId, AllowNull);
    return card ? card->League : nullptr;
}

std::vector<Ref<ModeSelectPVETile>> FightCardManager::ShowCardTiles(SceneObject& parent, bool daily) {
    std::vector<Ref<FightCardSelectTile>> tiles =
        parent.GetComponentsInChildren<FightCardSelectTile>(Inactive::Include);
    std::vector<Ref<ModeSelectPVETile>> shown;
    for (const FightCardPtr& card : cards) {
        if (IsDaily(*card) != daily) continue;
        if (shown.size() == tiles.size()) tiles.push_back(FightCardSelectTile::Create(parent));
        const Ref<FightCardSelectTile> tile = tiles[shown.size()];
        tile->GetObject().SetActive(true);
        tile->Populate(card);
        shown.push_back(tile);
    }
    for (size_t unused = shown.size(); unused < tiles.size(); ++unused) tiles[unused]->GetObject().SetActive(false);
    return shown;
}

std::vector<SlotBucket> FightCardManager::GetCurrentSlotBuckets() const {
    const std::optional<BattleQuest>& quest = GameStateData::Current().CurrentActiveQuest;
    const FightCardPtr card = quest ? FindCard(quest->leagueId) : nullptr;
    std::vector<SlotBucket> buckets;
    if (!card || !card->IsJoined()) return buckets;
    // The player may have entered when there were other places.
    std::vector<WrestlerPtr> lineup = card->GetLineup();
    lineup.resize(card->slots.GetCount());
    for (const LineupSlots::Bucket& bucket : card->slots.GetBuckets()) {
        if (!bucket.data) continue;
        const auto first = lineup.begin() + bucket.first;
        buckets.push_back({bucket.data->BonusIDs, {first, first + bucket.count}});
    }
    return buckets;
}

bool FightCardManager::CheckAndShowWarning(bool, Callback<> leave) {
    const Ref<UIManager> screens = UIManager::Instance();
    for (int index = 0; index < screens->GetScreenCount(); ++index) {
        if (const auto hub = screens->GetScreen(index).As<LineupHubScreen>()) return hub->AskToLeave(leave);
    }
    return false;
}

std::optional<IFightCards::Booking> FightCardManager::FindBooking(const WrestlerPtr& wrestler) const {
    for (const FightCardPtr& card : cards) {
        const LeagueData& league = *card->data.League;
        if (std::ranges::count(card->GetMembers(), wrestler) > 0)
            return Booking{league.ID, QelLocalization::Get(league.Name), QZUtils::EpochToDateTime(card->ends)};
    }
    return std::nullopt;
}

void FightCardManager::OfferToQuit(FightCardPtr card) {
    if (!card) return;
    SimplePopupController::Instance()->ShowPrompt({.title = "!!FC_QUIT_TITLE",
                                                   .body = "!!FC_QUIT_DESC",
                                                   .positiveCallback = [card] { ShowResults(card, true); },
                                                   .buttonText = "!!FC_QUIT_YES"});
}

std::optional<IFightCards::Standing> FightCardManager::GetStanding(std::string_view leagueId) const {
    const FightCardPtr card = FindCard(leagueId);
    if (!card) return std::nullopt;
    return Standing{card->GetNextMatch(), QZUtils::EpochToDateTime(card->ends), card->data.PrimaryColor_1,
                    card->GetMembers(), !card->data.Rewards.empty()};
}

std::shared_ptr<MatchKind> FightCardManager::MakeMatch(const QuestData& quest) const {
    return std::make_shared<FightCardMatch>(quest, FindCard(quest.League->ID));
}

IFightCards::Match FightCardManager::GetMatch(std::string_view leagueId, std::string_view questId) const {
    const FightCardPtr card = FindCard(leagueId);
    const QuestData* quest = QuestDataManager::GetDataWithDifficulty(questId, 0);
    if (!card || !quest) return {};
    Match match{.opponents = card->GetOpponents(*quest)};
    const LeagueData::QuestList& quests = card->data.League->GetQuests(0);
    const auto position = static_cast<size_t>(std::ranges::find(quests, quest) - quests.begin());
    const FightCardRewardsData* tier = card->data.FindTier(card->IsJoined() ? card->GetLockedTalent() : 0);
    if (tier && position < tier->Items.size()) match.reward = tier->Items[position].rewardAsString;
    if (!card->data.LootTable) return match;
    const auto& loot = card->data.LootTable->GetEntryForPower(GetOpponentTalent(match.opponents, true));
    match.lootTables = loot.LootBox;
    match.baseTables = loot.BasicPull;
    for (const std::string& id : loot.LootBox) {
        const GachaWeightTable& table = *GachaWeightDataManager::Instance().GetData(id);
        if (table.TopRewards.empty()) continue;
        const RewardEntry& best = table.TopRewards.front();
        match.topLoot.push_back(fmt::format("{}:{}", best.GetItemID(), best.Amount));
    }
    return match;
}

void FightCardManager::DisplayRewardsScreen(std::string_view leagueId) {
    const FightCardPtr card = FindCard(leagueId);
    if (card && !card->data.Rewards.empty())
        UIManager::Instance()->QueuePush("frontEnd_fight_card_rewards", ScreenInfo().Add("currentFightCard", card));
}

void FightCardManager::DisplayResultsScreen(std::string_view leagueId) {
    const FightCardPtr card = FindCard(leagueId);
    if (card && card->IsJoined() && !card->CanGoOn()) ShowResults(card, false);
}

std::vector<IFightCards::Prize> FightCardManager::FindPrizes(
    const std::function<bool(const RewardEntry&)>& isWanted) const {
    std::vector<Prize> prizes;
    const auto search = [&](const FightCard& card, const FightCardRewardsData& tier) {
        const std::span<const RewardEntry> items = card.data.GetPrizes(tier);
        const auto prize = std::ranges::find_if(items, isWanted);
        if (prize == items.end()) return false;
        prizes.push_back({card.data.League->ID, tier.Tier - 1, static_cast<int>(prize - items.begin()),
                          static_cast<int>(card.GetTimeRemaining())});
        return true;
    };
    for (const FightCardPtr& card : cards) {
        const FightCardRewardsData* present = card->IsJoined() ? card->GetTier() : nullptr;
        if (present) {
            search(*card, *present);
        } else {
            std::ranges::any_of(card->data.Rewards, [&](const auto* tier) { return search(*card, *tier); });
        }
    }
    return prizes;
}

void FightCardManager::OpenHub(std::string_view leagueId) {
    if (const FightCardPtr card = FindCard(leagueId))
        UIManager::Instance()->QueuePush("frontEnd_fight_card_hub", ScreenInfo().Add("FightCard", card));
}

void FightCardManager::OpenPrize(const Prize& prize) {
    const FightCardPtr card = FindCard(prize.leagueId);
    if (!card) return;
    OpenHub(prize.leagueId);
    UIManager::Instance()->QueuePush("frontEnd_fight_card_rewards", ScreenInfo()
                                                                        .Add("currentFightCard", card)
                                                                        .Add("tierPreview", prize.tier + 1)
                                                                        .Add("questIndexPreview", prize.questIndex));
}
