#include "modes/pve/ItemFinder.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "frontend/links/DeepLinkManager.h"
#include "frontend/navigation/BottomMenuController.h"
#include "loot/tables/GachaEventData.h"
#include "loot/tables/GrabBagData.h"
#include "modes/events/IDailyReward.h"
#include "modes/events/ILiveEvents.h"
#include "modes/fightcards/IFightCards.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/screens/map/MapCylinderController.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pvp/IPvp.h"
#include "profile/rules/CountdownTexts.h"
#include "profile/tables/CurrencyData.h"
#include "store/StoreConfirmModals.h"
#include "store/offers/OffersDataManager.h"
#include "ui/framework/menus/MenuType.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/Screens.h"
#include "ui/framework/screens/UIManager.h"

namespace {

using Link = FindDialogueLinkData;
using Links = std::vector<Link>;
using Kind = FindDialogueLinkType;

constexpr int dailyRewardDays = 8;

/// Whether the reward is the item, or the token of a bag that can hold it.
bool Holds(const RewardEntry& reward, std::string_view itemId) {
    if (reward.GetItemID() == itemId) return true;
    if (!reward.IsCurrencyType(CurrencyCategoryEnum::BagToken)) return false;
    const GrabBagData* bag = GrabBagDataManager::Instance().GetGrabBagDataByCurrency(reward.GetItemID());
    return bag && std::ranges::any_of(bag->BagPoolIDs, [&](const std::string& poolId) {
               return std::ranges::any_of(
                   GrabBagPoolDataManager::Instance().GetPoolDataListByWeightID(poolId),
                   [&](const GrabBagPoolWeight& line) { return line.data->GetItemID() == itemId; });
           });
}

/// The map opens right above the present page, so that the way back from a fight leads there. Only one can be open.
void MakeWayForMap() {
    constexpr std::string_view mapName = "frontEnd_cylinder";
    const Ref<UIManager> screens = UIManager::Instance();
    const bool isMapOpen = screens->IsOpen(mapName);
    for (int index = 0; index < screens->GetScreenCount(); ++index) {
        const Ref<UIScreen> screen = screens->GetScreen(index);
        if (!isMapOpen && !screen->overlayPopup) break;
        screens->QueuePopOf(*screen);
        if (screen->GetTemplateShortName() == mapName) break;
    }
}

void AddOffers(const std::string& itemId, Links& links) {
    for (const OfferPtr& offer : OffersDataManager::Instance()->GetActiveOffers()) {
        if (!offer->ShowInStore || !offer->ContainsItemID(itemId)) continue;
        links.push_back(
            {Kind::Store,
             FillText("!!TOKEN_REDIRECT_OFFER", {{"offerName", QelLocalization::Get(offer->StoreItemName)}}),
             [id = offer->ID] { StoreConfirmModals::OpenOfferModal(id); }});
    }
}

void AddLootEvents(const std::string& itemId, Links& links) {
    const bool isTutorialComplete = Neighbour<ITutorial>().IsFTUEComplete();
    for (const auto& status : GachaEventDataManager::Instance().GetAvailableLootEvents(isTutorialComplete, false)) {
        const GachaEventData& event = *status.Event;
        if (!event.ContainsItemID(itemId)) continue;
        const auto go = [id = event.ID] {
            DeepLinkManager::JumpToGacha(id);
            DeepLinkManager::StartDeepLinkJump(true);
        };
        links.push_back({Kind::Loot,
                         FillText("!!TOKEN_REDIRECT_STORE", {{"lootName", QelLocalization::Get(event.Name)}}), go,
                         false, InventoryItem(event.Currency).GetIconPath()});
    }
}

void AddDailyReward(const std::string& itemId, Links& links) {
    if (!Neighbour<IDailyReward>().IsInComingDailyRewards(itemId, dailyRewardDays)) return;
    links.push_back({Kind::DailyReward, QelLocalization::Get("!!TOKEN_REDIRECT_DAILY_REWARD"),
                     [] { UIManager::Instance()->QueuePush("frontEnd_daily_reward"); }});
}

/// A first prize counts only while it has not been won.
std::vector<const QuestData*> FindQuests(const std::string& itemId) {
    std::vector<const QuestData*> quests;
    for (int difficulty = 0; difficulty < LeagueDifficulties::count; ++difficulty) {
        const QuestDataManager::Givers& givers = QuestDataManager::Of(difficulty).FindGivers(itemId);
        quests.insert(quests.end(), givers.asLoot.begin(), givers.asLoot.end());
        for (const QuestData* quest : givers.asFirstPrize) {
            const bool isWon = Campaign::Progress().GetQuestStarCount(difficulty, quest) > 0;
            if (!isWon && std::ranges::count(givers.asLoot, quest) == 0) quests.push_back(quest);
        }
    }
    std::erase_if(quests, [](const QuestData* quest) {
        const LeagueData& league = *quest->League;
        return league.ID == LeagueData::tutorialLeagueId || league.IsFightCard || !league.IsActive() ||
               !LeagueDifficulties::IsDifficultyOpen(quest->Difficulty, league.QuestLine);
    });
    std::ranges::stable_sort(quests, {}, [](const QuestData* quest) { return quest->GetRecommendedTalentScore(); });
    return quests;
}

Link MakeQuestLink(const QuestData& quest) {
    const LeagueData& league = *quest.League;
    const std::string text =
        FillText(league.IsLimitedTime() ? "!!TOKEN_REDIRECT_LT_TOURS" : "!!TOKEN_REDIRECT_THE_ROAD",
                 {{"chapterName", QelLocalization::Get(league.Name)},
                  {"levelNumber", quest.LevelNo},
                  {"levelName", QelLocalization::Get(quest.LevelName)},
                  {"mode", Campaign::GetDifficultyName(quest.Difficulty)},
                  {"timer", CountdownTexts::BuildSeasonDaysString(league.GetTimeLeft())},
                  {"bookName", QelLocalization::Get(league.BookName)}});
    const auto go = [&quest] {
        MakeWayForMap();
        MapCylinderController::OpenCylinderMap(&quest, quest.Difficulty);
    };
    return {Kind::PVE, text, go, !Campaign::Progress().IsQuestUnlocked(quest.Difficulty, &quest), {}, &quest};
}

void AddFightCards(const std::string& itemId, Links& links) {
    const IFightCards& cards = Neighbour<IFightCards>();
    for (const auto& prize : cards.FindPrizes([&](const RewardEntry& reward) { return Holds(reward, itemId); })) {
        const LeagueData& league = *LeagueDataManager::Instance().GetData(prize.leagueId);
        const std::string text = FillText("!!TOKEN_REDIRECT_FIGHTCARD",
                                          {{"fc_name", QelLocalization::Get(league.Name)},
                                           {"tier", prize.tier + 1},
                                           {"levelNumber", league.GetQuests(0).at(prize.questIndex)->LevelNo},
                                           {"timer", CountdownTexts::BuildSeasonDaysString(prize.secondsLeft)}});
        const auto go = [&league, prize] {
            DeepLinkManager::JumpToFightCardReward(league, prize.tier, prize.questIndex);
            DeepLinkManager::StartDeepLinkJump(true);
        };
        links.push_back(
            {Kind::FightCard, text, go, !BottomMenuController::IsMenuUnlocked(MenuType::PVECircuitSelect_Missions)});
    }
}

Link MakeEventLink(const ILiveEvents::Prize& prize) {
    const auto go = [id = prize.eventId] { Neighbour<ILiveEvents>().OpenEventDetails(id); };
    if (prize.isMission)
        return {Kind::Mission, FillText("!!TOKEN_REDIRECT_MISSION", {{"task", prize.name}}), go,
                !BottomMenuController::IsMenuUnlocked(MenuType::Missions)};
    const int secondsLeft = static_cast<int>(QZUtils::EpochTime(prize.end) - QZUtils::EpochTime());
    return {Kind::RBE,
            FillText("!!TOKEN_REDIRECT_EVENT",
                     {{"eventName", prize.name}, {"timer", CountdownTexts::BuildSeasonDaysString(secondsLeft)}}),
            go, !BottomMenuController::IsMenuUnlocked(MenuType::RBEEvent), prize.icon};
}

Link MakePvpLink(const IPvp::Prize& prize) {
    const std::string text =
        FillText(prize.leagueName.empty() ? "!!TOKEN_REDIRECT_PVP" : "!!TOKEN_REDIRECT_PVP_LEAGUE_REWARD",
                 {{"seasonName", prize.seasonName},
                  {"league", prize.leagueName},
                  {"amount", prize.missingFame},
                  {"timer", CountdownTexts::BuildSeasonDaysString(prize.secondsLeft)}});
    const auto go = [leagueId = prize.leagueId, famePoints = prize.famePoints] {
        DeepLinkManager::JumpToPvPTournament(leagueId, famePoints);
        DeepLinkManager::StartDeepLinkJump(true);
    };
    return {Kind::PVP, text, go, !BottomMenuController::IsMenuUnlocked(MenuType::PVPHub)};
}

}  // namespace

