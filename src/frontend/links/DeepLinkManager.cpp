#include "frontend/links/DeepLinkManager.h"

#include "core/text/QelLocalization.h"
#include "engine/base/Log.h"
#include "engine/base/WhenDone.h"
#include "engine/network/Browser.h"
#include "engine/network/Url.h"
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
    const std::optional<Url> url = Url::Parse(std::string(uri));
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

void OpenAppStore() {
    OpenInBrowser(QelLocalization::Get("!!STORE_URL_GOOGLE", ""));
}

}  // namespace

void DeepLinkManager::HandleOnDeepLinkRequested(std::string_view uri, bool shade) {
    if (!Read(uri)) return Log::Warning("\"{}\" is no link", uri);
    WorldService<WaitingLink>() = {std::string(uri), shade || !SceneFlowManager::InFrontEnd()};
}

bool DeepLinkManager::CanFollow(std::string_view uri) {
    const std::optional<DeepLink> link = Read(uri);
    const DeepLinkVerb* verb = link ? link->FindVerb() : nullptr;
    const JumpMenu* place = verb ? JumpMenus::Find(verb->location) : nullptr;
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
    return !screen.empty() && UIManager::Instance()->IsOpen(screen);
}

bool DeepLinkManager::JumpActive() {
    const Ref<DeepLinkManager> links = Instance();
    return links && links->jump.IsActive();
}

void DeepLinkManager::OnFrame() {
    WatchTime();
    if (JumpActive() || CachedTargetURI().empty() || !IsFrontEndReady()) return;
    const auto [uri, shade] = std::exchange(WorldService<WaitingLink>(), {});
    if (Neighbour<ITutorial>().IsFTUEComplete()) Follow(uri, shade);
}

void DeepLinkManager::Follow(const std::string& uri, bool shade) {
    const DeepLink link = *Read(uri);
    const DeepLinkVerb* verb = link.FindVerb();
    GetNext() = {};
    if (link.verb == "advert") {
        Neighbour<IAdverts>().ShowRewardedVideo("Carousel");
    } else if (link.verb == "quests" || link.verb == "fightcard") {
        FollowToQuest(link);
    } else if (verb && (verb->location != ReturnLocation::StoreProduct || !link.GetId().empty())) {
        SetTarget(verb->location, link.GetId());
    }
    GetNext().link = uri;
    StartDeepLinkJump(shade);
}

/// The quest only tells the league. Its own page stays closed.
void DeepLinkManager::FollowToQuest(const DeepLink& link) {
    const DeepLink::Quest named = link.ReadQuest();
    const QuestData* quest = QuestDataManager::GetDataWithDifficulty(named.questId, named.difficulty);
    if (quest && quest->League) return JumpToPvELeague(quest->League->ID, {}, 0, false);
    for (const std::string& leagueId : named.leagueIds) JumpToPvELeague(leagueId, {}, 0, false);
}

void DeepLinkManager::SetTarget(ReturnLocation location, std::string id) {
    SceneFlowManager::Instance()->mDeepLinkJumpLocation = location;
    GetNext() = {.id = std::move(id)};
}

void DeepLinkManager::JumpTo(ReturnLocation location) {
    SetTarget(location);
    StartDeepLinkJump(true);
}

void DeepLinkManager::JumpToPvPTournament(std::string leaderboardReward, int fameReward) {
    SetTarget(ReturnLocation::PVPMain, std::move(leaderboardReward));
    GetNext().famePoints = fameReward;
}

void DeepLinkManager::JumpToPvELeague(std::string_view leagueId, std::string questId, int difficulty,
                                      bool openPrepScreen) {
    const LeagueData* league = LeagueDataManager::Instance().GetData(leagueId, AllowNull);
    if (!league) league = Neighbour<IFightCards>().FindLeagueOfCard(leagueId);
    if (!league) return;
    SetTarget(GetLocation(*league), league->ID);
    Target& next = GetNext();
    next.questId = std::move(questId);
    next.difficulty = difficulty < 0 ? GRPlayerData::Current().SelectedDifficulty : difficulty;
    next.opensPrepScreen = openPrepScreen;
}

void DeepLinkManager::BackToAboveMenuFromMap(MenuType menu, const LeagueData& league) {
    SetTarget(ReturnLocation::BackFromMap, league.ID);
    GetNext().menu = menu;
}

void DeepLinkManager::JumpToFightCardReward(const LeagueData& league, int tier, int questIndex) {
    if (!league.IsFightCard) return;
    SetTarget(ReturnLocation::FightCard, league.ID);
    GetNext().tier = tier;
    GetNext().questIndex = questIndex;
}

void DeepLinkManager::JumpToFactionDetails(std::string factionId) {
    const std::string own = Neighbour<IFactions>().GetPlayerAllianceID();
    SetTarget(!own.empty() && own == factionId ? ReturnLocation::MyFaction : ReturnLocation::FactionDetails, factionId);
}

void DeepLinkManager::StartDeepLinkJump(bool shade) {
    const Ref<DeepLinkManager> links = Instance();
    if (!links) return;
    Target to = std::exchange(GetNext(), {});
    to.location = std::exchange(SceneFlowManager::Instance()->mDeepLinkJumpLocation, ReturnLocation::NotSet);
    if (to.location == ReturnLocation::AppStore) return OpenAppStore();
    if (to.location == ReturnLocation::Offer && StoreConfirmModals::OpenOfferModal(to.id)) return;
    if (const JumpMenu* place = JumpMenus::Find(to.location)) {
        to.menu = place->menu;
        to.page = place->page;
    }
    if (to.menu == MenuType::None) return;
    to.league = to.location == ReturnLocation::PVEDaily ? LeagueDataManager::Instance().GetCurrentDailyPvEEvent()
                                                        : LeagueDataManager::Instance().GetData(to.id, AllowNull);
    to.quest = QuestDataManager::GetDataWithDifficulty(to.questId, to.difficulty);
    if (to.location == ReturnLocation::PVEBook && to.league) to.menu = JumpMenus::Find(GetLocation(*to.league))->menu;
    links->Start(std::move(to), shade);
}

void DeepLinkManager::StartMenuTransition(MenuType menu, bool shade) {
    if (const Ref<DeepLinkManager> links = Instance()) links->Start({.menu = menu}, shade);
}

void DeepLinkManager::Start(Target to, bool shade) {
    if (JumpActive()) return;
    const Ref<BottomMenuController> bar = BottomMenuController::Instance();
    const bool mayBeLocked = to.menu != MenuType::More && Neighbour<ITutorial>().IsFTUEComplete();
    if (mayBeLocked && !bar->CanOpen(to.menu)) return bar->HandleOnClickLockedMenu(to.menu);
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
    secondsLeft -= World::GetClock().GetFrameTime();
    if (secondsLeft > 0) return;
    Log::Warning("A jump has been given up after {} s. It was waiting for {}", DEEPLINK_TIMEOUT_TIME, awaited);
    jump.Stop();
}
