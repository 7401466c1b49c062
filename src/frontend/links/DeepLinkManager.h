#pragma once

#include "core/Singleton.h"
#include "ui/framework/popups/PopupNeighbours.h"
#include "ui/framework/scenes/Homecoming.h"
#include "ui/framework/screens/ScreenInfo.h"

class LeagueData;
class QuestData;

/// Takes the player to any place of the front end: to the one that a link names, or to the one that a screen asks for.
/// It goes there as his taps would, behind a dark panel, and opens there what the link is about. It never buys
/// anything: a link to an offer ends at the dialog that asks. See docs/links.md.
class DeepLinkManager : public Singleton<DeepLinkManager>, public IDeepLinkRouter {
public:
    static constexpr double DEEPLINK_TIMEOUT_TIME = 15;

    /// Follows a link such as "grindle://dat.action.store" in the next frame. It can be called in any scene: outside
    /// the front end the link waits until the player is back. Only the newest link waits. With `shade`, a dark panel
    /// hides the way.
    static void HandleOnDeepLinkRequested(std::string_view uri, bool shade);
    /// Returns whether the link leads to a menu that the player may open. What it is about may still be locked there.
    static bool CanFollow(std::string_view uri);
    /// Returns the link that waits, or an empty text.
    static const std::string& CachedTargetURI();

    // Each of these makes a place the player's destination. All but the last three do no more: `StartDeepLinkJump` then
    // goes there, or else the home screen does when he comes back to the front end. An empty id opens nothing there.

    static void JumpToRosterCharacter(std::string wrestlerId) {
        Homecoming::Set({.location = ReturnLocation::Roster, .id = std::move(wrestlerId)});
    }
    static void JumpToAllianceChat() { Homecoming::Set({ReturnLocation::AllianceHelp}); }
    static void JumpToGacha(std::string gachaId) {
        Homecoming::Set({.location = ReturnLocation::GachaMain, .id = std::move(gachaId)});
    }
    /// Negative fame points stand for none.
    static void JumpToPvPTournament(std::string leaderboardReward, int fameReward);
    static void JumpToMissions() { Homecoming::Set({ReturnLocation::Missions}); }
    /// Opens the league's map, with the quest selected. The league may be named by its fight card. One that is unknown
    /// leads nowhere, and one that is still locked only to its place in the list. A negative difficulty stands for the
    /// player's.
    static void JumpToPvELeague(std::string_view leagueId, std::string questId, int difficulty, bool openPrepScreen);
    /// From a map back up to the menu from which it was opened, with the league in view if that is the list of leagues.
    static void BackToAboveMenuFromMap(MenuType menu, const LeagueData& league);
    static void JumpToFightCardReward(const LeagueData& league, int tier, int questIndex);
    static void JumpToFactionDetails(std::string factionId);
    static void JumpToStoreProduct(std::string packageId) {
        Homecoming::Set({.location = ReturnLocation::StoreProduct, .id = std::move(packageId)});
    }
    static void JumpToSpecialOfferProduct(std::string offerId) {
        Homecoming::Set({.location = ReturnLocation::Offer, .id = std::move(offerId)});
    }
    static void JumpToBoostsStore() { JumpTo(ReturnLocation::BoostStore); }
    static void JumpToMonsterStore() { JumpTo(ReturnLocation::Store); }
    static void JumpToAlliance() { JumpTo(ReturnLocation::Alliance); }

    /// Takes the player to his destination, if he has one. Outside the front end it waits until he is back.
    static void StartDeepLinkJump(bool shade);
    /// Goes to a menu. Nothing happens while another jump is under way, and a locked menu only says why it is locked.
    static void StartMenuTransition(MenuType menu, bool shade);
    static bool JumpActive();

    bool IsTargetOpen(std::string_view link) const override;
    void HandleOnDeepLinkRequested(std::string_view link) override { HandleOnDeepLinkRequested(link, true); }

    void OnFrame() override;

private:
    /// What is known of the destination once the jump there begins.
    struct Target : Destination {
        /// The analytics report it as the origin of the way there. It is empty unless a link asked for the jump.
        std::string link = {};
        MenuType page = MenuType::None;
        const LeagueData* league = nullptr;
        const QuestData* quest = nullptr;
    };

    static void JumpTo(ReturnLocation location);
    void Follow(const std::string& uri, bool shade);
    void GoTo(Target to, bool shade);
    void Start(Target to, bool shade);
    void WatchTime();
    static bool IsPlayerAsked();

    // DeepLinkManager.Steps.cpp: the steps of a jump. All are part of one routine, so they end together.
    Routine Jump(Target to, bool shade);
    Routine ClearTheWay();
    Routine GoToMenu(Target to);
    Routine GoToStore(Target to);
    Routine GoToLeagues(Target to);
    Routine GoToFaction(Target to);
    Routine OpenTarget(Target to);
    Routine OpenOffer(std::string id);
    Routine OpenMap(Target to);
    Routine OpenMenu(MenuType menu, ScreenInfo info);
    Routine AwaitScreen(std::string shortName);

    RoutineHandle jump;
    double secondsLeft = 0;
    /// The log names it if the jump takes too long.
    std::string awaited;
};
