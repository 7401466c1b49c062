#include "battle/level/hud/TempAbilityHelp.h"

#include "battle/board/view/BoardView.h"
#include "battle/board/view/marks/TargetSelection.h"
#include "battle/level/hud/BoosterIcons.h"
#include "battle/level/rules/Boosters.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/audio/SoundEffect.h"

COMPONENT(TempAbilityHelp);

namespace {

constexpr float slideSeconds = 0.2f;
constexpr float shuffleBannerSeconds = 0.9f;

/// How far the banner is off the screen: 1 at the edge of its time, and 0 while it stands.
float GetWayOut(float secondsFromEdge) {
    return std::pow(std::max(1 - secondsFromEdge / slideSeconds, 0.f), 3.f);
}

}  // namespace

void TempAbilityHelp::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, view, abilityHelpRoot, abilityImage, abilityHelpMessage);
    FIELDS(f, boardHelpStrap, boardHelpTitle, boardHelpMessage, boardHelpSound);
    ACTIONS(f, OnCancelPressed);
}

void TempAbilityHelp::OnCreate() {
    Singleton::OnCreate();
    view->shown.Connect(this, [this](const BoardChange& change) {
        if (change.kind != BoardChange::Kind::ShuffleAnnounced) return;
        // A shuffle must not go unexplained, so it replaces another banner.
        boardHelp.Stop();
        StartBoardHelpSequence(QelLocalization::Get("!!PUZZLE_BANNER_SHUFFLE"),
                               QelLocalization::Get("!!PUZZLE_BANNER_SHUFFLE_DESC"), shuffleBannerSeconds);
    });
}

void TempAbilityHelp::Show(Boosters& aimed) {
    boosters = &aimed;
    const Booster& booster = *aimed.GetCurrent();
    abilityImage->SetSprite(BoosterIcons::Get(booster));
    abilityHelpMessage->SetTemplateText(booster.prompt);
    abilityHelpRoot->SetActive(true);
    view->GetComponent<TargetSelection>()->Begin(
        {.touched = {this, [&aimed](CellIndex cell) { aimed.ChooseTarget(cell); }},
         .getReach = [&aimed](CellIndex cell) { return aimed.GetReach(cell); },
         .touchedBesideBoard = {this, &TempAbilityHelp::OnCancelPressed}});
}

void TempAbilityHelp::Hide() {
    if (!std::exchange(boosters, nullptr)) return;
    abilityHelpRoot->SetActive(false);
    view->GetComponent<TargetSelection>()->End();
}

void TempAbilityHelp::OnCancelPressed() {
    if (boosters) boosters->ChooseTarget(noCell);
}

void TempAbilityHelp::StartBoardHelpSequence(std::string title, std::string body, float waitSec) {
    if (boardHelp.IsActive()) return;
    boardHelpTitle->SetText(std::move(title));
    boardHelpMessage->GetObject().SetActive(!body.empty());
    boardHelpMessage->SetText(std::move(body));
    PlaySoundEffect(boardHelpSound);
    boardHelp = StartRoutine(SweepBanner(waitSec + 2 * slideSeconds));
}

Routine TempAbilityHelp::SweepBanner(float seconds) {
    boardHelpStrap->GetObject().SetActive(true);
    for (float time = 0; time < seconds; time += World::GetClock().GetFrameTime()) {
        const float way = GetWayOut(time) - GetWayOut(seconds - time);
        boardHelpStrap->SetAnchoredPosition({way * boardHelpStrap->GetSize().x, 0});
        co_await NextFrame();
    }
    boardHelpStrap->GetObject().SetActive(false);
}
