// What is on now, gathered from all features. Each advertises itself by naming a row of db_EventCarousel.

#include "core/params/MiscParams.h"
#include "core/text/TextFormat.h"
#include "core/time/ServerClock.h"
#include "frontend/carousel/LimitedTimeEventItem.h"
#include "frontend/carousel/tables/EventCarouselData.h"
#include "frontend/links/DeepLinkManager.h"
#include "loot/bags/GrabBagManager.h"
#include "loot/rules/SSPreviewList.h"
#include "loot/tables/GachaEventData.h"
#include "loot/tables/GrabBagData.h"
#include "modes/events/RBEManager.h"
#include "modes/events/tables/RBEBoardData.h"
#include "modes/fightcards/IFightCards.h"
#include "modes/fightcards/tables/FightCardData.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pvp/IPvp.h"
#include "profile/account/GRPlayerData.h"
#include "services/platform/IAdverts.h"
#include "services/platform/IAgeGate.h"
#include "social/factions/IFactions.h"
#include "social/feud/IFeud.h"
#include "store/StoreOrder.h"
#include "store/offers/OffersDataManager.h"
#include "store/purchase/GRIAPManager.h"
#include "store/tables/StoreData.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/looks/SkinVisualData.h"
#include "ui/framework/screens/ITutorial.h"

