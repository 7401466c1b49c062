/*
 * Fills the name panel and brings its lines and stars in, either step by step or at once. Populate
 * sets the texts, EnterLines and StampStars are the slow way, and ShowAll completes whatever they
 * have left undone. The count of shown lines is shared between EnterLines and ShowAll, which lets
 * the second take over when the first has been stopped at a wait.
 */
#include "loot/screens/WrestlerRecruitDisplayController.h"

#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolder.h"
#include "roster/tiles/RarityStars.h"
#include "superstars/rules/WrestlerClass.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(WrestlerRecruitDisplayController);

namespace {

/// A hidden star keeps its place in the row.
void SetStarShown(const RarityStarTileScript& star, bool isShown) {
    // The parent of the main star is switched, not the star tile itself.
    star.MainStar->GetObject().GetParent()->SetActive(isShown);
}

}  // namespace

void WrestlerRecruitDisplayController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, starRow, stars, wrestlerName, wrestlerTitle, wrestlerClass, wrestlerClassName, wrestlerTalent,
           showTweens);
}

void WrestlerRecruitDisplayController::Populate(const WrestlerItem& wrestler) {
    const SSGroupData& group = *wrestler.Form->SSGroup;
    const GemType color = wrestler.GetMainGemType();
    const std::string style = WrestlerClass::GetSubclassName(group.SuperstarStyle);
    wrestlerName->SetText(group.Name);
    wrestlerTitle->SetText(group.Title);
    wrestlerClass->SetSprite(SharedSpritesHolder::Instance()->GetClassIcon(color));
    // A superstar without a subclass name gets the class name alone, with no dangling separator.
    wrestlerClassName->SetText(WrestlerClass::GetClassName(color) + (style.empty() ? "" : " · " + style));
    wrestlerTalent->SetText(QelLocalization::GetFormattedNumber(wrestler.Talent()));
}

Routine WrestlerRecruitDisplayController::EnterLines() {
    while (shownLines < showTweens.size()) {
        // The count goes up before the wait. If the routine is stopped after two lines, the count
        // is 2 and ShowAll goes on with the third, so no line plays its tween twice.
        showTweens[shownLines++]->Play();
        co_await Seconds(0.25f);
    }
}

Routine WrestlerRecruitDisplayController::StampStars(const WrestlerItem* wrestler, float interval) {
    starRow->SetActive(true);
    const int count = SetRarityStars(*wrestler, stars);
    // SetRarityStars has set up the row for this wrestler and told how many stars he has. They are
    // hidden again here so that the loop can stamp them in from an empty row.
    for (const Ref<RarityStarTileScript> star : stars) SetStarShown(*star, false);
    for (int i = 0; i < count; ++i) {
        SetStarShown(*stars[i], true);
        stars[i]->EvolveTween->Play();
        stars[i]->GlowTween->Play();
        co_await Seconds(interval);
    }
}

void WrestlerRecruitDisplayController::GlowStars() {
    for (const Ref<RarityStarTileScript> star : stars) {
        if (!star->GetObject().IsActiveInHierarchy()) continue;
        star->PulseTween->Play();
        // A glow that is still running from the stamping is left to finish instead of being
        // started anew.
        if (!star->GlowTween->IsPlaying()) star->GlowTween->Play();
    }
}

Routine WrestlerRecruitDisplayController::FadeStars() {
    for (const Ref<RarityStarTileScript> star : stars) {
        // Hidden stars are passed over before the wait, so they add no pause to the fading.
        if (!star->MainStar->GetObject().IsActiveInHierarchy()) continue;
        star->FadeOutTween->Play();
        co_await Seconds(0.15f);
    }
}

void WrestlerRecruitDisplayController::ShowAll(const WrestlerItem& wrestler) {
    while (shownLines < showTweens.size()) showTweens[shownLines++]->Play({}, false);
    starRow->SetActive(true);
    const int count = SetRarityStars(wrestler, stars);
    // The stars that StampStars had not reached yet are switched on here as well.
    for (int i = 0; i < count; ++i) {
        SetStarShown(*stars[i], true);
        stars[i]->AmbientTween->Play();
    }
}
