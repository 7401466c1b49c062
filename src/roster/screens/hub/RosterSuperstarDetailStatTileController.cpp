/*
 * Shows one stat with its pending gain, and can count the number up after a level-up. Populate
 * stores the stat and shows it at rest; AnimateFrom then replays the way to that stored value, so
 * it has to come second.
 */
#include "roster/screens/hub/RosterSuperstarDetailStatTileController.h"

#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(RosterSuperstarDetailStatTileController);

void RosterSuperstarDetailStatTileController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, icon, title, value, updateValue, infoButton, pulseTween, gainTween);
    ACTIONS(f, OnClickInfo);
}

void RosterSuperstarDetailStatTileController::Populate(Stat newStat) {
    // A count still running would go on writing its numbers over the new ones.
    counting.Stop();
    stat = std::move(newStat);
    icon->SetSprite(stat.icon);
    title->SetTemplateText(stat.title);
    // Without a callback the button is hidden, which is why OnClickInfo can call it unchecked.
    infoButton->SetActive(static_cast<bool>(stat.onInfoClick));
    SetValue(stat.value, stat.gain);
}

void RosterSuperstarDetailStatTileController::SetValue(int shownValue, int shownGain) {
    value->SetText(FillText(stat.isPercentage ? "!!PERCENT" : "{0}", {shownValue}));
    updateValue->SetText(shownGain > 0 ? FillText(stat.isPercentage ? "!!PERCENT_BONUS" : "+{0}", {shownGain}) : "");
}

void RosterSuperstarDetailStatTileController::AnimateFrom(int from, float delay, float seconds) {
    counting.Stop();
    if (from < stat.value && IsActiveAndEnabled()) counting = StartRoutine(AnimateValue(from, delay, seconds));
}

Routine RosterSuperstarDetailStatTileController::AnimateValue(int from, float delay, float seconds) {
    SetValue(from, stat.value - from);
    co_await Seconds(delay);
    for (float time = 0; time < seconds; time += World::GetClock().GetFrameTime()) {
        // Counting from 100 to 160 in 0.6 seconds shows 130 with a bonus of 30 after 0.3. A
        // duration of 0 skips the loop and so this division.
        const int shown = from + static_cast<int>(static_cast<float>(stat.value - from) * time / seconds);
        SetValue(shown, stat.value - shown);
        co_await NextFrame();
    }
    SetValue(stat.value, 0);
    co_await pulseTween->PlayAndWait();
    SetValue(stat.value, stat.gain);
    gainTween->Play();
}

// A tile hidden in the middle of a count is left with its final numbers.
void RosterSuperstarDetailStatTileController::OnDisable() {
    SetValue(stat.value, stat.gain);
}
