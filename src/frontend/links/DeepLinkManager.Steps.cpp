#include "frontend/links/DeepLinkManager.h"
#include "core/time/ServerClock.h"
#include "engine/routines/Waits.h"
#include "frontend/navigation/BottomMenuController.h"
#include "frontend/navigation/MenuScreens.h"
#include "frontend/navigation/TopMenuController.h"
#include "loot/bags/GrabBagPopup.h"
#include "loot/gacha/GachaManager.h"
#include "loot/tables/GrabBagData.h"
#include "modes/events/ILiveEvents.h"
#include "modes/fightcards/IFightCards.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/QuestScreens.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pvp/IPvp.h"
#include "profile/inventory/GRResourceData.h"
#include "roster/IRosterHub.h"
#include "roster/RosterContext.h"
#include "roster/tiles/WrestlerTileScript.h"
#include "services/analytics/NavigationEvents.h"
#include "social/factions/IFactions.h"
#include "social/feud/IFeud.h"
#include "store/IStoreEntrance.h"
#include "store/StoreConfirmModals.h"
#include "store/offers/OffersManager.h"
#include "store/rules/StoreTabs.h"
#include "store/tables/StoreData.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/WrestlerData.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/menus/UITabManager.h"
#include "ui/framework/notices/GameNoticeManager.h"
#include "ui/framework/screens/UIManager.h"

namespace {

constexpr double restAtTheEnd = 0.2;

bool AreScreensStill() {
    const Ref<UIManager> screens = UIManager::Instance();
    const Ref<BottomMenuController> bar = BottomMenuController::Instance();
    return screens->TopScreen() && screens->IsScreenTransitionIdle() && !screens->IsMenuRecoveryInProgress() &&
           !InputLock::IsLocked() && !bar->IsMenuChanging() && !bar->IsMenuLocked() &&
           !bar->IsAnimationActiveForCurrentFocusedMenu();
}

bool IsOnTop(std::string_view shortName) {
    const Ref<UIScreen> top = UIManager::Instance()->TopScreen();
    return top && top->GetTemplateShortName() == shortName && UIManager::Instance()->IsScreenTransitionIdle();
}

/// Returns whether there is one to close.
bool ClosePopup() {
    const Ref<UIScreen> top = UIManager::Instance()->TopScreen();
    if (!top->overlayPopup) return false;
    top->CloseScreen();
    return true;
}

/// The player can go back from these to the screen from which he came.
bool OpensAbove(MenuType menu) {
    return menu == MenuType::Roster || menu == MenuType::Gacha || menu == MenuType::Store;
}

const StoreData* FindPackageOnSale(std::string_view id) {
    const auto packages = StoreDataManager::Instance().GetActiveDataForCurrencyStore(QZUtils::ServerTimeUtc());
    const auto found = std::ranges::find_if(
        packages, [id](const StoreData* row) { return row->ID == id || row->ProductID_Google == id; });
    return found == packages.end() ? nullptr : *found;
}

/// A wrestler who is not on the roster has a tile that says how to get him.
void OpenWrestler(std::string_view wrestlerId) {
    // A link may name the form that he had before his promotion.
    const WrestlerData* form = WrestlerDataManager::Instance().GetData(wrestlerId, AllowNull);
    const WrestlerPtr owned = form ? GRResourceData::Current().GetWrestlerBySSGroupID(form->SSGroupID) : nullptr;
    if (owned) wrestlerId = owned->Form->ID;
    if (const Ref<SceneObject> cell = Neighbour<RosterContext>().GetWrestlerCell(wrestlerId)) {
        cell->GetComponent<WrestlerTileScript>()->OnClickPortrait();
    } else if (owned) {
        IRosterHub::OpenCharacterHub(owned);
    }
}

/// Lets the analytics report the screens on the way as opened by the link.
Hold TrackLink(const std::string& link) {
    if (link.empty()) return {};
    Analytics::TrackDeeplinkStart(link);
    return Hold(&Analytics::TrackDeeplinkEnd);
}

}  // namespace

Routine DeepLinkManager::Jump(Target to, bool shade) {
    const Hold tracking = TrackLink(to.link);
    const Hold panel = shade ? Neighbour<IWaitIndicator>().ShowDarkPanelWithoutInputLock() : Hold();
    co_await ClearTheWay();
    co_await GoToMenu(to);
    co_await OpenTarget(to);
    co_await Seconds(restAtTheEnd);
}

Routine DeepLinkManager::ClearTheWay() {
    awaited = "the screens to stand still";
    while (!AreScreensStill() || ClosePopup()) co_await NextFrame();
    co_await BottomMenuController::Instance()->HideChatWindowAndWaitToFinish();
}

Routine DeepLinkManager::GoToMenu(Target to) {
    switch (to.menu) {
    case MenuType::More: TopMenuController::Instance()->OnClickSettings(); break;
    case MenuType::Store: co_await GoToStore(to); break;
    case MenuType::PVECircuitSelect:
    case MenuType::PVECircuitSelect_Missions: co_await GoToLeagues(to); break;
    case MenuType::Alliance: co_await GoToFaction(to); break;
    case MenuType::PVPHub:
        co_await OpenMenu(to.menu, {});
        Neighbour<IPvp>().OpenPageNext(to.page);
        break;
    default: co_await OpenMenu(to.menu, {});
    }
}

Routine DeepLinkManager::GoToStore(Target to) {
    StoreTabType tab = to.location == ReturnLocation::BoostStore ? StoreTabType::Bundles : StoreTabType::Offers;
    if (to.location == ReturnLocation::StoreProduct) {
        const StoreData* package = FindPackageOnSale(to.id);
        tab = package && package->ConversionStoreItem ? StoreTabType::Gold : StoreTabType::Cash;
    }
    const bool wasOpen = Neighbour<IStoreEntrance>().IsStoreOpen();
    co_await OpenMenu(MenuType::Store, ScreenInfo().Add("tab", tab));
    if (wasOpen) Neighbour<IStoreEntrance>().ShowStore(GetEnumName(tab));
}

