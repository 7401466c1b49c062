/*
 * Turns the text of a link, or a destination that a screen has set, into one running jump through
 * the front end. A link waits in a world service until OnFrame finds the front end ready and no
 * jump active; then Follow looks up its destination. Screens leave theirs with Homecoming, from
 * which StartDeepLinkJump takes it. Both ways meet in GoTo, which adds menu, league and quest, and
 * then in Start, which turns away locked menus and starts the routine that OnFrame keeps timing.
 */
#include "frontend/links/DeepLinkManager.h"

#include "core/text/QelLocalization.h"
#include "core/util/Strings.h"
#include "engine/base/Log.h"
#include "engine/base/WhenDone.h"
#include "engine/network/Browser.h"
#include "engine/network/Url.h"
#include "engine/scene/World.h"
#include "frontend/links/JumpMenus.h"
#include "frontend/links/rules/DeepLink.h"
#include "frontend/navigation/BottomMenuController.h"
#include "frontend/navigation/MenuScreens.h"
#include "modes/fightcards/IFightCards.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/PlayerInfoScript.h"
#include "services/platform/IAdverts.h"
#include "social/factions/IFactions.h"
#include "social/names/PlayerName.h"
#include "store/StoreConfirmModals.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/ScreenNeighbours.h"
#include "ui/framework/screens/UIManager.h"

COMPONENT(DeepLinkManager);

namespace {

struct WaitingLink {
    std::string uri;
    bool shade = true;
};

std::optional<DeepLink> Read(std::string_view uri) {
    // An id of the tables may have blanks.
    const std::optional<Url> url = Url::Parse(ReplaceAll(std::string(uri), " ", "%20"));
    return url ? std::optional(DeepLink(url->host, url->path)) : std::nullopt;
}

bool IsFrontEndReady() {
    return SceneFlowManager::InFrontEnd() && SceneFlowManager::Instance()->IsCurrentSceneLoaded() &&
           Neighbour<IHomeScreen>().IsPopulated();
}

ReturnLocation GetLocation(const LeagueData& league) {
    if (league.IsFightCard) return ReturnLocation::FightCardHub;
    return league.QuestLine == QuestLineEnum::Main ? ReturnLocation::PVELeague : ReturnLocation::PVEMissions;
}

/// Leads nowhere if the league is unknown. It may also be named by its fight card.
Destination FindLeague(std::string_view leagueId) {
    const LeagueData* league = LeagueDataManager::Instance().GetData(leagueId, AllowNull);
    if (!league) league = Neighbour<IFightCards>().FindLeagueOfCard(leagueId);
    // The id is the league's own even if a fight card was named, so GoTo can look the league up by
    // it.
    return league ? Destination{.location = GetLocation(*league), .id = league->ID} : Destination();
}

/// The quest only tells the league. Its own page stays closed.
Destination FindLeagueOf(const DeepLink::Quest& named) {
    const QuestData* quest = QuestDataManager::GetDataWithDifficulty(named.questId, named.difficulty);
    if (quest && quest->League) return FindLeague(quest->League->ID);
    Destination found;
    // The last known league wins. Of the parts A and B with only A known, A stays, because an
    // unknown one does not overwrite the find.
    for (const std::string& leagueId : named.leagueIds) {
        const Destination league = FindLeague(leagueId);
        if (league.location != ReturnLocation::NotSet) found = league;
    }
    return found;
}

Destination FindDestination(const DeepLink& link) {
    if (link.verb == "quests" || link.verb == "fightcard") return FindLeagueOf(link.ReadQuest());
    const DeepLinkVerb* verb = link.FindVerb();
    if (!verb || (verb->location == ReturnLocation::StoreProduct && link.GetId().empty())) return {};
    return {.location = verb->location, .id = link.GetId()};
}

void OpenAppStore() {
    OpenInBrowser(QelLocalization::Get("!!STORE_URL_GOOGLE", ""));
}

}  // namespace

