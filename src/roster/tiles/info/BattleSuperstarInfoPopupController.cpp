/*
 * Wraps the flyout for one wrestler in a popup that steps through a line-up. ShowList stores the
 * list, sets up the place and the tweens, and has UpdateWrestlerInfo fill the flyout for
 * `cycleIndex`. Stepping changes that index first, plays the flyout's outro and then comes back to
 * UpdateWrestlerInfo. In a fight, OnFrame goes on redrawing the health from the HUD.
 */
#include "roster/tiles/info/BattleSuperstarInfoPopupController.h"

#include "battle/fight/hud/BattleHudController.h"
#include "battle/fight/hud/sides/ShownCombatant.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "roster/SampleRoster.h"
#include "roster/tiles/info/BattleCharInfoPopupController.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/Tweens.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

constexpr float battleScale = 0.7f;
constexpr float slideDistance = 600;
/// The popup stands this far above the player's line-up, or below the opponent's.
constexpr float lift = 70;
/// The pointer keeps this far from the popup's corners.
constexpr float pointerMargin = 50;

void FillSample(BattleSuperstarInfoPopupController& popup) {
    popup.ShowList({SampleRoster::GetWrestler("SS_diva"), nullptr, SampleRoster::GetWrestler("SS_oma")},
                   {Vec3(-200, -400, 0), Vec3(0, -400, 0), Vec3(200, -400, 0)}, false, 0, false);
}

}  // namespace

SCREEN("frontEnd_ssinfopopup", BattleSuperstarInfoPopupController, FillSample);

void BattleSuperstarInfoPopupController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, Offset, PointerRoot, NextPrevButtonsRoot, FlatBackground, CharInfoScript, ShowTweens, HideTweens);
    ACTIONS(f, OnClickNext, OnClickPrevious, HideAndDestroy);
}

void BattleSuperstarInfoPopupController::ShowList(std::vector<WrestlerPtr> wrestlers, std::vector<Vec3> positions,
                                                  bool isOpponent, int startingIndex, bool inBattle) {
    Wrestlers = std::move(wrestlers);
    WrestlerPositions = std::move(positions);
    cycleIndex = startingIndex;
    isOpp = isOpponent;
    isInBattle = inBattle;
    // If the starting index is out of range or its place is empty, nothing is laid out or played,
    // so callers pick a filled slot.
    if (!GetWrestler()) return;

    const float scale = inBattle ? battleScale : 1;
    Offset->GetTransform().SetLocalScale({scale, scale, 1});
    Offset->SetAnchoredPosition({0, isOpponent ? -lift : lift});
    FlatBackground->SetActive(!inBattle);
    // The popup enters from this point and leaves to it. In a fight it lies 600 to the side, right
    // for the opponent and left for the player; otherwise it is 70 lower.
    const Vec3 outside = inBattle ? Vec3(isOpponent ? slideDistance : -slideDistance, 0, 0) : Vec3(0, -lift, 0);
    ShowTweens->GetComponent<TweenPosition>()->from = HideTweens->GetComponent<TweenPosition>()->to = outside;
    // Only filled places count. The sample has three places and one is empty, so 3 - 1 = 2 and the
    // buttons show.
    NextPrevButtonsRoot->SetActive(std::ssize(Wrestlers) - std::ranges::count(Wrestlers, nullptr) > 1);
    UpdateWrestlerInfo();
    ShowTweens->Play();
}

WrestlerPtr BattleSuperstarInfoPopupController::GetWrestler() const {
    return cycleIndex >= 0 && cycleIndex < std::ssize(Wrestlers) ? Wrestlers[cycleIndex] : nullptr;
}

void BattleSuperstarInfoPopupController::UpdateWrestlerInfo() {
    CharInfoScript->PopulateContent(GetWrestler(), isOpp);
    CharInfoScript->introTween->Play();
    // PopulateContent has just drawn its own health values. Forgetting the last pair makes OnFrame
    // draw the fight's numbers again even if they have not changed since.
    shownHealth = {};

    // There may be fewer positions than wrestlers; Show passes none at all, and then there is no
    // pointer.
    const bool points = cycleIndex < std::ssize(WrestlerPositions);
    PointerRoot->GetObject().SetActive(points);
    if (!points) return;
    const Vec2 reach = CharInfoScript->GetRect().GetSize() / 2.0f;
    // The slot's x is taken relative to the popup and kept off the corners. With a flyout 500 wide
    // the pointer stays within -200 and 200, so a slot at 320 gets 200. It sits on the lower edge
    // for the player and, turned over, on the upper one for the opponent.
    const float x = WrestlerPositions[cycleIndex].x - Offset->GetTransform().GetPosition().x;
    PointerRoot->SetAnchoredPosition(
        {std::clamp(x, pointerMargin - reach.x, reach.x - pointerMargin), isOpp ? reach.y : -reach.y});
    PointerRoot->GetTransform().SetLocalScale({1, isOpp ? -1 : 1, 1});
}

void BattleSuperstarInfoPopupController::OnFrame() {
    if (!isInBattle) return;
    const Ref<BattleHudController> hud = BattleHudController::Instance();
    const ShownCombatant* active = hud ? hud->FindActive(isOpp ? PlayerType::Opponent : PlayerType::User) : nullptr;
    if (!active) return;
    const std::pair health(active->hp, active->maxHP);
    // The new pair is stored in the same step, so the bar is redrawn only in frames in which a
    // number changed.
    if (std::exchange(shownHealth, health) != health) CharInfoScript->ShowHealth(active->hp, active->maxHP);
}

void BattleSuperstarInfoPopupController::Cycle(int step) {
    if (!GetWrestler()) return;
    const int count = static_cast<int>(Wrestlers.size());
    int index = cycleIndex;
    do {
        // Adding `count` keeps the sum from going below zero: from 0, a step of -1 among three
        // gives 2. The present place is filled, so the loop ends there at the latest, and
        // CycleToIndex then does nothing.
        index = (index + step + count) % count;
    } while (!Wrestlers[index]);
    CycleToIndex(index);
}

void BattleSuperstarInfoPopupController::CycleToIndex(int newIndex) {
    if (newIndex == cycleIndex || !Wrestlers.at(newIndex) || isClosing) return;
    // The index changes before the outro has played. GetWrestler thus returns the new wrestler at
    // once, and another click steps on from him.
    cycleIndex = newIndex;
    CharInfoScript->outroTween->PlayWithCallback({this, &BattleSuperstarInfoPopupController::UpdateWrestlerInfo});
}

void BattleSuperstarInfoPopupController::HideAndDestroy() {
    // Later calls return here, so the tween is not started twice. The flag also stops CycleToIndex
    // from changing the wrestler on the way out.
    if (std::exchange(isClosing, true)) return;
    HideTweens->Play(Completion(this, [this](Outcome) { Destroy(GetObject()); }));
}