// The list lies above the fight menu, as if the player had tapped his way there.
Routine DeepLinkManager::GoToLeagues(Target to) {
    co_await OpenMenu(MenuType::FightModal, {});
    Campaign::SelectDifficulty(to.difficulty);
    QuestScreens::OpenLeagueList(to.menu == MenuType::PVECircuitSelect_Missions, to.league);
    co_await AwaitScreen(Campaign::modeSelectName);
}

Routine DeepLinkManager::GoToFaction(Target to) {
    const bool isMember = !Neighbour<IFactions>().GetPlayerAllianceID().empty();
    co_await OpenMenu(isMember ? MenuType::Alliance : MenuType::No_Alliance, {});
    if (to.page != MenuType::None) Neighbour<IFactions>().OpenFactionDetails(to.id);
    // Help is asked for in the chat, and the player may be on another tab.
    const Ref<UIScreen> faction = UIManager::Instance()->GetScreen(MenuScreens::GetTemplateID(MenuType::Alliance));
    if (faction && to.location == ReturnLocation::AllianceHelp)
        faction->GetComponentInChildren<UITabManager>()->OpenTab("frontEnd_factionhub_chat_tab");
}

Routine DeepLinkManager::OpenTarget(Target to) {
    switch (to.location) {
        using enum ReturnLocation;
    case GachaMain:
        if (!to.id.empty()) GachaManager::Instance()->OpenGachaDetailMenu(to.id);
        break;
    case Roster:
        if (!to.id.empty()) OpenWrestler(to.id);
        break;
    case StoreProduct:
        if (const StoreData* package = FindPackageOnSale(to.id)) StoreConfirmModals::Show(StoreOrder::Of(*package));
        break;
    case Offer: co_await OpenOffer(to.id); break;
    case PVEDaily:
    case PVELeague:
    case PVEMissions:
        if (to.league) co_await OpenMap(to);
        break;
    case FightCardHub:
        if (to.league) Neighbour<IFightCards>().OpenHub(to.league->ID);
        break;
    case FightCard:
        if (to.league) Neighbour<IFightCards>().OpenPrize({to.league->ID, to.tier, to.questIndex});
        break;
    case PVPMain:
        if (!to.id.empty() || to.famePoints >= 0) Neighbour<IPvp>().ShowReward(to.id, to.famePoints);
        break;
    case RBE:
        if (!to.id.empty()) Neighbour<ILiveEvents>().OpenEventDetails(to.id);
        break;
    case FactionFeud:
    case FactionFeudPrep: Neighbour<IFeud>().OpenFeud(to.location == FactionFeudPrep); break;
    default: break;
    }
}

// Nothing may have been fetched yet. The id is that of an offer or of a grab bag.
Routine DeepLinkManager::OpenOffer(std::string id) {
    awaited = "the offers";
    co_await Answer([](Completion updated) { OffersManager::UpdateOffers(updated); });
    if (StoreConfirmModals::OpenOfferModal(id)) co_return;
    if (const GrabBagData* bag = GrabBagDataManager::Instance().GetData(id, AllowNull)) GrabBagPopup::ShowOffer(*bag);
}

Routine DeepLinkManager::OpenMap(Target to) {
    // The league of the day may be a fight card's, whose map opens from the card.
    if (to.league->IsFightCard) co_return Neighbour<IFightCards>().OpenHub(to.league->ID);
    const GRPVEProgressionData& progress = Campaign::Progress();
    if (!to.league->IsActive() || !progress.IsLeagueUnlocked(to.difficulty, to.league)) co_return;
    QuestScreens::OpenMap(*to.league, to.difficulty, to.quest);
    co_await AwaitScreen("frontEnd_cylinder");
    if (to.opensPrepScreen && to.quest && progress.IsQuestUnlocked(to.difficulty, to.quest))
        QuestScreens::OpenPreMatch(*to.quest);
}

// The bar leads back to the screen of the menu that the player is in, and opens any other menu on the home screen.
Routine DeepLinkManager::OpenMenu(MenuType menu, ScreenInfo info) {
    const Ref<BottomMenuController> bar = BottomMenuController::Instance();
    const std::string screen(menu == MenuType::Main ? UIManager::mainMenuRootName : MenuScreens::GetTemplateID(menu));
    const bool isOpen = UIManager::Instance()->IsOpen(screen);
    if (isOpen || OpensAbove(menu)) bar->ActivatedMenu = menu;
    if (!isOpen && OpensAbove(menu)) {
        bar->ShowBottomMenuButtons();  // the screen below may have hidden them
        UIManager::Instance()->QueuePush(screen, info);
    } else {
        bar->OnClickButtonScreenInfo(menu, info);
    }
    co_await AwaitScreen(screen);
}

// The screen may wait its turn behind home's own notices, or for the player to agree to leave the present one.
// Otherwise, if nothing moves any more, the player has gone elsewhere, and the jump ends.
Routine DeepLinkManager::AwaitScreen(std::string shortName) {
    awaited = shortName;
    while (!IsOnTop(shortName)) {
        const bool awaitsTurn =
            IsOnTop(UIManager::mainMenuRootName) && GameNoticeManager::Instance()->IsShowingNotification();
        if (AreScreensStill() && !IsPlayerAsked() && !ClosePopup() && !awaitsTurn) jump.Stop();
        co_await NextFrame();
    }
}
