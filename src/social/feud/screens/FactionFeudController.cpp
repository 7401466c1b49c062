#include "social/feud/screens/FactionFeudController.h"

#include "core/text/FillText.h"
#include "engine/input/Input.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "profile/StackCountManager.h"
#include "profile/account/GRPlayerData.h"
#include "social/feud/FeudLineups.h"
#include "social/feud/SampleFeud.h"
#include "social/feud/tiles/FactionFeudMemberLineupTileScript.h"
#include "social/feud/tiles/FeudFaceOff.h"
#include "social/feud/tiles/FeudStandings.h"
#include "tutorial/PopupTipsController.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/menus/StackBubble.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/Countdown.h"

namespace {

/// The saved list of tips has this once the player has read the rules.
constexpr char feudRulesTip[] = "FeudRules";

FeudDisplay GetCurrentFeudDisplay(const FactionFeudManager& feuds) {
    return GetFeudDisplay(feuds.GetState(), feuds.IsPlayerTeamSet(), feuds.GetClaimedMember() != nullptr);
}

void StartLesson(const FactionFeudManager& feuds) {
    using enum FactionFeudManager::State;
    ITutorial& lessons = Neighbour<ITutorial>();
    if (feuds.GetState() == Upcoming) lessons.StartTutorialBlock("FactionFeud_Prep_Hub", false);
    if (feuds.GetState() != Active) return;
    const bool hasTeam = feuds.GetPlayerRoster().GetTotalWrestlerCount() > 0;
    if (hasTeam || !lessons.StartTutorialBlock("FactionFeud_Open_Hub", false))
        lessons.StartTutorialBlock("FactionFeud_Hub", false);
}

ScreenInfo MakeFeudHubSample() {
    MakeSampleFeud(FactionFeudManager::State::Active);
    FactionFeudManager::MarkSeen(FactionFeudManager::Show::BrawlEnd,
                                 FactionFeudManager::Instance()->GetPreviousTeam()->brawlID);
    PopupTipsController::ViewPopupTip(feudRulesTip);
    return {};
}

}  // namespace

SCREEN("frontEnd_factionFeud", FactionFeudController, MakeFeudHubSample);

void FactionFeudController::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(f, frontPage, brawlPage, memberLineupTileRoot, pendingTeamGrid, chatButton, chatControllerRoot);
    FIELDS(f, nextFeudPlate, nextFeudTimer, faceOff, standings, pendingTeamText, memberLineupTile, memberTileTemplate,
           chatStack);
    FIELDS(f, showPageTween, hidePageTween, showChatTween, hideChatTween);
    ACTIONS(f, OnClickGo, OnClickLeave, OnClickSetupTeam, OnClickLeaveCard, OnClickMember);
    ACTIONS(f, OnClickLeaderboard, OnClickHelpMain, OnClickShowTeamChat);
}

void FactionFeudController::Setup() {
    FactionFeudManager::Instance()->changed.Connect(this, &FactionFeudController::RedrawFactionFeudData);
    StackCountManager::Instance()->SubscribeToChanged(
        StackCountType::stack_FactionFeudChat, {this, &FactionFeudController::OnFactionFeudChatStackCountChanged});
}

Routine FactionFeudController::PushRoutine(ScreenInfo info) {
    const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
    // After a fight, the hub opens once more with the same parameters.
    routing = info.TryGet<std::string>("routing");
    if (!routing.empty()) info.Replace("routing", std::string());
    display = GetCurrentFeudDisplay(*feuds);
    ShowPage();
    RedrawFactionFeudData();
    co_await UIScreen::PushRoutine(info);
}

void FactionFeudController::PostPush() {
    UIScreen::PostPush();
    if (PopupTipsController::IsViewed(feudRulesTip)) return;
    PopupTipsController::ViewPopupTip(feudRulesTip);
    OnClickHelpMain();
}

void FactionFeudController::OnFocus() {
    UIScreen::OnFocus();
    RedrawFactionFeudData();
}

void FactionFeudController::ManagedUpdate() {
    const Ref<UIManager> screens = UIManager::Instance();
    const bool isOnTop = screens->IsScreenTransitionIdle() && screens->TopScreen() == this;
    // Mates join at any moment, which must not move a button away from under the player's finger.
    const bool isTouched = !GetInput().GetTouches().empty();
    if (isOnTop && isRedrawRequested && !isTouched && !following.IsActive()) following = StartRoutine(FollowFeud());
}