void DeepLinkManager::HandleOnDeepLinkRequested(std::string_view uri, bool shade) {
    // Follow relies on this test: it reads the same text again and takes the result for granted.
    if (!Read(uri)) return Log::Warning("\"{}\" is no link", uri);
    // A link from another scene is followed only after the return to the front end, and then with
    // the shade, whatever the caller chose.
    WorldService<WaitingLink>() = {std::string(uri), shade || !SceneFlowManager::InFrontEnd()};
}

bool DeepLinkManager::CanFollow(std::string_view uri) {
    const std::optional<DeepLink> link = Read(uri);
    const DeepLinkVerb* verb = link ? link->FindVerb() : nullptr;
    const JumpMenu* place = verb ? JumpMenus::Find(verb->location) : nullptr;
    // A verb without a row in JumpMenus, such as "advert" or "quests", has no menu here that could
    // be locked, so it counts as one that can be followed.
    return verb && (!place || BottomMenuController::Instance()->CanOpen(place->menu));
}

const std::string& DeepLinkManager::CachedTargetURI() {
    return WorldService<WaitingLink>().uri;
}

bool DeepLinkManager::IsTargetOpen(std::string_view link) const {
    const std::optional<DeepLink> read = Read(link);
    const DeepLinkVerb* verb = read ? read->FindVerb() : nullptr;
    const JumpMenu* place = verb ? JumpMenus::Find(verb->location) : nullptr;
    const std::string_view screen = place ? MenuScreens::GetTemplateID(place->menu) : "";
    // Only the menu's screen is compared, not the id: a link to one gacha counts as open while the
    // gacha menu shows another.
    return !screen.empty() && UIManager::Instance()->IsOpen(screen);
}

bool DeepLinkManager::JumpActive() {
    const Ref<DeepLinkManager> links = Instance();
    return links && links->jump.IsActive();
}

void DeepLinkManager::OnFrame() {
    WatchTime();
    if (JumpActive() || CachedTargetURI().empty() || !IsFrontEndReady()) return;
    // The slot is emptied before the link is followed, so a request is followed once at most.
    // During the first-time tutorial it is dropped and not kept for later.
    const auto [uri, shade] = std::exchange(WorldService<WaitingLink>(), {});
    if (Neighbour<ITutorial>().IsFTUEComplete()) Follow(uri, shade);
}

void DeepLinkManager::Follow(const std::string& uri, bool shade) {
    const DeepLink link = *Read(uri);
    if (link.verb == "advert") return Neighbour<IAdverts>().ShowRewardedVideo("Carousel");
    GoTo({FindDestination(link), uri}, shade);
}

void DeepLinkManager::JumpTo(ReturnLocation location) {
    Homecoming::Set({location});
    StartDeepLinkJump(true);
}

void DeepLinkManager::JumpToPvPTournament(std::string leaderboardReward, int fameReward) {
    Homecoming::Set(
        {.location = ReturnLocation::PVPMain, .id = std::move(leaderboardReward), .famePoints = fameReward});
}

void DeepLinkManager::JumpToPvELeague(std::string_view leagueId, std::string questId, int difficulty,
                                      bool openPrepScreen) {
    Destination league = FindLeague(leagueId);
    if (league.location == ReturnLocation::NotSet) return;
    league.questId = std::move(questId);
    league.difficulty = difficulty < 0 ? GRPlayerData::Current().SelectedDifficulty : difficulty;
    league.opensPrepScreen = openPrepScreen;
    Homecoming::Set(std::move(league));
}

void DeepLinkManager::BackToAboveMenuFromMap(MenuType menu, const LeagueData& league) {
    // BackFromMap has no row in JumpMenus, so GoTo leaves the menu given here in place.
    Homecoming::Set({.location = ReturnLocation::BackFromMap, .menu = menu, .id = league.ID});
}

void DeepLinkManager::JumpToFightCardReward(const LeagueData& league, int tier, int questIndex) {
    if (!league.IsFightCard) return;
    Homecoming::Set({.location = ReturnLocation::FightCard, .id = league.ID, .tier = tier, .questIndex = questIndex});
}