void ItemFinder::OpenFindPopup(std::string_view itemId, const std::vector<std::string>& relatedIds,
                               FindPopupOptions options) {
    const std::optional<RewardEntry> target = RewardEntry::TryMake(itemId, 1);
    if (!target) return;
    std::vector<RewardEntry> related;
    for (const std::string& id : relatedIds) {
        if (const std::optional<RewardEntry> item = RewardEntry::TryMake(id, 1)) related.push_back(*item);
    }
    // The player may have come from this popup, by one of its links, to what he asks about now.
    Screens::OpenAgain("frontEnd_find_item", ScreenInfo()
                                                 .Add("target_currency", *target)
                                                 .Add("target_currencyList", related)
                                                 .Add("item_NO_redirect", !options.showsPlaces)
                                                 .Add("offers_use", options.offersUse));
}

Links ItemFinder::FindLinks(const std::string& itemId) {
    Links links, tours;
    AddOffers(itemId, links);
    AddLootEvents(itemId, links);
    AddDailyReward(itemId, links);
    for (const QuestData* quest : FindQuests(itemId))
        (quest->League->IsLimitedTime() ? tours : links).push_back(MakeQuestLink(*quest));
    AddFightCards(itemId, links);
    links.insert(links.end(), tours.begin(), tours.end());
    const auto isWanted = [&](const RewardEntry& reward) { return Holds(reward, itemId); };
    for (const auto& prize : Neighbour<ILiveEvents>().FindPrizes(isWanted)) links.push_back(MakeEventLink(prize));
    return links;
}

void ItemFinder::FindPvpLinks(const std::string& itemId, Callback<FindDialogueLinkData> found) {
    Neighbour<IPvp>().FindPrizes([itemId](const RewardEntry& reward) { return Holds(reward, itemId); },
                                 [found](IPvp::Prize prize) { found(MakePvpLink(prize)); });
}