// Only this changes the display. What the server tells meanwhile is drawn by the next run.
Routine FactionFeudController::FollowFeud() {
    isRedrawRequested = false;
    // The choice of a fight hides them, also when it closes on the way back from one.
    Neighbour<IBottomBar>().ShowBottomMenuButtons();
    const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
    if (const auto show = FindUnseenShow(*feuds)) {
        UIManager::Instance()->QueuePush("frontEnd_factionFeud_warAnims", ScreenInfo().Add("show", *show));
        co_return;
    }
    const FeudDisplay next = GetCurrentFeudDisplay(*feuds);
    const FeudMove move = GetFeudMove(display, next);
    if (move == FeudMove::Close) {
        CloseScreen();
        co_return;
    }
    if (move == FeudMove::ChangePage) co_await hidePageTween->PlayAndWait();
    display = next;
    ShowPage();
    if (move == FeudMove::ChangePage) co_await showPageTween->PlayAndWait();
    StartLesson(*feuds);
    RouteToSubscreen();
}

void FactionFeudController::ShowPage() {
    // The next feud can begin while the player is here.
    if (const auto feud = FactionFeudManager::Instance()->GetFeud()) screenTitle = feud->Name;
    const bool isBrawl = display == FeudDisplay::BrawlingNoOpp || display == FeudDisplay::BrawlingClaimedOpp;
    const bool hasChat = isBrawl || display == FeudDisplay::PendingSearching;
    frontPage->SetActive(!isBrawl);
    brawlPage->SetActive(isBrawl);
    chatButton->SetActive(hasChat);
    if (!hasChat) HideTeamChat();
    if (!isBrawl) {
        brawlPage->DestroyChildren();
        faceOff->Show();
        standings->Show();
        ShowMyLineup();
        ShowTeam();
        ShowNextFeud();
    } else if (brawlPage->GetChildren().empty()) {
        Instantiate(UITemplates::RequireTemplate("frontEnd_factionfeud_brawl_tile"), brawlPage);
    }
}

/// The player's own line-ups stand apart until he has joined.
void FactionFeudController::ShowMyLineup() {
    const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
    const FactionFeudMember roster = feuds->GetPlayerRoster();
    const bool hasLineup = roster.GetTotalWrestlerCount() > 0;
    const bool isOfUse = hasLineup || !feuds->IsFoughtOut();
    memberLineupTileRoot->SetActive(!feuds->GetTeam() && !feuds->IsPlayerTeamSet() && isOfUse);
    // Once the last brawl is over, nobody has to be replaced any more.
    const auto booking = feuds->IsFoughtOut() ? std::nullopt : FindBooking(roster);
    if (hasLineup || booking) {
        memberLineupTile->Populate(
            roster, {.canEdit = true, .booking = booking, .canPickOthers = booking && CanReplaceBooked(roster)});
    } else {
        memberLineupTile->PopulateEmpty(FactionFeudMemberLineupTileScript::Empty::Setup);
    }
}

// Shortly before the feud ends, there is no team any more.
void FactionFeudController::ShowTeam() {
    using Empty = FactionFeudMemberLineupTileScript::Empty;
    const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
    const FeudMatchupPtr team = feuds->GetTeam() ? feuds->GetTeam() : feuds->GetPendingTeam();
    const size_t memberCount = team ? team->members.size() : 0;
    const size_t places = team && feuds->GetFeud() ? std::max<size_t>(feuds->GetFeud()->maxMember, memberCount) : 0;
    while (teamTiles.size() < places) teamTiles.push_back(memberTileTemplate.Instantiate(pendingTeamGrid));
    const FactionFeudMember roster = feuds->GetPlayerRoster();
    const bool canJoin = feuds->GetState() == FactionFeudManager::State::Active && !feuds->IsPlayerTeamSet() &&
                         roster.GetTotalWrestlerCount() > 0 && !FindBooking(roster);
    std::map<std::string, size_t> oldPlaces;
    for (size_t place = 0; place < teamTiles.size(); ++place) {
        if (teamTiles[place]->GetMember()) oldPlaces[teamTiles[place]->GetMember()->ID] = place;
    }
    for (size_t place = 0; place < teamTiles.size(); ++place) {
        teamTiles[place]->GetObject().SetActive(place < places);
        if (place < memberCount) {
            const bool canLeave = display == FeudDisplay::PendingJoined;
            teamTiles[place]->Populate(team->members[place],
                                       {.slotNumber = static_cast<int>(place) + 1, .canLeave = canLeave});
            const auto oldPlace = oldPlaces.find(team->members[place].ID);
            if (oldPlace != oldPlaces.end() && oldPlace->second != place)
                teamTiles[place]->PlayTranslationTween(*teamTiles[oldPlace->second]);
        } else {
            teamTiles[place]->PopulateEmpty(canJoin && place == memberCount ? Empty::Join : Empty::Waiting);
        }
    }
    pendingTeamText->GetObject().GetParent()->SetActive(places > 0);
    pendingTeamText->SetText(FillText("!!FF_TEAM_COUNT", {memberCount, places}));
}

void FactionFeudController::ShowNextFeud() {
    const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
    const bool isKnown = feuds->IsFoughtOut() && feuds->GetFeud()->nextStart;
    nextFeudPlate->SetActive(isKnown);
    if (isKnown) nextFeudTimer->Start(*feuds->GetFeud()->nextStart);
}