void DeepLinkManager::JumpToFactionDetails(std::string factionId) {
    const std::string own = Neighbour<IFactions>().GetPlayerAllianceID();
    // Without the test for an empty id, a player who has no faction would match an empty
    // factionId.
    const bool isOwn = !own.empty() && own == factionId;
    Homecoming::Set({.location = isOwn ? ReturnLocation::MyFaction : ReturnLocation::FactionDetails, .id = factionId});
}

void DeepLinkManager::StartDeepLinkJump(bool shade) {
    // Without an instance the destination is not taken, so it stays with Homecoming.
    if (const Ref<DeepLinkManager> links = Instance()) links->GoTo({Homecoming::Take()}, shade);
}

void DeepLinkManager::GoTo(Target to, bool shade) {
    if (to.location == ReturnLocation::AppStore) return OpenAppStore();
    // The offer's dialog needs no journey. Only if it does not open does the jump to the store
    // menu follow, through the row for Offer.
    if (to.location == ReturnLocation::Offer && StoreConfirmModals::OpenOfferModal(to.id)) return;
    if (const JumpMenu* place = JumpMenus::Find(to.location)) {
        to.menu = place->menu;
        to.page = place->page;
    }
    if (to.menu == MenuType::None) return;
    // A link to PVEDaily carries no id, so its league is the event that is current now. Elsewhere
    // the id may belong to something else, such as a roster character, so finding no league is
    // normal.
    to.league = to.location == ReturnLocation::PVEDaily ? LeagueDataManager::Instance().GetCurrentDailyPvEEvent()
                                                        : LeagueDataManager::Instance().GetData(to.id, AllowNull);
    to.quest = QuestDataManager::GetDataWithDifficulty(to.questId, to.difficulty);
    // The table sends a book to FightModal, but a known league overrides that: one of the main
    // quest line that is no fight card gives PVELeague and so PVECircuitSelect. Each location that
    // GetLocation can return has a row in JumpMenus, on which the dereference relies.
    if (to.location == ReturnLocation::PVEBook && to.league) to.menu = JumpMenus::Find(GetLocation(*to.league))->menu;
    Start(std::move(to), shade);
}

void DeepLinkManager::StartMenuTransition(MenuType menu, bool shade) {
    if (const Ref<DeepLinkManager> links = Instance()) links->Start({{.menu = menu}}, shade);
}

void DeepLinkManager::Start(Target to, bool shade) {
    // The running jump wins and the new target is dropped. A waiting link is not lost this way,
    // since OnFrame holds it back until the jump is over.
    if (JumpActive()) return;
    const Ref<BottomMenuController> bar = BottomMenuController::Instance();
    const bool mayBeLocked = to.menu != MenuType::More && Neighbour<ITutorial>().IsFTUEComplete();
    if (mayBeLocked && !bar->CanOpen(to.menu)) return bar->HandleOnClickLockedMenu(to.menu);
    // Captures by copy, because it may run after Start has returned, once the player's name is
    // settled. The time limit is set in here, so the wait for a name does not count.
    const Callback<> leave(this, [=, this] {
        secondsLeft = DEEPLINK_TIMEOUT_TIME;
        jump = StartRoutine(Jump(to, shade));
    });
    if (to.menu != MenuType::Alliance && to.menu != MenuType::PVPHub) return leave();
    PlayerName::Require(WhenDone(this, leave));
}

bool DeepLinkManager::IsPlayerAsked() {
    return SimplePopupController::Instance()->IsActive();
}

// A question or the first-time tutorial may hold a jump up for as long as the player reads.
void DeepLinkManager::WatchTime() {
    if (!JumpActive() || IsPlayerAsked() || !Neighbour<ITutorial>().IsFTUEComplete()) return;
    // The limit is used up frame by frame: at 0.05 s a frame, 15 s last about 300 frames.
    secondsLeft -= World::GetClock().GetFrameTime();
    if (secondsLeft > 0) return;
    Log::Warning("A jump has been given up after {} s. It was waiting for {}", DEEPLINK_TIMEOUT_TIME, awaited);
    jump.Stop();
}