namespace {

using Items = std::vector<LimitedTimeEventItem>;

/// A card has room for so many prizes.
constexpr size_t prizesOnCard = 2;
/// An offer that ends later than this shows no clock.
constexpr std::chrono::days longestCountdown(30);

std::string DescribePrizes(const std::vector<RewardEntry>& prizes) {
    std::string text;
    for (size_t i = 0; i < std::min(prizes.size(), prizesOnCard); ++i) {
        const int count = prizes[i].GetItemCount();
        text += fmt::format("{}<sprite=\"{}\">", i == 0 ? "" : " ", prizes[i].GetIconPath());
        if (count > 1) text += " " + EngineUtils::FormatTruncateLargeNum(count);
    }
    return text;
}

/// Leaves out what names no row, what is over, what the player may not open yet, and what has a card already.
void Add(Items& items, std::string_view carouselId, LimitedTimeEventItem item) {
    item.EventCarousel = EventCarouselDataManager::Instance().GetData(carouselId, AllowNull);
    if (!item.EventCarousel || !item.IsEventActive() || !DeepLinkManager::CanFollow(item.GetUri())) return;
    if (std::ranges::any_of(items, std::bind_front(&LimitedTimeEventItem::IsSameEvent, item))) return;
    std::vector<RewardEntry> prizes = item.EventCarousel->PrizeSlotOption1;
    std::ranges::copy(item.EventCarousel->PrizeSlotOption2, std::back_inserter(prizes));
    if (!prizes.empty()) item.prize = DescribePrizes(prizes);
    items.push_back(std::move(item));
}

void AddOnboarding(Items& items) {
    if (GRPlayerData::Current().currentLevel < MiscParams::PVE_OnboardingCarousel_DeleteLevel())
        Add(items, MiscParams::PVE_OnboardingCarousel_CarouselID(), {});
}

// The superstars whom the loot screen advertises share one card, and take turns minute by minute.
void AddSuperstar(Items& items) {
    const std::vector<SSPreviewEntry> advertised =
        SSPreviewList::GetAdvertised(Neighbour<ITutorial>().IsFTUEComplete());
    if (advertised.empty()) return;
    const SSPreviewEntry& entry = advertised[QZUtils::EpochTime() / 60 % advertised.size()];
    const WrestlerData& form = *entry.FindForm();
    const std::string& link = entry.row.DeeplinkUri;
    std::string stars;
    for (int i = 0; i < form.Rarity; ++i) stars += "<sprite=\"shapes/star\">";
    Add(items, "Superstars",
        {.link = link.empty() ? "dat.action.gacha" : link,
         .name = form.Name(),
         .description = ReplaceAll(entry.GetSalesText(), "\n", " "),
         .picture = entry.MakeWrestler()->Look().PortraitTexture,
         .prize = stars});
}

void AddLootMachines(Items& items) {
    const bool isTutorialComplete = Neighbour<ITutorial>().IsFTUEComplete();
    for (const GachaEventStatus& status : GachaEventDataManager::Instance().GetCurrentEvents(isTutorialComplete)) {
        const GachaEventData& machine = *status.Event;
        if (!status.Active || !status.LimitedTimeGacha || machine.HideTimer) continue;
        Add(items, machine.EventCarouselID,
            {.id = machine.ID,
             .link = "dat.action.gacha/" + machine.ID,
             .name = machine.HideTitle ? "" : machine.Name,
             .description = machine.Description,
             .picture = machine.GachaArt,
             .end = machine.GetRun().end});
    }
}

void AddBags(Items& items) {
    for (const auto& [id, bag] : GrabBagManager::Instance()->purchaseableGrabBags) {
        if (bag.useToken || bag.Stock < 1 || !bag.Data->ShowInStore || !bag.Sale.IsOpen()) continue;
        Add(items, bag.Data->EventCarouselID,
            {.id = id,
             .link = "dat.action.grabbag/" + id,
             .name = bag.Data->DisplayName,
             .description = bag.Data->Description,
             .picture = bag.Data->BagTextureStore,
             .end = bag.Sale.end});
    }
}

void AddFightCards(Items& items) {
    for (const FightCardData* card : Neighbour<IFightCards>().GetRunningCards()) {
        const auto standing = Neighbour<IFightCards>().GetStanding(card->League->ID);
        Add(items, card->EventCarouselID,
            {.id = card->ID,
             .link = "dat.action.fightcard/" + card->ID,
             .name = card->League->Name,
             .description = card->League->BookDescription,
             .picture = card->BattleHubImageOTA,
             .end = standing ? std::optional(standing->ends) : std::nullopt});
    }
}

void AddFeuds(Items& items) {
    for (const IFeud::Announcement& feud : Neighbour<IFeud>().GetAnnouncements())
        Add(items, feud.carouselId, {.link = "dat.action.factionwar", .end = feud.end});
}

void AddLeagues(Items& items) {
    for (const LeagueData* league : LeagueDataManager::Instance().GetActiveEvents(true)) {
        if (!Campaign::Progress().IsLeagueUnlocked(0, league)) continue;
        Add(items, league->EventCarousel_ID,
            {.id = league->ID,
             .link = "dat.action.quests/" + league->ID,
             .name = league->IsBook() ? league->BookName : league->Name,
             .description = league->BookDescription,
             .picture = league->LogoArt,
             .cardTemplate = league->AdvertisementTemplate,
             .end = QZUtils::EpochToDateTime(league->GetEndTimestamp())});
    }
}

void AddTournament(Items& items) {
    if (const std::optional<IPvp::Tournament> tournament = Neighbour<IPvp>().GetActiveTournament()) {
        Add(items, tournament->carouselId,
            {.id = tournament->tournamentId,
             .link = "dat.action.tournament",
             .name = tournament->seasonName,
             .picture = tournament->logo.empty() ? tournament->bannerArt : tournament->logo,
             .cardTemplate = tournament->cardTemplate,
             .end = tournament->end});
    }
}

void AddFactionInvitation(Items& items) {
    if (Neighbour<IFactions>().GetPlayerAllianceID().empty() &&
        !Neighbour<IAgeGate>().IsMenuAgeLocked(MenuType::Alliance))
        Add(items, MiscParams::AllianceCarousel_CarouselID(), {.link = "dat.action.alliance"});
}

void AddOffers(Items& items) {
    for (const OfferPtr& offer : OffersDataManager::Instance()->GetActiveOffers()) {
        const StoreOrder order = StoreOrder::Of(offer);
        if (offer->EventCarouselID.empty() || !order.package) continue;
        std::optional<DateTime> end = offer->GetExpirationTime();
        if (end && *end > QZUtils::ServerTimeUtc() + longestCountdown) end.reset();
        Add(items, offer->EventCarouselID,
            {.id = offer->ID,
             .link = "dat.action.offer/" + offer->ID,
             .name = offer->StoreItemName,
             .description = offer->StoreItemTagline,
             .picture = order.GetPicture(),
             .cardTemplate = offer->cardTemplate,
             .end = end,
             .prize = GRIAPManager::Instance()->GetPriceText(*order.package),
             .originalPrice = order.GetOriginalPriceText(),
             .promotion = offer->StoreItemPromotion});
    }
}

// Only the first running row of this kind counts.
void AddVideo(Items& items) {
    IAdverts& adverts = Neighbour<IAdverts>();
    const bool isCoolingDown = GRPlayerData::Current().Adverts.GetAdvertAvailableRewardTime("Carousel") > 0;
    if (isCoolingDown || !adverts.IsAdvertPlacementActive("Carousel")) return;
    const EventCarouselData* row = EventCarouselDataManager::Instance().Find([](const EventCarouselData& data) {
        return ToLower(data.LinkUri).find("dat.action.advert") != std::string::npos && data.IsActive();
    });
    if (!row) return;
    adverts.LoadRewardedVideo("Home");
    Add(items, row->ID, {.isAdvert = true});
}

void AddLiveEvents(Items& items) {
    const Ref<RBEManager> manager = RBEManager::Instance();
    if (!manager) return;
    for (const RBEEventPtr& event : manager->GetAllCurrentRBEs()) {
        const RBEGoal goal = RBEGoal::Of(*event, manager->GetRBEUser(event->ID).get());
        Add(items, event->EventCarouselID,
            {.id = event->ID,
             .link = "dat.action.rbe",
             .name = event->EventName,
             .description = event->Description,
             .picture = event->EventIcon,
             .end = event->EndTime,
             .score = std::min(goal.score, goal.needed),
             .goal = goal.needed,
             .prize = goal.milestone ? DescribePrizes(goal.milestone->RewardEntries) : "",
             .isLiveEvent = true});
    }
}

}  // namespace

std::vector<LimitedTimeEventItem> GetLimitedTimeEventList() {
    Items items;
    for (const auto add : {AddOnboarding, AddSuperstar, AddLootMachines, AddBags, AddFightCards, AddFeuds, AddLeagues,
                           AddTournament, AddFactionInvitation})
        add(items);
    if (Neighbour<ITutorial>().IsFTUEComplete()) {
        for (const auto add : {AddOffers, AddVideo, AddLiveEvents}) add(items);
    }
    std::ranges::stable_sort(items, {}, [](const auto& item) { return item.EventCarousel->Priority; });
    return items;
}
