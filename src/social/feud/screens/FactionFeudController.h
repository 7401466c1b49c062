#pragma once

#include "engine/templates/TemplateRef.h"
#include "social/feud/screens/FeudDisplay.h"
#include "ui/framework/screens/UIScreen.h"

class CountUp;
class Countdown;
class FactionFeudMemberLineupTileScript;
class FeudFaceOff;
class FeudStandings;
class Label;
class StackBubbleSpawner;

/// The hub of the feud: here the player prepares his line-ups, joins his faction's team, watches it fill and search,
/// and finds the brawl. It takes "routing", a word that leads on at once: "teamsetup", "selectopponent", "leaderboard"
/// or "join".
class FactionFeudController : public UIScreen {
public:
    void Describe(Fields& f) override;
    void Setup() override;
    Routine PushRoutine(ScreenInfo info) override;
    void PostPush() override;
    void OnFocus() override;
    void Back() override;
    void ManagedUpdate() override;

    /// Draws the hub anew as soon as it is on top and stands still.
    void RedrawFactionFeudData() { isRedrawRequested = true; }

private:
    // All that the display does between two states of the feud.
    Routine FollowFeud();
    void ShowPage();
    void ShowTeam();
    void ShowMyLineup();
    void ShowNextFeud();

    // FactionFeudController.Actions.cpp: what the player does here.
    void RouteToSubscreen();
    void OnClickGo();
    void OnClickLeave();
    void OnClickSetupTeam();
    void OnClickLeaveCard();
    void OnClickMember(Ref<FactionFeudMemberLineupTileScript> tile);
    void OnClickSelectOpponent();
    void OnClickLeaderboard();
    void OnClickHelpMain();
    void OnClickShowTeamChat();
    void HideTeamChat();
    void OnFactionFeudChatStackCountChanged(int count);

    Ref<SceneObject> frontPage, brawlPage, memberLineupTileRoot, pendingTeamGrid, chatButton, chatControllerRoot;
    Ref<FeudFaceOff> faceOff;
    Ref<FeudStandings> standings;
    /// The countdown to the next feud, and its plate, which is there once nobody can join this one any more.
    Ref<Countdown> nextFeudTimer;
    Ref<SceneObject> nextFeudPlate;
    Ref<Label> pendingTeamText;
    Ref<FactionFeudMemberLineupTileScript> memberLineupTile;
    TemplateRef<FactionFeudMemberLineupTileScript> memberTileTemplate;
    Ref<StackBubbleSpawner> chatStack;
    Ref<UITweenController> showPageTween, hidePageTween, showChatTween, hideChatTween;

    FeudDisplay display = FeudDisplay::PendingUnjoined;
    bool isRedrawRequested = false;
    std::string routing;
    std::vector<Ref<FactionFeudMemberLineupTileScript>> teamTiles;
    RoutineHandle following;
};
